#include "island/popups/monster_transform_animation.h"

#include "engine/animator/animator.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/button.h"
#include "localization/vyk_localization.h"
#include "media/sounds/audio_manager.h"
#include "model/catalogue/entities/monster_static.h"
#include "ui/core/hud_port.h"
#include "ui/core/ui_manager.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/widgets/fitted_animation.h"

namespace quav {

void MonsterTransformAnimation::describe(TypeBuilder<MonsterTransformAnimation>& type) {
  using Reveal = MonsterTransformAnimation;
  type.base<Component>();
  type.needs<&Reveal::original_, &Reveal::transformed_, &Reveal::monsterTransformationInfo_,
             &Reveal::nextButton_>();
  type.fields<&Reveal::revealSfx_>();
  type.operation("StepForward", &Reveal::StepForward);
  type.operation("PlayRevealSound", &Reveal::PlayRevealSound);
  type.operation("OnAnimationFinish", &Reveal::OnAnimationFinish);
}

MonsterTransformAnimation* MonsterTransformAnimation::play(const Template& source,
                                                           const MonsterStatic& before,
                                                           const MonsterStatic& after) {
  if (!UIManager::Exists()) return nullptr;
  const auto manager = UIManager::Instance();
  HudPort::current().SetViewModeEnabled(true);
  auto& reveal =
      source.copy(manager->scene(), manager->frontPopupRoot.get()).require<MonsterTransformAnimation>();
  reveal.monsterTransformationInfo_->setText(VykLocalization::getString(
      "RIFT_TRANSITION_INFO", {{"{MONSTER}", nameOf(before)}, {"{CHROMATIC}", nameOf(after)}}));
  reveal.original_->ShowMonster(before);
  reveal.transformed_->ShowMonster(after);
  return &reveal;
}

void MonsterTransformAnimation::OnDestroyed() { HudPort::current().SetViewModeEnabled(false); }

void MonsterTransformAnimation::StepForward() {
  if (lock_) return;
  lock_.emplace();
  nextButton_->setUsable(false);
  object().require<Animator>().setBool("StepForward", true);
}

void MonsterTransformAnimation::PlayRevealSound() {
  AudioManager::PlaySound(revealSfx_, AudioManager::SoundContext::ANY);
}

}  // namespace quav
