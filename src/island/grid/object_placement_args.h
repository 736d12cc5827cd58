#pragma once

#include "base/ref.h"
#include "engine/math.h"

namespace quav {

class GridChunk;
class UIGameEntity;
class WorldEntityStatic;

// Where the player has put something, or that they changed their mind.
struct ObjectPlacementArgs {
  const WorldEntityStatic* EntityStatic = nullptr;
  bool Confirmed = false;
  Ref<GridChunk> Chunk{};
  IVec2 cell{-1};
  bool Flipped = false;
  Ref<UIGameEntity> Ent{};  // none when there never was a view, or it is gone
};

}  // namespace quav
