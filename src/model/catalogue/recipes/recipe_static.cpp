#include "model/catalogue/recipes/recipe_static.h"

#include <algorithm>

#include "base/containers.h"
#include "model/catalogue/recipes/recipe_book_static.h"

namespace quav {

std::shared_ptr<RecipeStatic> RecipeStatic::Create(int dataFormat, const JsonObject& json) {
  return createFromJson<RecipeStatic>(dataFormat, json);
}

void RecipeStatic::jsonKeys(JsonKeys& json) {
  EntityStatic::jsonKeys(json);
  json.key("base_time", baseTime);
  json.key("requirements", requirements);
  json.key("rewards", rewards);
  json.key("rewardable", rewardable, false);
}

InventoryEntityList RecipeStatic::internalFindReward(bool pruneLevelItems, RNG& rng,
                                                     std::int32_t playerLevel) const {
  InventoryEntityList found;
  for (const InventoryEntityPtr& reward : rewards) {
    addRewardToList(pruneLevelItems, reward->getDatabaseID(rng), reward->count, playerLevel, found);
  }
  return found;
}

void RecipeStatic::addRewardToList(bool pruneLevelItems, std::int32_t rewardID, std::int64_t count,
                                   std::int32_t playerLevel, InventoryEntityList& out) {
  const auto* item = findDefinition<EntityStatic>(rewardID);
  if (!item || (pruneLevelItems && playerLevel < item->level)) return;
  out.push_back(std::make_shared<InventoryEntity>(item->getDatabaseID(), count));
}

const EntityStatic* productOf(const RecipeStatic* recipe) {
  return recipe && !recipe->rewards.empty() ? recipe->rewards[0]->entity : nullptr;
}

bool RecipeBookStatic::containsRecipe(const RecipeStatic* recipe) const {
  return recipe && contains(recipes, recipe->getDatabaseID(), &RecipeStaticDbRef::Id);
}

}  // namespace quav
