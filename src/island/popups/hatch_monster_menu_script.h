#pragma once

#include <cstdint>

#include "engine/scene/routine.h"
#include "ui/popups/confirmation_script.h"

namespace quav {

class Button;
class FittedAnimation;
class MonsterStatic;
class SpriteWidget;

// An egg hatches, as the template's animation tells it, and the newcomer sings alone until the others join
// in. Then the player places it, sells it, or tells their friends. The target is the view of the hatchery.
class HatchMonsterMenuScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<HatchMonsterMenuScript>& type);

  using MenuScript::Init;
  void Init(const MonsterStatic& monster, std::int32_t eggIndex);

  void ShowNewcomer();  // the egg has opened
  void Hurry();         // whoever has seen it often can go on at once
  void HatchCompletedMonster();
  void SellCompletedMonster() { startRoutine(sell()); }
  void ShareCompletedMonster();
  Event<HatchMonsterMenuScript&, const ConfirmationEventArgs&> ConfirmationSubmitted;  // it is to be placed

  Ref<Button> placeButton, sellButton, shareButton;

 private:
  Routine<> sing();
  void ask();
  Routine<> sell();

  const MonsterStatic* monsterStatic_ = nullptr;
  std::int32_t index_ = 0;  // of the egg in the queue
  bool isShown_ = false, isAsking_ = false;
  Ref<Label> headline_, notificationText_;
  Ref<FittedAnimation> objectAnim_;
  Ref<SpriteWidget> topHalf_, bottomHalf_;  // of the egg
};

}  // namespace quav
