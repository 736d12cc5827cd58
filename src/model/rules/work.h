#pragma once

#include <cstdint>

#include "model/player/server_time.h"

namespace quav {

class PlayerState;
class RecipeStatic;
class Structure;
enum class ValidationCode : std::int32_t;

// Whether a structure may begin with something.

// Some structures keep what they are doing beside their queue, and so do one thing at a time, however many
// slots they have. The castle always takes on more.
bool hasFreeSlot(const Structure& structure);

// Whether a monster is away in it, which would not find back without it.
bool hasTraveller(const Structure& structure);

// Has the structure a slot and the recipe, and the player the level and, where one is needed, the right?
ValidationCode canWorkOn(const PlayerState& player, const Structure& structure, const RecipeStatic& recipe);

// How far it is with what it has in its queue.
struct CraftingProgress {
  std::int32_t complete = 0;  // items
  // Where one item waits for another: the one at work, and how long all of them take. In seconds.
  ServerTime currentStart;
  std::int32_t currentRequired = 0;
  std::int32_t totalRequired = 0;
};
CraftingProgress craftingProgress(const Structure& structure, ServerTime when);

}  // namespace quav
