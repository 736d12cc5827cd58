#pragma once

#include <cstdint>

#include "engine/scene/routine.h"
#include "ui/popups/confirmation_script.h"

namespace quav {

class Button;
class FittedAnimation;
class MonsterStatic;

// Presents a monster that is ready to hatch: the player places it, sells it, or tells their friends. The
// target is the view of the hatchery.
class HatchMonsterMenuScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<HatchMonsterMenuScript>& type);

  using MenuScript::Init;
  void Init(const MonsterStatic& monster, std::int32_t eggIndex);

  void HatchCompletedMonster();
  void SellCompletedMonster() { startRoutine(sell()); }
  void ShareCompletedMonster();
  Event<HatchMonsterMenuScript&, const ConfirmationEventArgs&> ConfirmationSubmitted;  // it is to be placed

  Ref<Button> placeButton, sellButton, shareButton;

 private:
  Routine<> sell();

  const MonsterStatic* monsterStatic_ = nullptr;
  std::int32_t index_ = 0;  // of the egg in the queue
  Ref<Label> notificationText_;
  Ref<FittedAnimation> objectAnim_;
};

}  // namespace quav
