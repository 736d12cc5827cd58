#include "model/rules/orders.h"

#include "model/catalogue/player_state_static.h"
#include "model/game/game_server_state_base.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/quests/quest_manager_base.h"
#include "model/rules/roles.h"

namespace quav {

QuestPtr getOrder(const PlayerState& player, std::int32_t orderId) {
  const auto order = player.orderMap.find(orderId);
  return order == player.orderMap.end() ? nullptr : order->second;
}

QuestPtr getOrder(std::int32_t orderId) {
  const auto& player = GameServerStateBase::Instance().activePlayer;
  return player ? getOrder(*player, orderId) : nullptr;
}

QuestPtr getOrder(const WorldEntity& entity) { return getOrder(entity.instanceId); }

QuestPtr getUIOrder(const WorldEntity& entity) { return getUIDynamicQuest(entity.instanceId); }
QuestPtr getUIDynamicQuest(std::int32_t questId) {
  const auto& player = GameServerStateBase::Instance().uiPlayer;
  return player ? getOrder(*player, questId) : nullptr;
}

void registerDynamicQuests(PlayerState& player, const OrderMap& orders) {
  QuestManagerBase& quests = GameServerStateBase::Instance().getQuestManager();
  for (const auto& [id, order] : orders) quests.addDynamicOrder(player, order, id);
}

void giveNextOrder(PlayerState& player, const Monster& monster, std::int32_t islandId) {
  QuestManagerBase& quests = GameServerStateBase::Instance().getQuestManager();
  registerDynamicQuests(player, quests.createQuestOrder(player, monster, islandId));
}

void giveNextOrder(PlayerState& player, const Structure& structure, std::int32_t islandId) {
  QuestManagerBase& quests = GameServerStateBase::Instance().getQuestManager();
  registerDynamicQuests(player, quests.createQuestOrder(player, structure, islandId));
}

void dockAirship(PlayerState& player, Structure& airship, ServerTime when) {
  GameServerStateBase::Instance().getQuestManager().removeBoatOrder(player, airship);
  const RecipeStatic* docking = tuning().airshipRecipeDocking;
  if (!docking) throw NotFoundError("the catalogue has no recipe for the airship's docking");
  airship.craftingQueue.internalClearQueue();
  airship.craftingQueue.specializedData = {airshipDocked};
  airship.craftingQueue.internalAddCustom(*docking, tuning().boatOrderTimer, when, 1.0);
}

}  // namespace quav
