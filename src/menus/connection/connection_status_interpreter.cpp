#include "menus/connection/connection_status_interpreter.h"

#include "client/game_server_state.h"
#include "engine/animator/animator.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/sprite_widget.h"
#include "menus/connection/connection_issue_menu_script.h"
#include "ui/core/ui_manager.h"
#include "ui/popups/notification_script.h"

namespace quav {

void ConnectionStatusInterpreter::describe(TypeBuilder<ConnectionStatusInterpreter>& type) {
  type.base<Component>();
  type.needs<&ConnectionStatusInterpreter::wifiBacking_>();
  type.fields<&ConnectionStatusInterpreter::idleGoodColor_, &ConnectionStatusInterpreter::warningColor_,
              &ConnectionStatusInterpreter::errorColor_>();
}

void ConnectionStatusInterpreter::OnStarted() {
  using Status = ConnectionStatusRelay::Status;
  object().require<ConnectionStatusRelay>().ConnectionStatusChanged.subscribe(
      this, [this](Status, Status now) { UpdateConnectionStatus(now); });
}

void ConnectionStatusInterpreter::UpdateConnectionStatus(ConnectionStatusRelay::Status status) {
  using enum ConnectionStatusRelay::Status;
  wifiBacking_->setColor(status == GOOD ? idleGoodColor_ : status == WARNING ? warningColor_ : errorColor_);
  auto& animator = object().require<Animator>();
  animator.resetTrigger(status == GOOD ? "Entering" : "Exiting");
  animator.setTrigger(status == GOOD ? "Exiting" : "Entering");
  if (status == GOOD) closePopup();
  if (status != ERROR || activePopup_) return;
  const auto menus = UIManager::Instance();
  auto* popup =
      menus->PushMenu<ConnectionIssueMenuScript>("menu_popup_connection_issues", menus->frontPopupRoot.get());
  if (!popup) return;
  popup->Init();
  activePopup_ = popup->object();
}

void ConnectionStatusInterpreter::closePopup() {
  if (activePopup_) UIManager::Instance()->PopSpecificMenu(activePopup_.get());
  activePopup_ = nullptr;
}

void ConnectionStatusInterpreter::ForceRestart() {
  closePopup();
  NotificationScript* notice =
      UIManager::Instance()->DisplayNotification("LABEL_CONNECTION_ERROR_RESTART_SCENE");
  if (!notice) return GameServerState::Instance().resetState();
  activePopup_ = notice->object();
  notice->NotificationDismissed.subscribe(
      notice, [](NotificationScript&) { GameServerState::Instance().resetState(); });
}

}  // namespace quav
