/*
 * Keeps the game's time and its two players, and answers simple questions about what they have.
 * Time rests on a pair of readings, the server's time and the device's boot clock at the same
 * moment, from which the current time is worked out. Commands see the frame time, which setPlayer
 * and updateFrameTime keep in line with the active player.
 */
#include "model/rules/game_server_state_base.h"

#include "base/clock.h"
#include "client/quest_manager.h"
#include "commands/framework/server_command_queue.h"
#include "model/catalogue/entity_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/player_state.h"

namespace quav {

GameServerStateBase::GameServerStateBase()
    : currentQueue(std::make_shared<ServerCommandQueue>()), questManager(std::make_unique<QuestManager>()) {
  // Static because setClock keeps only the address; a clock passed in must outlive its use here.
  static const SystemClock systemClock;
  setClock(systemClock);
}

// Defaulted here because the header only declares QuestManagerBase, and deleting questManager
// needs the whole class.
GameServerStateBase::~GameServerStateBase() = default;

// --- time

void GameServerStateBase::setClock(const Clock& clock) {
  clock_ = &clock;
  // The sync comes first, since the next line counts from it. It replaces any time the server told
  // earlier with the device's calendar.
  internalupdateServerSync(internalNowCalanderTime());
  updateFrameTime(internalNowServerTime());
}

ServerTime GameServerStateBase::internalNowCalanderTime() const {
  return ServerTime(clock_->calendarMillis());
}

ServerTime GameServerStateBase::internalNowServerTime() const {
  ServerTime now = lastSyncedServerTime;
  // Synced at server time 1,000,000 ms and boot time 5,000 ms, a boot time of 8,000 ms gives
  // 1,003,000 ms. Changing the device's calendar does not move it.
  now.addTime(lastSyncedClientTime.elapsedTime(ServerTime(clock_->bootMillis())));
  return now;
}

void GameServerStateBase::internalupdateServerSync(ServerTime serverTime) {
  lastSyncedServerTime = serverTime;
  lastSyncedClientTime = ServerTime(clock_->bootMillis());
}

void GameServerStateBase::updateFrameTime(ServerTime newTime) {
  currentFrameTime = currentInternalTime = newTime;
  // Only the frame time is shifted: at 1000 s with a cheatTime of 60, getTime() gives 1060 s and
  // now() stays at 1000 s.
  if (activePlayer) currentFrameTime.addSeconds(activePlayer->cheatTime);
}

// --- players

void GameServerStateBase::setPlayer(std::shared_ptr<PlayerState> player) {
  activePlayer = uiPlayer = std::move(player);
  // Starts from the unshifted time, so the new player's cheatTime replaces the former one's
  // instead of adding to it.
  updateFrameTime(currentInternalTime);
}

// Needs an active player, as do the inventory, quest and achievement getters; the entity and order
// lookups give null without one.
std::int32_t GameServerStateBase::getPlayerLevel() const { return activePlayer->getLevel(); }

std::int32_t GameServerStateBase::getPlayerInventoryUsed() const {
  return activePlayer->getInventory().getRequiredSpaces();
}

std::int32_t GameServerStateBase::getPlayerInventoryLimit(const PlayerState& player) const {
  const EntityStatic* vault = tuning() ? tuning()->getVault() : nullptr;
  return player.getPlayerInventoryLimit(coreIslandId(), vault ? vault->getDatabaseID() : 0);
}

// --- what the player has

std::shared_ptr<WorldEntity> GameServerStateBase::findItemInstance(std::int32_t instanceId) const {
  return activePlayer ? activePlayer->findItemInstance(instanceId) : nullptr;
}

std::shared_ptr<WorldEntity> GameServerStateBase::findItemInstanceUIPlayer(std::int32_t instanceId) const {
  return uiPlayer ? uiPlayer->findItemInstance(instanceId) : nullptr;
}

QuestPtr GameServerStateBase::getOrder(const PlayerState& player, std::int32_t orderId) {
  const auto order = player.getOrderMap().find(orderId);
  return order == player.getOrderMap().end() ? nullptr : order->second;
}

QuestPtr GameServerStateBase::getOrder(std::int32_t orderId) const {
  return activePlayer ? getOrder(*activePlayer, orderId) : nullptr;
}

// An entity's order is kept under the entity's own instance id.
QuestPtr GameServerStateBase::getOrder(const WorldEntity& entity) const {
  return getOrder(entity.getInstanceId());
}

QuestPtr GameServerStateBase::getUIOrder(const WorldEntity& entity) const {
  return uiPlayer ? getOrder(*uiPlayer, entity.getInstanceId()) : nullptr;
}

QuestPtr GameServerStateBase::getQuest(std::int32_t questId) const { return activePlayer->getQuest(questId); }

QuestPtr GameServerStateBase::getAchievement(std::int32_t achievementId) const {
  return activePlayer->getAchievement(achievementId);
}

}  // namespace quav
