#include "commands/orders/helping.h"

#include "base/numbers.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/game_server_state_base.h"
#include "model/game/metrics_data.h"
#include "model/player/player_state.h"
#include "model/ports/interface_port.h"
#include "model/rules/entities.h"
#include "model/rules/market/player_market.h"
#include "model/rules/order_completion.h"
#include "model/rules/orders.h"
#include "model/rules/prices.h"
#include "model/rules/quests/quest.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/roles.h"

namespace quav {
namespace {

InventoryEntityList paymentForHelp(std::int32_t price) {
  return {std::make_shared<InventoryEntity>(CoinsID(), price),
          std::make_shared<InventoryEntity>(XPID(), price)};
}

bool isLoad(const QuestGoal& goal) { return goal.eventName == QuestEventName::BOAT_FEED; }

}  // namespace

// --- GameOrderRequestHelp

ValidationCode GameOrderRequestHelp::checkValidity(PlayerState& player) {
  const QuestPtr order = findOrder(player, instanceId);
  if (!order) return ValidationCode::QUEST_INVALID;
  if (!order->timer.isActiveAt(when)) return ValidationCode::QUEST_INACTIVE;
  if (std::ranges::none_of(order->data->goals.goals, isLoad)) return ValidationCode::QUEST_INVALID;
  if (!player.market) return ValidationCode::REQUIREMENTS_NOT_MET;
  const MarketListings& requests = player.market->boatRequests;
  if (std::ssize(requests) >= tuning().airshipMaxHelpRequests) return ValidationCode::LIMIT_EXCEEDED;
  return requests.contains(instanceId) ? ValidationCode::QUEST_INVALID : ValidationCode::SUCCESS;
}

void GameOrderRequestHelp::internalProcess(PlayerState& player, MetricsData& metrics) {
  const QuestPtr order = findOrder(player, instanceId);
  if (!order || !player.market) throw NotFoundError(fmt::format("nobody can help with order {}", instanceId));
  MarketListing request;
  request.marketSlot = instanceId;
  for (const QuestGoal& goal : order->data->goals.goals) {
    if (!isLoad(goal)) continue;
    request.itemId = cut32(goal.value);
    request.count = cut32(goal.count.count);
  }
  for (const InventoryEntityPtr& reward : order->data->rewards) {
    if (isXP(*reward)) request.price = wrappingAdd(request.price, cut32(reward->count));
  }
  player.market->boatRequests[instanceId] = request;
  metrics.add("order", order.get());
  metrics.add("boat requests", player.market->toJson().getJsonArray("boatRequests"));
}

// --- GameOrderCollectHelp

ValidationCode GameOrderCollectHelp::checkValidity(PlayerState& player) {
  if (!player.market || !player.market->isAssisted(instanceId)) return ValidationCode::REQUIREMENTS_NOT_MET;
  const QuestPtr order = findOrder(player, instanceId);
  if (!order) return ValidationCode::QUEST_INVALID;
  return order->IsDone() ? ValidationCode::UNKNOWN_FAILURE : ValidationCode::SUCCESS;
}

// What the part pays goes to the friend.
void GameOrderCollectHelp::internalProcess(PlayerState& player, MetricsData& metrics) {
  const QuestPtr order = findOrder(player, instanceId);
  if (!order) return;
  const WorldEntityPtr requester = player.findItemInstance(instanceId);
  const InventoryEntityList items = completeQuest(player, order, requester.get(), false, when);
  processRewards(player, order->data->rewards, requester.get(), when);
  metrics.add("order", order.get());
  metrics.add("rewards", order->data->rewards);
  metrics.add("requester", requester.get());
  metrics.add("cost", items);
}

// --- GameOrderHelpFriend

ValidationCode GameOrderHelpFriend::checkValidity(PlayerState& player) {
  if (player.inventory.count(item) < count) return ValidationCode::REQUIREMENTS_NOT_MET;
  return count < 0 ? ValidationCode::INVALID_COST_LIST : ValidationCode::SUCCESS;
}

InventoryEntityList GameOrderHelpFriend::reward(PlayerState&) { return paymentForHelp(price); }

InventoryEntityList GameOrderHelpFriend::cost(PlayerState&) {
  return {std::make_shared<InventoryEntity>(item, count)};
}

std::int32_t GameOrderHelpFriend::diamondCost(PlayerState& player) {
  return offer().applyModDiamondDown(orderDiamondCost(missingItems(player)));
}

InventoryEntityList GameOrderHelpFriend::missingItems(PlayerState& player) {
  return quav::missingItems(player, cost(player));
}

void GameOrderHelpFriend::internalProcess(PlayerState& player, MetricsData& metrics) {
  const InventoryEntityList items = cost(player);
  player.removeItems(PlayerState::InventoryType::Default, items);
  player.addPiggybank(CommandXPEnum::HELP_FRIEND, cut32(sellValue(items)));
  metrics.add("cost", items);
}

// --- ResponseOrderHelpFriend

void ResponseOrderHelpFriend::internalProcess(PlayerState& player, MetricsData& metrics) {
  using enum PlayerState::InventoryType;
  if (price >= 1) {
    for (const EntityStaticDbRef& ticket :
         {tuning().airshipAssistTicket, tuning().airshipAssistTicketMonthly}) {
      if (ticket) player.addItem(Default, ticket.Id(), 1);
    }
    const InventoryEntityList payment = paymentForHelp(price);
    player.addItems(Escrow, payment);
    metrics.add("rewards", payment);
  } else if (count >= 1 && item > 0) {
    player.addItem(Escrow, item, count);
    if (GameServerStateBase::isForFrontEnd) InterfacePort::current().DisplayNotification("AIRSHIP_HELP_LATE");
  }
  GameServerStateBase::Instance().SkyboatHelpResponseReceived();
}

}  // namespace quav
