#include "model/rules/orders.h"

#include "client/game_server_state.h"
#include "model/player/player_state.h"
#include "model/rules/quests/quest_manager_base.h"

namespace quav {

QuestPtr getOrder(const PlayerState& player, std::int32_t orderId) {
  const auto order = player.getOrderMap().find(orderId);
  return order == player.getOrderMap().end() ? nullptr : order->second;
}

QuestPtr getOrder(std::int32_t orderId) {
  const auto& player = GameServerState::Instance().activePlayer;
  return player ? getOrder(*player, orderId) : nullptr;
}

QuestPtr getOrder(const WorldEntity& entity) { return getOrder(entity.getInstanceId()); }

QuestPtr getUIOrder(const WorldEntity& entity) {
  const auto& player = GameServerState::Instance().uiPlayer;
  return player ? getOrder(*player, entity.getInstanceId()) : nullptr;
}

void registerDynamicQuests(PlayerState& player, const OrderMap& orders) {
  QuestManagerBase& quests = GameServerState::Instance().getQuestManager();
  for (const auto& [id, order] : orders) quests.addDynamicOrder(player, order, id);
}

}  // namespace quav
