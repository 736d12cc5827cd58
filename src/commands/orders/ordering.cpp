#include "commands/orders/ordering.h"

#include "base/numbers.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/xp_table.h"
#include "model/game/game_server_state_base.h"
#include "model/game/metrics_data.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/coupons.h"
#include "model/rules/entities.h"
#include "model/rules/order_completion.h"
#include "model/rules/orders.h"
#include "model/rules/prices.h"
#include "model/rules/quests/quest.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"

namespace quav {
namespace {

// What the missing items of an order cost.
std::int32_t diamondsForMissing(const PlayerState& player, std::int32_t orderId, const Offer& offer) {
  const QuestPtr order = findOrder(player, orderId);
  return order ? offer.applyModDiamondDown(orderDiamondCost(missingOrderItems(player, *order))) : 0;
}

}  // namespace

// --- GameOrderComplete: may it be

namespace {

// The airship grows without end.
bool isFullyGrown(const WorldEntity& requester) {
  const auto* structure = dynamic_cast<const StructureStatic*>(requester.staticData.Object());
  if (!structure || isBoat(requester)) return false;
  const std::int32_t highest = structure->maxLevel == 0 ? tuning().maxStructureLevel : structure->maxLevel;
  return requester.getLevel() >= highest;
}

ValidationCode checkGoals(const PlayerState& player, const Quest& order) {
  const std::vector<QuestGoal>& goals = order.data->goals.goals;
  for (std::size_t i = 0; i < goals.size(); ++i) {
    const QuestGoal& goal = goals[i];
    if (goal.eventName == QuestEventName::ORDER_PART) {
      if (!order.log || order.log->goals.empty()) return ValidationCode::QUEST_ORDER_PART_HAS_NO_GOALS;
      if (i >= order.log->goals.size() || !order.log->goals[i].result)
        return ValidationCode::QUEST_ORDER_PART_HAS_NO_RESULT;
    } else if (goal.eventName == QuestEventName::MONSTER_FEED_ORDER ||
               goal.eventName == QuestEventName::BOAT_FEED) {
      if (player.inventory.count(cut32(goal.value)) < goal.count.count)
        return ValidationCode::REQUIREMENTS_NOT_MET;
    }
  }
  return ValidationCode::SUCCESS;
}

}  // namespace

ValidationCode GameOrderComplete::checkValidity(PlayerState& player) {
  const WorldEntityPtr requester = player.findItemInstance(instanceId);
  const bool isPart = instanceId < 0;
  const bool isKnown = requester && requester->staticData.Object();  // else nobody can say what it wants next
  if (!isPart && !isKnown) return ValidationCode::INCORRECT_OBJECT_TYPE;
  const QuestPtr order = findOrder(player, instanceId);
  if (!order) return ValidationCode::QUEST_INVALID;
  if (!isPart && isFullyGrown(*requester)) return ValidationCode::MAX_LEVEL;
  if (!order->timer.isActiveAt(when)) return ValidationCode::QUEST_INACTIVE;
  // A part stays until the whole order goes, but pays only once.
  if (order->IsDone()) return isPart ? ValidationCode::ALREADY_COLLECTED : ValidationCode::SUCCESS;
  return checkGoals(player, *order);
}

InventoryEntityList GameOrderComplete::cost(PlayerState& player) {
  const QuestPtr order = findOrder(player, instanceId);
  return order ? orderCost(*order) : InventoryEntityList();
}

std::int32_t GameOrderComplete::diamondCost(PlayerState& player) {
  return diamondsForMissing(player, instanceId, offer());
}

InventoryEntityList GameOrderComplete::missingItems(PlayerState& player) {
  const QuestPtr order = findOrder(player, instanceId);
  return order ? missingOrderItems(player, *order) : InventoryEntityList();
}

// --- GameOrderComplete: what comes of it

namespace {

// XP and coins, as much more as a favourite gives. Other rewards stay only when they are wanted.
InventoryEntityList fromFavorite(const InventoryEntityList& rewards, bool keepOthers) {
  const FavoriteMonsterStaticState& favorites = tuning().favoriteMonsterState;
  InventoryEntityList raised;
  for (const InventoryEntityPtr& reward : rewards) {
    const bool isXp = isXP(*reward);
    if (isXp || isCoins(*reward)) {
      const float multiplier = isXp ? favorites.xpMultiplier() : favorites.goldMultiplier();
      const auto count = truncateTo<std::int64_t>(multiplier * static_cast<float>(reward->count));
      raised.push_back(std::make_shared<InventoryEntity>(reward->getDatabaseID(), count));
    } else if (keepOthers) {
      raised.push_back(reward);
    }
  }
  return raised;
}

bool isFavorite(const PlayerState& player, std::int32_t instanceId) {
  const std::shared_ptr<Monster> monster = findMonster(player, instanceId);
  return monster && monster->getFavorite();
}

// How fast the structure works depends on its level, which has just changed.
void refreshQueue(Structure& structure, const Offer& offer) {
  const XPTable* speed = structure.getStructureStatic()->levelSpeed;
  const double bySpeed = speed ? speed->tableValue(structure.getLevel()) : 1;
  structure.craftingQueue.internalModifyTotalTime(offer.getModTime() * bySpeed, !isWhirlPool(structure));
}

std::optional<std::vector<std::string>> requirementsOf(const QuestPtr& order) {
  if (!order) return {};
  std::vector<std::string> requirements;
  for (const QuestGoal& goal : order->data->goals.goals) {
    const bool isTold = goal.eventName == QuestEventName::MONSTER_FEED_ORDER;
    requirements.push_back(std::to_string(isTold ? goal.value : 0));
    requirements.push_back(std::to_string(isTold ? goal.count.count : 0));
  }
  return requirements;
}

}  // namespace

InventoryEntityList GameOrderComplete::reward(PlayerState& player) {
  const QuestPtr order = findOrder(player, instanceId);
  if (!order) return {};
  const bool isRaised =
      getStaticDataVersion() >= dataSince::favoritesPayOnlyCurrency && isFavorite(player, instanceId);
  return rewardApplyCoupon(isRaised ? fromFavorite(order->data->rewards, false) : order->data->rewards,
                           offer());
}

// The next order is drawn once the rewards are there.
void GameOrderComplete::internalProcess(PlayerState& player, MetricsData& metrics) {
  const QuestPtr order = findOrder(player, instanceId);
  if (!orderRequirements) orderRequirements = requirementsOf(order);
  if (!order) return;
  const WorldEntityPtr requester = instanceId < 0 ? nullptr : requireEntity(player, instanceId);
  const InventoryEntityList price = completeQuest(player, order, requester.get(), true, when);
  player.removeItems(PlayerState::InventoryType::Default, price);

  const int version = getStaticDataVersion();
  InventoryEntityList rewards = reward(player);
  if (version >= dataSince::favoritesPayBetter && version < dataSince::favoritesPayOnlyCurrency &&
      isFavorite(player, instanceId))
    rewards = fromFavorite(rewards, true);
  player.addItems(PlayerState::InventoryType::Default, rewards);
  processRewards(player, rewards, requester.get(), when);
  const std::shared_ptr<Structure> structure = findStructure(player, instanceId);
  if (structure && version >= dataSince::upgradesSpeedQueues) refreshQueue(*structure, offer());

  metrics.add("order", order.get());
  metrics.add("rewards", rewards);
  metrics.add("requester", requester.get());
  metrics.add("cost", price);
  if (findMonster(player, instanceId)) metrics.add("favourite", isFavorite(player, instanceId));
}

// --- GameOrderCancel

ValidationCode GameOrderCancel::checkValidity(PlayerState& player) {
  if (!player.findItemInstance(instanceId)) return ValidationCode::INCORRECT_OBJECT_TYPE;
  const QuestPtr order = findOrder(player, instanceId);
  if (!order) return ValidationCode::QUEST_INVALID;
  return order->timer.isActiveAt(when) ? ValidationCode::SUCCESS : ValidationCode::QUEST_INACTIVE;
}

void GameOrderCancel::internalProcess(PlayerState& player, MetricsData& metrics) {
  const QuestPtr order = findOrder(player, instanceId);
  if (!order) return;
  const std::shared_ptr<Structure> structure = findStructure(player, instanceId);
  if (const std::shared_ptr<Monster> monster = findMonster(player, instanceId)) {
    giveNextOrder(player, *monster, monster->islandDatabaseId);
    ServerTime start = when;
    start.addSeconds(tuning().monsterOrderTimer);
    getOrder(player, instanceId)->timer.start = start;
    metrics.add("type", "monster");
  } else if (structure && isBoat(*structure)) {
    dockAirship(player, *structure, when);
    metrics.add("type", "boat");
  }
  metrics.add("order", order.get());
}

// --- GameOrderBuyMissing

ValidationCode GameOrderBuyMissing::checkValidity(PlayerState& player) {
  const QuestPtr order = findOrder(player, instanceId);
  if (!order) return ValidationCode::QUEST_INVALID;
  if (!order->timer.isActiveAt(when)) return ValidationCode::QUEST_INACTIVE;
  const std::int32_t price = diamondsForMissing(player, instanceId, offer());
  return canPay(player, DiamondsID(), price);
}

InventoryEntityList GameOrderBuyMissing::reward(PlayerState& player) {
  const QuestPtr order = findOrder(player, instanceId);
  return order ? missingOrderItems(player, *order) : InventoryEntityList();
}

InventoryEntityList GameOrderBuyMissing::cost(PlayerState& player) {
  const std::int32_t price = diamondsForMissing(player, instanceId, offer());
  return price >= 1 ? InventoryEntityList{std::make_shared<InventoryEntity>(DiamondsID(), price)}
                    : InventoryEntityList();
}

void GameOrderBuyMissing::internalProcess(PlayerState& player, MetricsData& metrics) {
  const QuestPtr order = findOrder(player, instanceId);
  if (!order) throw NotFoundError(fmt::format("the player has no order {}", instanceId));
  const InventoryEntityList price = cost(player), items = reward(player);
  player.removeItems(PlayerState::InventoryType::Default, price);
  player.addItems(PlayerState::InventoryType::Default, items);
  metrics.add("cost", price);
  metrics.add("items", items);
  metrics.add("order", order.get());
}

// --- the server's

ValidationCode GameOrderRequestOrder::checkValidity(PlayerState& player) {
  const WorldEntityPtr entity = player.findItemInstance(instanceId);
  return entity && isBoat(*entity) ? ValidationCode::SUCCESS : ValidationCode::INCORRECT_OBJECT_TYPE;
}

void ResponseOrderCreate::ownKeys(JsonKeys& json) {
  if (json.writing() && quest) json.writing()->add("data", quest->toJson());
  if (json.reading()) {
    quest =
        Quest::Create(GameServerStateBase::DATA_FORMAT_VERSION, json.reading()->getJsonObject("data"), false);
  }
  json.key("entity", instanceId);
}

void ResponseOrderCreate::internalProcess(PlayerState& player, MetricsData&) {
  registerDynamicQuests(player, {{instanceId, quest}});
}

void ResponseOrderCreation::ownKeys(JsonKeys& json) {
  if (json.writing()) json.writing()->add("data", dictToJson(quests));
  if (json.reading())
    quests = jsonToDict(json.reading()->getInt("dataFormat"), json.reading()->getJsonArray("data"));
}

void ResponseOrderCreation::internalProcess(PlayerState& player, MetricsData&) {
  registerDynamicQuests(player, quests);
}

}  // namespace quav
