#include "model/rules/order_completion.h"

#include "base/numbers.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/game_server_state_base.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/market/player_market.h"
#include "model/rules/orders.h"
#include "model/rules/prices.h"
#include "model/rules/quests/quest_manager_base.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"

namespace quav {

QuestPtr findOrder(const PlayerState& player, std::int32_t orderId) {
  if (orderId >= 0 && !player.findItemInstance(orderId)) return nullptr;
  const QuestPtr order = getOrder(player, orderId);
  return order && order->data ? order : nullptr;
}

// --- what it wants

namespace {

bool wantsItem(const QuestGoal& goal) {
  return goal.eventName == QuestEventName::MONSTER_FEED_ORDER || goal.eventName == QuestEventName::BOAT_FEED;
}

InventoryEntityPtr wantedItem(const QuestGoal& goal) {
  return std::make_shared<InventoryEntity>(cut32(goal.value), goal.count.count);
}

}  // namespace

InventoryEntityList orderCost(const Quest& order) {
  InventoryEntityList items;
  if (!order.data || order.IsDone()) return items;
  const std::vector<QuestGoal>& goals = order.data->goals.goals;
  for (std::size_t i = 0; i < goals.size(); ++i) {
    if (wantsItem(goals[i])) items.push_back(wantedItem(goals[i]));
    const bool isMet = order.log && i < order.log->goals.size() && order.log->goals[i].result;
    if (goals[i].eventName == QuestEventName::ORDER_PART && !isMet) return {};
  }
  return items;
}

InventoryEntityList missingOrderItems(const PlayerState& player, const Quest& order) {
  return missingItems(player, orderCost(order));
}

// --- completing it

namespace {

// For a goal of the airship, or of a part of its order.
void payAirship(PlayerState& player, const Quest& part, const WorldEntity* requester, std::int32_t value) {
  if (requester) {
    if (requester->getObjectType() == EntityType::STRUCTURE)
      player.addPiggybank(CommandXPEnum::ORDER_BOAT_COMPLETE, requester->getLevel());
    return;
  }
  player.addPiggybank(CommandXPEnum::ORDER_BOAT, value);
  if (!player.market) return;
  player.market->boatRequests.erase(part.getDatabaseID());
  player.market->boatAssists.erase(part.getDatabaseID());
}

}  // namespace

InventoryEntityList completeQuest(PlayerState& player, const QuestPtr& order, const WorldEntity* requester,
                                  bool payCosts, ServerTime when) {
  QuestManagerBase& quests = GameServerStateBase::Instance().getQuestManager();
  quests.triggerEvent(player, when, {{QuestEventName::ORDER_PART, order->getDatabaseID()}});
  InventoryEntityList items;
  for (const QuestGoal& goal : order->data->goals.goals) {
    if (!wantsItem(goal)) continue;
    const InventoryEntityPtr item = wantedItem(goal);
    const std::int32_t value = cut32(sellValue({item}));
    if (goal.eventName == QuestEventName::BOAT_FEED) {
      if (payCosts) payAirship(player, *order, requester, value);
      quests.triggerEvent({goal.eventName, goal.value, cut32(goal.count.count)}, *order);
    } else {
      if (payCosts) {
        player.addPiggybank(CommandXPEnum::ORDER_MONSTER, value);
        quests.triggerEvent(player, when,
                            {{QuestEventName::MONSTER_FEED_QUEST, goal.value},
                             {QuestEventName::MONSTER_STATIC, requester ? requester->staticData.Id() : 0}});
      }
      quests.triggerEvent({goal.eventName, goal.value}, *order);
    }
    items.push_back(item);
  }
  return items;
}

namespace {

void growMonster(PlayerState& player, const InventoryEntityList& rewards, Monster& monster) {
  std::int64_t xp = 0;
  for (const InventoryEntityPtr& reward : rewards) {
    if (isXP(*reward)) xp = wrappingAdd(xp, reward->count);
  }
  monster.addXp(player, cut32(xp));
  const QuestPtr before = getOrder(player, monster.instanceId);
  giveNextOrder(player, monster, monster.islandDatabaseId);
  // Its coins go on as if nothing had happened.
  if (before && getStaticDataVersion() >= dataSince::coinsByMonster)
    monster.ResetCoinProduction(before->timer.start);
}

void sendAirshipAway(PlayerState& player, Structure& airship, ServerTime when) {
  dockAirship(player, airship, when);
  GameServerStateBase::Instance().getQuestManager().triggerEvent(
      player, when, {{QuestEventName::BOAT_ORDER_COMPLETE, airship.staticData.Id()}});
  for (const EntityStaticDbRef& ticket :
       {tuning().airshipShippingTicket, tuning().airshipShippingTicketMonthly}) {
    if (ticket) player.addItem(PlayerState::InventoryType::Default, ticket.Id(), 1);
  }
}

}  // namespace

void processRewards(PlayerState& player, const InventoryEntityList& rewards, WorldEntity* requester,
                    ServerTime when) {
  if (auto* monster = dynamic_cast<Monster*>(requester)) {
    growMonster(player, rewards, *monster);
  } else if (auto* structure = dynamic_cast<Structure*>(requester)) {
    structure->setLevel(wrappingAdd(structure->getLevel(), 1));
    if (isBoat(*structure)) {
      sendAirshipAway(player, *structure, when);
    } else {
      giveNextOrder(player, *structure, structure->islandDatabaseId);
    }
  }
}

}  // namespace quav
