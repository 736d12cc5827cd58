#include "menus/purchases/iap_menu.h"

#include "client/game_server_state.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "localization/vyk_localization.h"
#include "menus/purchases/iap_handler.h"
#include "ui/core/hud_port.h"

namespace quav {

void IAPMenu::describe(TypeBuilder<IAPMenu>& type) {
  type.base<MenuScript>();
  type.fields<&IAPMenu::metric_>();
  type.needs<&IAPMenu::blocker_, &IAPMenu::waiting_, &IAPMenu::success_, &IAPMenu::failure_,
             &IAPMenu::blockerMessage_>();
  type.operation("DismissSuccess", &IAPMenu::DismissSuccess);
}

void IAPMenu::Init() {
  ScaleToScreen();
  MenuScript::Init();
  HudPort::current().Hide();
  IAPHandler::Instance().LinkMenu(*this);
  GameServerState::Instance().SendMetricEvent(metric_ + "_open", {});
}

void IAPMenu::Pop() {
  MenuScript::Pop();
  HudPort::current().Enable();
  HudPort::current().Show();
}

void IAPMenu::OnDestroyed() {
  if (GameServerState::InstanceExists()) GameServerState::Instance().SendMetricEvent(metric_ + "_close", {});
}

void IAPMenu::showProgress(const PurchaseProgress& progress) {
  using enum PurchaseProgress::State;
  if (isClosing()) return;
  blocker_->setActive(progress.state != none);
  waiting_->setActive(progress.state == waiting);
  success_->setActive(progress.state == succeeded);
  failure_->setActive(progress.state == failed);
  blockerMessage_->setText(VykLocalization::getString(progress.text));
  if (progress.state == succeeded) onPurchaseVerified(progress.productId);
}

void IAPMenu::DismissSuccess() { showProgress({}); }
bool IAPMenu::isTelling() const { return blocker_->activeSelf(); }

}  // namespace quav
