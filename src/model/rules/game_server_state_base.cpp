#include "model/rules/game_server_state_base.h"

#include "base/clock.h"

namespace quav {

GameServerStateBase::GameServerStateBase() {
  static const SystemClock systemClock;
  setClock(systemClock);
}

GameServerStateBase::~GameServerStateBase() = default;

void GameServerStateBase::setClock(const Clock& clock) {
  clock_ = &clock;
  internalupdateServerSync(internalNowCalanderTime());
  updateFrameTime(internalNowServerTime());
}

ServerTime GameServerStateBase::internalNowCalanderTime() const { return ServerTime(clock_->calendarMillis()); }

ServerTime GameServerStateBase::internalNowServerTime() const {
  ServerTime now = lastSyncedServerTime;
  now.addTime(lastSyncedClientTime.elapsedTime(ServerTime(clock_->bootMillis())));
  return now;
}

void GameServerStateBase::internalupdateServerSync(ServerTime serverTime) {
  lastSyncedServerTime = serverTime;
  lastSyncedClientTime = ServerTime(clock_->bootMillis());
}

void GameServerStateBase::updateFrameTime(ServerTime newTime) { currentFrameTime = currentInternalTime = newTime; }

}  // namespace quav
