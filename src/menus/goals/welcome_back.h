#pragma once

#include <functional>

#include "ui/core/menu_script.h"

namespace quav {

class Layout;

// Greets whoever comes back after some hours: what the monsters have earned, what is done, what the day has
// to give, and one goal to go on with.
class WelcomeBackMenu final : public MenuScript {
 public:
  static void describe(TypeBuilder<WelcomeBackMenu>& type);
  void Init() override;

 private:
  void showWay();  // to the goal

  Ref<Label> greeting_;
  Ref<Layout> rows_;
  Ref<SceneObject> coins_, finished_, sold_, mail_, freeThrow_, goal_;
  std::function<void()> way_;
};

// Stands on the HUD and notices that the player has been away, with the game closed or the device asleep.
class WelcomeBack final : public Component {
 public:
  static void describe(TypeBuilder<WelcomeBack>& type);
  void OnFrame() override;

 private:
  bool wasAway_ = false;  // and has not been greeted yet
  double nextLook_ = 0;
};

}  // namespace quav
