#pragma once

#include <cstdint>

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

}  // namespace quav
