#include "menus/connection/connection_issue_menu_script.h"

#include "client/game_server_state.h"
#include "client/server/connection_status.h"
#include "client/server/server_session.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/button.h"
#include "menus/connection/connection_status_interpreter.h"
#include "ui/core/hud_port.h"

namespace quav {

void ConnectionIssueMenuScript::describe(TypeBuilder<ConnectionIssueMenuScript>& type) {
  type.base<NotificationScript>();
  type.needs<&ConnectionIssueMenuScript::retryButton_, &ConnectionIssueMenuScript::retryConnectionWidget_>();
  type.operation("RetryConnection", &ConnectionIssueMenuScript::RetryConnection);
}

void ConnectionIssueMenuScript::Init() {
  NotificationScript::Init();
  WaitForInput();
  HudPort::current().Hide();
}

void ConnectionIssueMenuScript::WaitForInput() {
  retryButton_->setUsable(true, Change::atOnce);
  notificationText().object().setActive(true);
  retryConnectionWidget_->setActive(false);
  pause_ = GameServerState::Instance().session->pauseBackend();
}

void ConnectionIssueMenuScript::RetryConnection() {
  retryButton_->setUsable(false, Change::atOnce);
  notificationText().object().setActive(false);
  retryConnectionWidget_->setActive(true);
  pause_.reset();
  ++reconnectionAttemptCount_;
  ConnectionStatus& connection = *GameServerState::Instance().connectionStatus;
  connection.lastSend = {};  // asks at once
  retriesOnReattempt_ = connection.retryCount;
  connection.ConnectionStatusChanged.subscribe(
      this, &ConnectionIssueMenuScript::ConnectionStatus_ConnectionStatusUpdated);
}

void ConnectionIssueMenuScript::ConnectionStatus_ConnectionStatusUpdated() {
  ConnectionStatus& connection = *GameServerState::Instance().connectionStatus;
  if (connection.retryCount < retriesOnReattempt_ + RETRY_INCREMENTS_BEFORE_REPROMPT) return;
  connection.ConnectionStatusChanged.unsubscribeAll(this);
  if (reconnectionAttemptCount_ < RETRIES_BEFORE_RESTART) return WaitForInput();
  if (auto* indicator = scene().first<ConnectionStatusInterpreter>()) return indicator->ForceRestart();
  GameServerState::Instance().resetState();
}

void ConnectionIssueMenuScript::Pop() {
  pause_.reset();
  GameServerState::Instance().connectionStatus->ConnectionStatusChanged.unsubscribeAll(this);
  NotificationScript::Pop();
  HudPort::current().Show();
}

}  // namespace quav
