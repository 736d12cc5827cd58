#include "commands/crafting/queueing.h"

#include "base/numbers.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/catalogue/xp_table.h"
#include "model/game/metrics_data.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/coupons.h"
#include "model/rules/entities.h"
#include "model/rules/prices.h"
#include "model/rules/recipes.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"
#include "model/rules/work.h"

namespace quav {
namespace {

// In diamonds, for all that the player lacks.
std::int32_t priceOfMissing(const PlayerState& player, const RecipeStatic* recipe, const Offer& offer) {
  return recipe ? offer.applyModDiamondDown(missingDiamondCost(missingItems(player, recipe->requirements)))
                : 0;
}

}  // namespace

// --- GameCraftQueueAdd

std::vector<std::int32_t> GameCraftQueueAdd::getTargetEntityIDs() const {
  std::vector<std::int32_t> targets = ServerEntityCommand::getTargetEntityIDs();
  targets.push_back(recipeId);
  return targets;
}

ValidationCode GameCraftQueueAdd::checkValidity(PlayerState& player) {
  const std::shared_ptr<Structure> structure = findStructure(player, instanceId);
  const auto* recipe = findDefinition<RecipeStatic>(recipeId);
  if (!structure || !recipe) return ValidationCode::INCORRECT_OBJECT_TYPE;
  if (recipe->getIsLocked(&offer())) return ValidationCode::ENTITY_LOCKED;
  const ValidationCode code = canWorkOn(player, *structure, *recipe);
  if (code != ValidationCode::SUCCESS) return code;
  return quav::missingItems(player, recipe->requirements).empty() ? ValidationCode::SUCCESS
                                                                  : ValidationCode::REQUIREMENTS_NOT_MET;
}

InventoryEntityList GameCraftQueueAdd::reward(PlayerState&) {
  const auto* recipe = findDefinition<RecipeStatic>(recipeId);
  return recipe ? recipe->rewards : InventoryEntityList();
}

InventoryEntityList GameCraftQueueAdd::cost(PlayerState&) {
  const auto* recipe = findDefinition<RecipeStatic>(recipeId);
  if (!recipe) return {};
  return getClientVersion() >= clientSince::offersOnMaterials ? costApplyCoupon(recipe->requirements, offer())
                                                              : recipe->requirements;
}

std::int32_t GameCraftQueueAdd::diamondCost(PlayerState& player) {
  return priceOfMissing(player, findDefinition<RecipeStatic>(recipeId), offer());
}

InventoryEntityList GameCraftQueueAdd::missingItems(PlayerState& player) {
  const auto* recipe = findDefinition<RecipeStatic>(recipeId);
  return recipe ? missingItemsToBuy(player, recipe->requirements) : InventoryEntityList();
}

void GameCraftQueueAdd::internalProcess(PlayerState& player, MetricsData& metrics) {
  const std::shared_ptr<Structure> structure = requireStructure(player, instanceId);
  const auto& recipe = requireDefinition<RecipeStatic>(recipeId);
  structure->internalQueueRecipe(recipe, when, offer().getModTime());
  for (const InventoryEntityPtr& item : cost(player)) {
    // Buildings and decorations only have to be there.
    const EntityType type = item->getItemCategory();
    if (type == EntityType::GENERIC || (type == EntityType::MONSTER && item->count == 1))
      player.removeItem(PlayerState::InventoryType::Default, *item);
  }
  metrics.add("structure", structure.get());
  metrics.add("recipe", &recipe);
}

std::int32_t GameCraftQueueAdd::getCraftTimeWithoutCoupon() const {
  const auto* recipe = findDefinition<RecipeStatic>(recipeId);
  if (!recipe) return 0;
  const auto structure = std::dynamic_pointer_cast<Structure>(findItemInstance(instanceId));
  const StructureStatic* definition = structure ? structure->getStructureStatic() : nullptr;
  const XPTable* speed = definition ? definition->levelSpeed.Object() : nullptr;
  return speed ? truncateTo<std::int32_t>(recipe->baseTime / speed->tableValue(structure->getLevel()))
               : recipe->baseTime;
}

std::int32_t GameCraftQueueAdd::getCraftTime() const {
  return offer().applyModTimeDown(getCraftTimeWithoutCoupon());
}

// --- GameCraftQueueAddPair

ValidationCode GameCraftQueueAddPair::checkValidity(PlayerState& player) {
  const int needed = ent1 == ent2 ? 2 : 1;
  if (player.inventory.count(ent1) < needed || player.inventory.count(ent2) < needed)
    return ValidationCode::NO_ITEMS_FOUND;
  const std::shared_ptr<Structure> structure = findStructure(player, instanceId);
  // Others would keep the pair beside their queue for ever, and yield nothing any more.
  if (!structure || !isWhirlPool(*structure)) return ValidationCode::INCORRECT_OBJECT_TYPE;
  if (!hasFreeSlot(*structure)) return ValidationCode::INSUFFICIENT_CRAFTING_SLOTS;
  return player.info.level < structure->getStructureStatic()->level ? ValidationCode::INSUFFICIENT_LEVEL
                                                                    : ValidationCode::SUCCESS;
}

InventoryEntityList GameCraftQueueAddPair::cost(PlayerState&) {
  return {std::make_shared<InventoryEntity>(ent1, 1), std::make_shared<InventoryEntity>(ent2, 1)};
}

void GameCraftQueueAddPair::internalProcess(PlayerState& player, MetricsData& metrics) {
  const std::shared_ptr<Structure> structure = requireStructure(player, instanceId);
  const auto& first = requireDefinition<EntityStatic>(ent1);
  const auto& second = requireDefinition<EntityStatic>(ent2);
  for (const std::int32_t item : {ent1, ent2}) player.inventory.internalFindItem(item)->internalAddCount(-1);
  const RecipeStatic* recipe = findWhirlPool(*structure, first, second);
  const std::int32_t time = recipe ? recipe->baseTime
                                   : truncateTo<std::int32_t>(100 * (first.getCalculatedCoinValue() +
                                                                     second.getCalculatedCoinValue()));
  CraftingQueue& queue = structure->craftingQueue;
  queue.specializedData = {recipe ? recipe->getDatabaseID() : 0, ent1, ent2};
  queue.internalAddCustom(time, when, offer().getModTime());
  metrics.add("structure", structure.get());
  metrics.add("recipe", recipe);
}

// --- GameCraftQueueCancel

ValidationCode GameCraftQueueCancel::checkValidity(PlayerState& player) {
  const std::shared_ptr<Structure> structure = findStructure(player, instanceId);
  if (!structure) return ValidationCode::INCORRECT_OBJECT_TYPE;
  // Nobody calls a traveller back, nor the airship.
  const bool isWork = !hasTraveller(*structure) && !isBoat(*structure);
  return isWork && structure->craftingQueue.peek(slotId) ? ValidationCode::SUCCESS
                                                         : ValidationCode::NO_ITEMS_FOUND;
}

void GameCraftQueueCancel::internalProcess(PlayerState& player, MetricsData& metrics) {
  const std::shared_ptr<Structure> structure = requireStructure(player, instanceId);
  structure->craftingQueue.internalCancelItem(slotId, when);
  metrics.add("structure", structure.get());
}

// --- GameCraftBuyMissing

ValidationCode GameCraftBuyMissing::checkValidity(PlayerState& player) {
  if (!findDefinition<RecipeStatic>(instanceId)) return ValidationCode::RECIPE_NOT_FOUND;
  return canPay(player, DiamondsID(), diamondCost(player));
}

InventoryEntityList GameCraftBuyMissing::cost(PlayerState& player) {
  return {std::make_shared<InventoryEntity>(DiamondsID(), diamondCost(player))};
}

std::int32_t GameCraftBuyMissing::diamondCost(PlayerState& player) {
  return priceOfMissing(player, findDefinition<RecipeStatic>(instanceId), offer());
}

InventoryEntityList GameCraftBuyMissing::missingItems(PlayerState& player) {
  const auto* recipe = findDefinition<RecipeStatic>(instanceId);
  return recipe ? missingItemsToBuy(player, recipe->requirements) : InventoryEntityList();
}

void GameCraftBuyMissing::internalProcess(PlayerState& player, MetricsData& metrics) {
  const auto& recipe = requireDefinition<RecipeStatic>(instanceId);
  const InventoryEntityList items = missingItems(player), price = cost(player);
  player.removeItems(PlayerState::InventoryType::Default, price);
  player.addItems(PlayerState::InventoryType::Default, items);
  metrics.add("items", items);
  metrics.add("cost", price);
  metrics.add("recipe", &recipe);
}

}  // namespace quav
