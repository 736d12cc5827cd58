#include "ui/popups/already_logged_in_popup_script.h"

#include "engine/scene/template.h"

namespace quav {

void AlreadyLoggedInPopupScript::describe(TypeBuilder<AlreadyLoggedInPopupScript>& type) {
  type.base<MenuScript>();
  type.operation("KickAccount", &AlreadyLoggedInPopupScript::KickAccount);
  type.operation("RetryLogin", &AlreadyLoggedInPopupScript::RetryLogin);
}

void AlreadyLoggedInPopupScript::Init() {
  ScaleToScreen();
  MenuScript::Init();
}

void AlreadyLoggedInPopupScript::answer(bool kick) {
  if (isClosing()) return;
  OptionSubmission(kick);
  CloseMenu();
}

}  // namespace quav
