#include "menus/options/logging_out_menu_script.h"

#include "ui/core/ui_manager.h"

namespace quav {

void LoggingOutMenuScript::OnStarted() {
  MenuScript::OnStarted();
  startRoutine(wait());
}

Routine<> LoggingOutMenuScript::wait() {
  constexpr double patience = 20;
  co_await seconds(patience);
  CloseMenu();
  UIManager::Instance()->DisplayNotification("LOGGING_OUT_LATER");
}

}  // namespace quav
