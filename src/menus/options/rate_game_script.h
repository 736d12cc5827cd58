#pragma once

#include "ui/core/menu_script.h"

namespace quav {

// Asks how the player likes the game, and depending on that for a rating or for what is wrong. Whoever just
// closes it is asked again some levels later.
class RateGameScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<RateGameScript>& type);

  void Init() override;
  void GotoPositive() { goOn("menu_rategame_positive"); }
  void GotoNegative() { goOn("menu_rategame_negative"); }
  void Rate();
  void ContactSupport();

 private:
  void goOn(const char* menuName);
};

}  // namespace quav
