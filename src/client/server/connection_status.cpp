#include "client/server/connection_status.h"

#include <algorithm>

#include "client/game_server_state.h"

namespace quav {
namespace {

constexpr std::int32_t shortestWait = 5;    // seconds
constexpr std::int64_t silenceLimit = 600;  // seconds after which nobody counts as connected

// Whole seconds since then. A time that lies ahead, because somebody has set the clock back, becomes now.
std::int64_t secondsSince(ServerTime& then, ServerTime now) {
  const std::int64_t seconds = then.elapsedSeconds(now);
  if (seconds < 0) then = now;
  return seconds;
}

}  // namespace

std::int32_t ConnectionStatus::timeToWait() const {
  if (retryCount < 0) return 0;
  if (retryCount < 3) return shortestWait;
  return retryCount < 10 ? 15 : 30;
}

bool ConnectionStatus::timeToSend(ServerTime now) { return secondsSince(lastSend, now) >= timeToWait(); }
bool ConnectionStatus::timeToRepeat(ServerTime now) {
  return secondsSince(lastSend, now) >= std::max(timeToWait(), shortestWait);
}

bool ConnectionStatus::isLoggedIn(ServerTime now) {
  const std::int32_t longest = GameServerState::Instance().getDefaultAttributes().maxDelay;
  return secondsSince(lastLogin, now) < longest && isConnected(now);
}
bool ConnectionStatus::isConnected(ServerTime now) { return secondsSince(lastResponse, now) < silenceLimit; }

void ConnectionStatus::packetSent(ServerTime now) {
  ++retryCount;
  lastSend = now;
  ConnectionStatusChanged();
}

void ConnectionStatus::packetReceived(ServerTime now) {
  retryCount = -1;
  lastResponse = now;
}

void ConnectionStatus::loginSuccessful(ServerTime now) {
  loginAttempts = 0;
  lastLogin = now;
  packetReceived(now);
}

void ConnectionStatus::tellChanges() {
  const bool isNewLogin = toldLogin_.elapsedSeconds(lastLogin) >= 1;
  const bool isNewWait = toldWait_ != timeToWait();
  toldLogin_ = lastLogin;
  toldWait_ = timeToWait();
  if (isNewLogin || isNewWait) ConnectionStatusChanged();
}

}  // namespace quav
