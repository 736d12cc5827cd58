#pragma once

#include "island/entities/plain_view.h"

namespace quav {

class Animator;
class AudioClip;

// Stands in for a view whose template is still to be loaded, and looks like it as soon as it can: until then
// a monster is an egg, and everything else a cloud. The grid swaps the two.
class UILoadingEntity : public PlainView {
 public:
  static void describe(TypeBuilder<UILoadingEntity>& type) { type.base<PlainView>(); }

  // Runs once the template is there; when it ends, the real view takes this one's place.
  virtual Routine<> OnLoadComplete() { co_return; }
};

// Monsters of the star chart come down with a meteor.
class UILoadingZodiacMonster final : public UILoadingEntity {
 public:
  static void describe(TypeBuilder<UILoadingZodiacMonster>& type);
  Routine<> OnLoadComplete() override;

 private:
  Ref<Animator> introAnimator_;  // from the trigger "PlayIntro" to the state "IntroComplete"
  std::shared_ptr<AudioClip> meteorSfx_;
  std::shared_ptr<Template> impact_;  // sparks
};

}  // namespace quav
