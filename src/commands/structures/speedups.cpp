#include "commands/structures/speedups.h"

#include <algorithm>
#include <numeric>

#include "base/numbers.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/game/metrics_data.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/orders.h"
#include "model/rules/prices.h"
#include "model/rules/quests/quest.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"

namespace quav {
namespace {

std::int32_t diamondsFor(std::int64_t millisLeft) {
  return millisLeft > 0 ? cut32(millisLeft / (15 * millisPerMinute) + 1) : 0;
}

// Which items an index means.
std::vector<std::int32_t> itemsAt(const CraftingQueue& queue, std::int32_t index) {
  if (queue.peek(index)) return {index};
  std::vector<std::int32_t> all(queue.internalQueueCount());
  std::iota(all.begin(), all.end(), 0);
  return all;
}

std::int64_t millisLeft(const CraftingQueue& queue, ServerTime when) {
  return queue.remainingTimeForNextItem(queue.startTime.elapsedTime(when));
}
std::int64_t millisLeft(const CraftingQueue& queue, std::int32_t item, ServerTime when) {
  return queue.remainingTimeAtIndex(item, queue.getStartTimeAtIndex(item).elapsedTime(when));
}

void reportRecipe(const CraftingQueue& queue, std::int32_t item, MetricsData& metrics) {
  if (const CraftingQueuedItem* queued = queue.peek(item))
    metrics.add("recipe", findDefinition<RecipeStatic>(queued->recipeId));
}

// What both commands ask of a structure's queue or a monster's order.
ValidationCode checkHasWork(const PlayerState& player, std::int32_t instanceId, std::int32_t index,
                            bool canBeAll, ServerTime when) {
  if (const std::shared_ptr<Structure> structure = findStructure(player, instanceId)) {
    const CraftingQueue& queue = structure->craftingQueue;
    if (queue.internalQueueCount() == 0) return ValidationCode::NO_ITEMS_FOUND;
    if (!queue.usesSeparateTimers()) return ValidationCode::SUCCESS;
    if (!canBeAll && !queue.peek(index)) return ValidationCode::NO_ITEMS_FOUND;
    const auto runs = [&](std::int32_t item) { return queue.secondsSinceDone(item, when) < 0; };
    return std::ranges::any_of(itemsAt(queue, index), runs) ? ValidationCode::SUCCESS
                                                            : ValidationCode::NO_ITEMS_FOUND;
  }
  if (!findMonster(player, instanceId)) return ValidationCode::INCORRECT_OBJECT_TYPE;
  return getOrder(player, instanceId) ? ValidationCode::SUCCESS : ValidationCode::NO_ITEMS_FOUND;
}

}  // namespace

// --- GameStructureSpeedup

std::int32_t GameStructureSpeedup::dumbDiamondCost(const PlayerState& player,
                                                   const ServerEntityCommand& command) {
  if (findMonster(player, command.instanceId)) {
    const QuestPtr order = getOrder(player, command.instanceId);
    return order ? diamondsFor(command.when.elapsedTime(order->timer.start)) : 0;
  }
  const std::shared_ptr<Structure> structure = findStructure(player, command.instanceId);
  if (!structure) return 0;
  const CraftingQueue& queue = structure->craftingQueue;
  const auto* speedup = dynamic_cast<const GameStructureSpeedup*>(&command);
  if (!speedup || !queue.usesSeparateTimers()) return diamondsFor(millisLeft(queue, command.when));
  std::int32_t diamonds = 0;
  for (const std::int32_t item : itemsAt(queue, speedup->index))
    diamonds = wrappingAdd(diamonds, diamondsFor(millisLeft(queue, item, command.when)));
  return diamonds;
}

std::int32_t GameStructureSpeedup::offerDiamondCost(const PlayerState& player,
                                                    const ServerEntityCommand& command) {
  return command.offer().applyModDiamondDown(dumbDiamondCost(player, command));
}

ValidationCode GameStructureSpeedup::checkValidity(PlayerState& player) {
  const ValidationCode code = checkHasWork(player, instanceId, index, true, when);
  if (code != ValidationCode::SUCCESS) return code;
  return canPay(player, DiamondsID(), offerDiamondCost(player, *this));
}

InventoryEntityList GameStructureSpeedup::cost(PlayerState& player) {
  const std::int32_t diamonds = offerDiamondCost(player, *this);
  if (diamonds < 1) return {};
  return {std::make_shared<InventoryEntity>(DiamondsID(), diamonds)};
}

void GameStructureSpeedup::internalProcess(PlayerState& player, MetricsData& metrics) {
  const WorldEntityPtr entity = requireEntity(player, instanceId);
  const InventoryEntity diamonds(DiamondsID(), offerDiamondCost(player, *this));
  player.removeItem(PlayerState::InventoryType::Default, diamonds);
  player.addPiggybank(CommandXPEnum::ENTITY_SPEEDUP, cut32(diamonds.count));
  if (const std::shared_ptr<Structure> structure = findStructure(player, instanceId)) {
    CraftingQueue& queue = structure->craftingQueue;
    queue.CancelNotificationAtIndex(*structure, index);
    const bool isSeparate = queue.usesSeparateTimers();
    if (!isSeparate) queue.internalSpeedup(millisLeft(queue, when));
    for (const std::int32_t item : isSeparate ? itemsAt(queue, index) : std::vector{0}) {
      if (isSeparate) queue.internalSpeedup(millisLeft(queue, item, when), item);
      if (!isBoat(*structure)) reportRecipe(queue, item, metrics);
    }
    queue.ScheduleNotificationAtIndex(*structure, when, index);
  } else {
    requireMonster(player, instanceId)->ResetCoinProduction(when);
  }
  metrics.add("spedup_entity", entity.get());
  metrics.add("cost", &diamonds);
  metrics.add("item", entity.get());
}

// --- GameStructureSpeedupAd

ValidationCode GameStructureSpeedupAd::checkValidity(PlayerState& player) {
  if (!player.findItemInstance(instanceId) || tokenId != AdCoinID() || dCost <= 0)
    return ValidationCode::INCORRECT_OBJECT_TYPE;
  const ValidationCode code = checkHasWork(player, instanceId, index, false, when);
  if (code != ValidationCode::SUCCESS) return code;
  return canPay(player, tokenId, dCost);
}

InventoryEntityList GameStructureSpeedupAd::cost(PlayerState&) {
  return {std::make_shared<InventoryEntity>(tokenId, dCost)};
}

std::int64_t GameStructureSpeedupAd::speedupTime() const {
  return std::int64_t{offer().applyModTimeUp(millisPerSecond)} * tuning().adCoinTimer;
}

std::int64_t GameStructureSpeedupAd::speedupTimeClamped(const Structure& structure) const {
  const CraftingQueue& queue = structure.craftingQueue;
  std::int64_t left = 0;
  if (!queue.usesSeparateTimers() || getStaticDataVersion() < dataSince::itemTimeLeft) {
    left = millisLeft(queue, when);
  } else if (getStaticDataVersion() < dataSince::ownTimeLeft) {
    left = queue.remainingTimeAtIndex(index, queue.startTime.elapsedTime(when));
  } else {
    left = millisLeft(queue, index, when);
  }
  return std::min(speedupTime(), left);
}

void GameStructureSpeedupAd::internalProcess(PlayerState& player, MetricsData& metrics) {
  const WorldEntityPtr entity = requireEntity(player, instanceId);
  const InventoryEntityList price = cost(player);
  player.removeItems(PlayerState::InventoryType::Default, price);
  player.addPiggybank(CommandXPEnum::ENTITY_SPEEDUP_AD, 1);
  if (const std::shared_ptr<Structure> structure = findStructure(player, instanceId)) {
    CraftingQueue& queue = structure->craftingQueue;
    queue.CancelNotificationAtIndex(*structure, index);
    const std::int64_t millis = speedupTimeClamped(*structure);
    const bool isSeparate = queue.usesSeparateTimers();
    isSeparate ? queue.internalSpeedup(millis, index) : queue.internalSpeedup(millis);
    reportRecipe(queue, isSeparate ? index : 0, metrics);
    queue.ScheduleNotificationAtIndex(*structure, when, index);
  } else {
    requireMonster(player, instanceId)->ResetCoinProduction(when);
  }
  metrics.add("ad_spedup_entity", entity.get());
  metrics.add("cost", price);
  metrics.add("item", entity.get());
}

}  // namespace quav
