#pragma once

#include <memory>
#include <random>
#include <span>
#include <vector>

#include "base/event.h"
#include "engine/scene/component.h"
#include "engine/scene/routine.h"
#include "model/player/entities/inventory_entity.h"

namespace quav {

class Animator;
class AudioClip;
class Label;
class SpriteWidget;
class Template;

// One die, which lands on what the player has thrown.
class ZodiacDie final : public Component {
 public:
  static void describe(TypeBuilder<ZodiacDie>& type);

  void Init(const InventoryEntity& reward);
  void Roll(int path);  // one of those of its animator, from 1 on
  bool ReadyToCollect() const;
  // Shows how many there are, and lets them fly to where they are counted.
  Routine<> CollectReward();
  bool isOpen() const;  // the number can be seen

  InventoryEntity reward;

 private:
  Ref<Animator> animator_;
  Ref<SpriteWidget> landSprite_;
  Ref<Label> amountLabel_;
  std::shared_ptr<AudioClip> clearSfx_;
};

// Shows what a throw has brought, which is the player's already. The steps come last.
class ZodiacDiceRoller final : public Component {
 public:
  static void describe(TypeBuilder<ZodiacDiceRoller>& type);

  Routine<> RollDice(InventoryEntityList rewards);  // one for each die
  Event<> OnDiceRolled;
  Event<int> OnMoveCollected;  // so many steps
  Event<> OnDiceAnimationFinished;

  void OnCreated() override;

 private:
  using Dice = std::vector<Ref<ZodiacDie>>;

  void throwDice(const InventoryEntityList& rewards);
  Routine<> showDouble();
  Routine<> collect(Dice group);

  Dice zodiacDice_;
  std::minstd_rand random_;  // of what is only to be seen

  std::shared_ptr<Template> zodiacDieTemplate_;
  Ref<SceneObject> dieEndpointRoot_;  // its children are where dice land
  Ref<SceneObject> doubleRewards_;
  std::shared_ptr<AudioClip> doubleRewardsSound_, rollSfx_;
};

}  // namespace quav
