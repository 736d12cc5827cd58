#pragma once

#include "ui/core/menu_script.h"

namespace quav {

// A menu of the options. The context bar rests while it is shown, and a touch on the island closes it.
class OptionPageScript : public MenuScript {
 public:
  static void describe(TypeBuilder<OptionPageScript>& type) { type.base<MenuScript>(); }

  void Init() override;
  void Show() override;

 protected:
  void Pop() override;
  void cameraScroller_TouchPassed() override { CloseMenu(); }
};

}  // namespace quav
