#include "commands/crafting/selling.h"

#include "base/numbers.h"
#include "commands/crafting/collecting.h"
#include "commands/structures/speedups.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/game/metrics_data.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/quests/quest_event.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"

namespace quav {
namespace {

bool isCurrency(const InventoryEntity& item) { return isDiamonds(item) || isXP(item); }

// Half of what the items are worth, but never nothing. A monster counts once, whatever its level.
std::int32_t sellPrice(const InventoryEntityList& items) {
  std::int64_t sum = 0;
  for (const InventoryEntityPtr& item : items) {
    if (isCurrency(*item)) continue;
    const bool isMonster = item->getItemCategory() == EntityType::MONSTER;
    sum += item->entity->sellPrice(isMonster ? 1 : cut32(item->count));
  }
  return sum < 2 ? 1 : truncateTo<std::int32_t>(static_cast<double>(sum / 2));
}

QuestEventBatch sellEvents(const InventoryEntity& item) {
  QuestEventBatch events = {{QuestEventName::ENTITY_SELL, 0}};
  if (item.getItemCategory() == EntityType::STRUCTURE)
    events.emplace_back(QuestEventName::STRUCTURE_STATIC, item.getDatabaseID());
  if (item.getItemCategory() == EntityType::MONSTER)
    events.emplace_back(QuestEventName::MONSTER_STATIC, item.getDatabaseID());
  return events;
}

}  // namespace

const RecipeStatic* GameCraftQueueSell::soldRecipe(const PlayerState& player) const {
  const std::shared_ptr<Structure> structure = findStructure(player, instanceId);
  return structure && structure->craftingQueue.specializedData.empty()
             ? queuedRecipe(*structure, itemToTake(index))
             : nullptr;
}

ValidationCode GameCraftQueueSell::checkValidity(PlayerState& player) {
  const std::shared_ptr<Structure> structure = findStructure(player, instanceId);
  if (!structure) return ValidationCode::INCORRECT_OBJECT_TYPE;
  const CraftingQueue& queue = structure->craftingQueue;
  const std::int32_t item = itemToTake(index);
  const RecipeStatic* recipe = queuedRecipe(*structure, item);
  // It has to lie there for a second.
  if (!recipe || recipe->rewards.empty() || queue.secondsSinceDone(item, when) < 1)
    return ValidationCode::NO_ITEMS_FOUND;
  const InventoryEntity& egg = *recipe->rewards[0];
  return egg.getItemCategory() == EntityType::MONSTER && egg.count == 2
             ? ValidationCode::SUCCESS
             : ValidationCode::INCORRECT_OBJECT_TYPE;
}

InventoryEntityList GameCraftQueueSell::reward(PlayerState& player) {
  const RecipeStatic* recipe = soldRecipe(player);
  if (!recipe) return {};
  RNG preview = findStructure(player, instanceId)->craftingQueue.rng;
  const InventoryEntityList items = recipe->internalFindReward(false, preview, player.info.level);
  return {std::make_shared<InventoryEntity>(CoinsID(), sellPrice(items))};
}

std::int32_t GameCraftQueueSell::diamondCost(PlayerState& player) {
  return GameStructureSpeedup::offerDiamondCost(player, *this);
}

void GameCraftQueueSell::internalProcess(PlayerState& player, MetricsData& metrics) {
  CraftingQueue& queue = requireStructure(player, instanceId)->craftingQueue;
  const RecipeStatic* recipe = soldRecipe(player);
  if (!recipe) return;
  const InventoryEntityList items = recipe->internalFindReward(false, queue.rng, player.info.level);
  const InventoryEntity payment(CoinsID(), sellPrice(items));
  getStaticDataVersion() >= dataSince::separateTimers ? queue.pop(index) : queue.pop();
  player.addPiggybank(CommandXPEnum::CRAFTING_SELL, cut32(payment.count));
  player.addItem(PlayerState::InventoryType::Default, payment);
  for (const InventoryEntityPtr& item : items) triggerEvent(player, sellEvents(*item));
  for (const InventoryEntityPtr& item : items) {
    if (isCurrency(*item)) player.addItem(PlayerState::InventoryType::Default, *item);
  }
  metrics.add("items", items);
  metrics.add("payment", &payment);
}

}  // namespace quav
