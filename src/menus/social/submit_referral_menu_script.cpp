#include "menus/social/submit_referral_menu_script.h"

#include "engine/scene/template.h"
#include "ui/core/hud_port.h"

namespace quav {

void SubmitReferralMenuScript::describe(TypeBuilder<SubmitReferralMenuScript>& type) {
  type.base<MenuScript>();
  type.needs<&SubmitReferralMenuScript::referralContent_, &SubmitReferralMenuScript::validationContent_>();
  type.operation("SubmitReferral", &SubmitReferralMenuScript::SubmitReferral);
}

void SubmitReferralMenuScript::Init() {
  ScaleToScreen();
  MenuScript::Init();
}

void SubmitReferralMenuScript::SubmitReferral() {
  referralContent_->setActive(false);
  validationContent_->setActive(true);
  HudPort::current().Hide();
}

void SubmitReferralMenuScript::Pop() {
  MenuScript::Pop();
  HudPort::current().ShowDefault();
  HudPort::current().Show();
}

}  // namespace quav
