#pragma once

#include <cstdint>
#include <vector>

namespace quav {

class EntityStatic;
class Offer;
class RecipeStatic;

// Something that may come of a mission.
struct PossibleReward {
  const EntityStatic* item;
  float share = 1;         // its chance, from 0 to 1
  std::int64_t count = 1;  // so many of it
  bool isSure = false;     // no luck is needed
};

// Whether the player could be given it now. Without an offer, as in the well, no lock holds it back.
bool isWithinReach(const EntityStatic& item, const Offer* offer);

// Things that the recipe gives whoever comes back.
std::vector<PossibleReward> sureFinds(const RecipeStatic& recipe);

// What the recipe's loot tables may give: of each the last row within reach, which is what it is about.
// Essences of a season only come to monsters of a season, and nothing that stands below them in their table
// to others.
std::vector<PossibleReward> lootOdds(const RecipeStatic& recipe, const Offer* offer, bool isSeasonal = true);

}  // namespace quav
