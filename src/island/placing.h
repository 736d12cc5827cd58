#pragma once

#include "engine/scene/routine.h"

namespace quav {

class EntityStatic;
class Grid;
class UIGameEntity;
struct GridSpot;

// Where the player looks, or else on the nearest open land; without any there is no chunk.
GridSpot spotInSight(const Grid& grid);

// Puts something new into the player's hand: where they look, or else on the nearest open land, to which the
// camera follows. A placeholder stands in for what is still to be loaded. None when there is no land, or
// nothing to show it by.
Routine<UIGameEntity*> putIntoHand(Grid& grid, const EntityStatic& entry, bool usesPlaceholder);

}  // namespace quav
