#pragma once

#include <memory>
#include <optional>

#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"
#include "ui/core/input_lock.h"

namespace quav {

class AudioClip;
class Button;
class FittedAnimation;
class Label;
class MonsterStatic;
class Template;

// Shows over everything how a monster becomes one of another colour. It goes by itself when the player has
// seen enough, and the HUD comes back with its end, whoever has begun it.
class MonsterTransformAnimation final : public Component {
 public:
  static void describe(TypeBuilder<MonsterTransformAnimation>& type);

  static MonsterTransformAnimation* play(const Template& source, const MonsterStatic& before,
                                         const MonsterStatic& after);

  // --- for the template
  void StepForward();
  void PlayRevealSound();
  void OnAnimationFinish() { object().destroy(); }

  void OnDestroyed() override;

 private:
  std::optional<InputLock> lock_;

  Ref<FittedAnimation> original_, transformed_;
  Ref<Label> monsterTransformationInfo_;
  Ref<Button> nextButton_;
  std::shared_ptr<AudioClip> revealSfx_;
};

}  // namespace quav
