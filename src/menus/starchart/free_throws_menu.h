#pragma once

#include "ui/core/menu_script.h"

namespace quav {

class UICalendar;
class UICalendarDay;

// A calendar of the free throws: on which days in a row the player has taken them, and when a star die comes
// on top.
class FreeThrowsMenu final : public MenuScript {
 public:
  static void describe(TypeBuilder<FreeThrowsMenu>& type);
  void Init() override;

 private:
  void mark(UICalendarDay& day);
  Ref<UICalendar> calendar_;
};

}  // namespace quav
