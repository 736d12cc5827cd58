#include "menus/social/submit_referral_menu_script.h"

#include "engine/scene/template.h"
#include "ui/core/island_display.h"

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
  IslandDisplay::current().Hide();
}

void SubmitReferralMenuScript::Pop() {
  MenuScript::Pop();
  IslandDisplay::current().ShowDefault();
  IslandDisplay::current().Show();
}

}  // namespace quav
