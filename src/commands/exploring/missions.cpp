#include "commands/exploring/missions.h"

#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/game/metrics_data.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/coupons.h"
#include "model/rules/entities.h"
#include "model/rules/prices.h"
#include "model/rules/quests/quest_event.h"
#include "model/rules/recipes.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"
#include "model/rules/work.h"
#include "model/rules/work_results.h"

namespace quav {

// --- GameExploreCave

ValidationCode GameExploreCave::checkValidity(PlayerState& player) {
  const std::shared_ptr<Structure> cave = findStructure(player, instanceId);
  const MonsterPtr monster = findMonster(player, ent1);
  if (!cave || !isCave(*cave) || !monster) return ValidationCode::INCORRECT_OBJECT_TYPE;
  if (!hasFreeSlot(*cave)) return ValidationCode::INSUFFICIENT_CRAFTING_SLOTS;
  const RecipeStatic* rarity = findCaveRecipe(*cave, *monster);
  // Without something for its genes it would never come back.
  if (!rarity || !findCaveGeneRecipe(*cave, *monster)) return ValidationCode::RECIPE_NOT_FOUND;
  return canWorkOn(player, *cave, *rarity);
}

void GameExploreCave::internalProcess(PlayerState& player, MetricsData& metrics) {
  const std::shared_ptr<Structure> cave = requireStructure(player, instanceId);
  const MonsterPtr monster = requireMonster(player, ent1);
  const RecipeStatic* rarity = findCaveRecipe(*cave, *monster);
  const RecipeStatic* gene = findCaveGeneRecipe(*cave, *monster);
  if (rarity && gene) {
    cave->craftingQueue.specializedData = {rarity->getDatabaseID(), gene->getDatabaseID(), ent1};
    cave->internalQueueRecipe(*rarity, when, offer().getModTime());
  }
  if (rarity) {
    triggerEvent(player, {{QuestEventName::MONSTER_ENTER_CAVE, monster->staticData.Id()}});
    if (getClientVersion() >= clientSince::busyExplorers) monster->setBusy(true);
  }
  metrics.add("monster", monster.get());
  metrics.add("rarity_recipe", rarity);
  metrics.add("gene_recipe", gene);
}

// --- what the well and the deconstructor have in common

namespace {

ValidationCode checkErrand(const PlayerState& player, const Structure& structure, const RecipeStatic& recipe,
                           const InventoryEntityList& cost) {
  const ValidationCode code = canWorkOn(player, structure, recipe);
  if (code != ValidationCode::SUCCESS) return code;
  return canPay(player, cost);
}

}  // namespace

// --- GameMakeAWish

InventoryEntityList GameMakeAWish::cost(PlayerState&) {
  const auto* recipe = findDefinition<RecipeStatic>(ent1);
  return recipe ? costApplyCoupon(recipe->requirements, offer()) : InventoryEntityList();
}

ValidationCode GameMakeAWish::checkValidity(PlayerState& player) {
  const std::shared_ptr<Structure> well = findStructure(player, instanceId);
  const auto* recipe = findDefinition<RecipeStatic>(ent1);
  if (!well || !isWishingWell(*well) || !recipe) return ValidationCode::INCORRECT_OBJECT_TYPE;
  return checkErrand(player, *well, *recipe, cost(player));
}

void GameMakeAWish::internalProcess(PlayerState& player, MetricsData& metrics) {
  const std::shared_ptr<Structure> well = requireStructure(player, instanceId);
  const auto& recipe = requireDefinition<RecipeStatic>(ent1);
  well->craftingQueue.specializedData = {ent1};
  well->internalQueueRecipe(recipe, when, offer().getModTime());
  player.removeItems(PlayerState::InventoryType::Default, cost(player));
  metrics.add("recipe", &recipe);
}

// --- GameDeconstructItem

// The player keeps what making it has taught.
InventoryEntityList GameDeconstructItem::cost(PlayerState&) {
  const auto* recipe = findDefinition<RecipeStatic>(ent1);
  InventoryEntityList items = recipe ? recipe->rewards : InventoryEntityList();
  std::erase_if(items, [](const InventoryEntityPtr& item) { return isXP(*item); });
  return items;
}

std::int32_t GameDeconstructItem::diamondCost(PlayerState& player) {
  return deconstructionValue(player, findDefinition<RecipeStatic>(ent1));
}

std::int32_t GameDeconstructItem::musicEssenceReward(PlayerState& player) {
  return musicEssencesFor(diamondCost(player));
}

std::int32_t GameDeconstructItem::elementalEssencesReward(PlayerState& player) {
  return elementalEssencesFor(diamondCost(player));
}

InventoryEntityList GameDeconstructItem::reward(PlayerState& player) {
  const std::shared_ptr<Structure> deconstructor = findStructure(player, instanceId);
  const auto* recipe = findDefinition<RecipeStatic>(ent1);
  if (!deconstructor || !recipe) return {};
  InventoryEntityList rewards;
  const std::int32_t music = musicEssenceReward(player);
  if (music > 0) rewards.push_back(std::make_shared<InventoryEntity>(tuning().musicEssence.Id(), music));
  RNG preview = deconstructor->craftingQueue.rng;
  for (const InventoryEntityPtr& ingredient : recipe->requirements) {
    if (flipCoinForIngredient(preview)) rewards.push_back(std::make_shared<InventoryEntity>(*ingredient));
  }
  return rewards;
}

ValidationCode GameDeconstructItem::checkValidity(PlayerState& player) {
  const std::shared_ptr<Structure> deconstructor = findStructure(player, instanceId);
  const auto* recipe = findDefinition<RecipeStatic>(ent1);
  if (!recipe || !deconstructor || !isDeconstructor(*deconstructor))
    return ValidationCode::INCORRECT_OBJECT_TYPE;
  return checkErrand(player, *deconstructor, *recipe, cost(player));
}

void GameDeconstructItem::internalProcess(PlayerState& player, MetricsData& metrics) {
  const std::shared_ptr<Structure> deconstructor = requireStructure(player, instanceId);
  const auto& recipe = requireDefinition<RecipeStatic>(ent1);
  deconstructor->craftingQueue.specializedData = {ent1};
  deconstructor->internalQueueRecipe(*tuning().deconstructorDeconstructionRecipe, when, offer().getModTime());
  player.removeItems(PlayerState::InventoryType::Default, cost(player));
  metrics.add("item_recipe", &recipe);
}

}  // namespace quav
