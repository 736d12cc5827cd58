#include "menus/rift/rift_odds.h"

#include <algorithm>

#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/recipes/loot_table_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/player/entities/world_entity.h"
#include "model/rules/rift.h"

namespace quav {

const RiftForm* RiftOdds::form(ChromaticColor color) const {
  const auto found =
      std::ranges::find(forms, color, [](const RiftForm& form) { return form.monster->chromaticColor; });
  return found == forms.end() ? nullptr : &*found;
}

RiftOdds riftOdds(const WorldEntity& rift, const WorldEntity& monster) {
  RiftOdds odds;
  const LootTableStatic* table = findRiftLootTable(findRiftRecipe(rift, monster));
  if (!table) return odds;
  for (const EntityStatic* row : table->GetEntityStatic(true)) {
    const auto* recipe = dynamic_cast<const RecipeStatic*>(row);
    if (const MonsterStatic* form = recipe ? findRiftMonster(*recipe) : nullptr)
      odds.forms.push_back({form, table->GetIntPercentage(*recipe), recipe->baseTime});
  }
  if (const RecipeStatic* failed = findRiftFailRecipe(*table)) odds.failedSeconds = failed->baseTime;
  return odds;
}

std::int32_t raisedChance(std::int64_t chance, std::int64_t count, std::int64_t step) {
  return static_cast<std::int32_t>(std::min<std::int64_t>(chance + count * step, certainty));
}

std::int32_t itemsToCertainty(std::int32_t chance, std::int32_t step) {
  const std::int32_t missing = certainty - chance;
  if (step == 0) return missing > 0 ? 1 : 0;
  return missing / step + (missing % step > 0 ? 1 : 0);
}

std::int32_t itemsWithinCertainty(std::int32_t chance, std::int32_t step) {
  return step == 0 ? 0 : (certainty - chance) / step;
}

}  // namespace quav
