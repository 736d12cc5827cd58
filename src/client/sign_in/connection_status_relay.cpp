#include "client/sign_in/connection_status_relay.h"

#include "client/game_server_state.h"
#include "client/saves/save_files.h"
#include "client/server/connection_status.h"

namespace quav {

ConnectionStatusRelay::Status ConnectionStatusRelay::statusOf(ConnectionStatus& connection, ServerTime now) {
  if (connection.timeToWait() < 1 && connection.isLoggedIn(now)) return Status::GOOD;
  const bool isAnswered = connection.lastSend.isValid() && connection.lastResponse.isValid() &&
                          connection.lastSend.getLong() <= connection.lastResponse.getLong();
  if (!isAnswered && connection.retryCount >= 1 && connection.retryCount <= 4) return Status::WARNING;
  return connection.retryCount >= 5 || connection.loginAttempts >= 2 ? Status::ERROR : Status::GOOD;
}

void ConnectionStatusRelay::OnFrame() {
  if (isSubscribed_ || !GameServerState::InstanceExists()) return;
  GameServerState::Instance().connectionStatus->ConnectionStatusChanged.subscribe(this, [this] { update(); });
  isSubscribed_ = true;
}

void ConnectionStatusRelay::update() {
  GameServerState& game = GameServerState::Instance();
  const Status before = lastStatus_;
  lastStatus_ = statusOf(*game.connectionStatus, game.getTime());
  if (lastStatus_ != before) ConnectionStatusChanged(before, lastStatus_);
}

void SystemEvents::OnAppQuitting() {
  if (GameServerState::InstanceExists()) GameServerState::Instance().saves->saveState();
}

}  // namespace quav
