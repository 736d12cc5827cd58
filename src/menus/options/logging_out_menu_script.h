#pragma once

#include "engine/scene/routine.h"
#include "ui/core/menu_script.h"

namespace quav {

// Shown until the server lets the player go. One that does not answer holds nobody up: the game goes on, and
// the player leaves as soon as it has heard of it.
class LoggingOutMenuScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<LoggingOutMenuScript>& type) { type.base<MenuScript>(); }

  void OnStarted() override;
  void AndroidBackPressed() override {}

 private:
  Routine<> wait();
};

}  // namespace quav
