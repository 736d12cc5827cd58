#include "menus/options/option_page_script.h"

#include "ui/core/island_display.h"

namespace quav {

void OptionPageScript::Init() {
  ScaleToScreen();
  MenuScript::Init();
}

// Not earlier: one that is queued waits for another, which gives the bar back when it closes.
void OptionPageScript::Show() {
  MenuScript::Show();
  if (!isClosing()) IslandDisplay::current().Disable();
}

void OptionPageScript::Pop() {
  MenuScript::Pop();
  IslandDisplay::current().Enable();
}

}  // namespace quav
