#include "model/game/game_server_state_base.h"

#include "base/clock.h"
#include "base/error.h"
#include "model/game/last_viewed.h"
#include "model/game/server_command_queue.h"
#include "model/player/player_state.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/quests/quest_manager.h"
#include "model/rules/quests/quest_manager_base.h"
#include "model/rules/replies/vyk_server_master_text.h"
#include "model/rules/versions.h"

namespace quav {

GameServerStateBase::GameServerStateBase()
    : currentQueue(std::make_shared<ServerCommandQueue>()),
      lastViewed(std::make_unique<LastViewed>()),
      questManager(std::make_unique<QuestManager>()) {
  static const SystemClock systemClock;
  setClock(systemClock);
}

GameServerStateBase::~GameServerStateBase() = default;

GameServerStateBase& GameServerStateBase::nobody() { throw NullAccessError("no game has been started"); }

// --- time

void GameServerStateBase::setClock(const Clock& clock) {
  clock_ = &clock;
  internalupdateServerSync(internalNowCalanderTime());
  updateFrameTime(internalNowServerTime());
}

ServerTime GameServerStateBase::internalNowCalanderTime() const {
  return ServerTime(clock_->calendarMillis());
}

ServerTime GameServerStateBase::internalNowServerTime() const {
  ServerTime now = lastSyncedServerTime;
  now.addTime(lastSyncedClientTime.elapsedTime(ServerTime(clock_->bootMillis())));
  return now;
}

void GameServerStateBase::internalupdateServerSync(ServerTime serverTime) {
  lastSyncedServerTime = serverTime;
  lastSyncedClientTime = ServerTime(clock_->bootMillis());
}

void GameServerStateBase::updateFrameTime(ServerTime newTime) {
  currentFrameTime = currentInternalTime = newTime;
  if (activePlayer) currentFrameTime.addSeconds(activePlayer->cheatTime);
}

// --- players

void GameServerStateBase::setPlayer(std::shared_ptr<PlayerState> player) {
  // A server may send a player without a mailbox, but there is always one to look into.
  if (player && !player->mailbox) player->mailbox = std::make_shared<Mailbox>();
  activePlayer = uiPlayer = std::move(player);
  updateFrameTime(currentInternalTime);
}

std::int32_t GameServerStateBase::getMTFTimestamp() const { return serverMTF ? serverMTF->timestamp : 0; }

int getClientVersion() { return GameServerStateBase::Instance().getClientVersion(); }
int getStaticDataVersion() { return GameServerStateBase::Instance().getStaticDataVersion(); }

}  // namespace quav
