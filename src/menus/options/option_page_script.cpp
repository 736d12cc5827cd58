#include "menus/options/option_page_script.h"

#include "ui/core/hud_port.h"

namespace quav {

void OptionPageScript::Init() {
  ScaleToScreen();
  MenuScript::Init();
}

// Not earlier: one that is queued waits for another, which gives the bar back when it closes.
void OptionPageScript::Show() {
  MenuScript::Show();
  if (!isClosing()) HudPort::current().Disable();
}

void OptionPageScript::Pop() {
  MenuScript::Pop();
  HudPort::current().Enable();
}

}  // namespace quav
