#include "island/entities/ui_loading_entity.h"

#include "engine/animator/animator.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "island/camera_scroller.h"
#include "media/anim2d/small_animations.h"
#include "media/sounds/audio_manager.h"

namespace quav {

void UILoadingZodiacMonster::describe(TypeBuilder<UILoadingZodiacMonster>& type) {
  type.base<UILoadingEntity>();
  type.fields<&UILoadingZodiacMonster::introAnimator_, &UILoadingZodiacMonster::meteorSfx_,
              &UILoadingZodiacMonster::impact_>();
}

Routine<> UILoadingZodiacMonster::OnLoadComplete() {
  if (!introAnimator_) co_return;
  introAnimator_->setTrigger("PlayIntro");
  AudioManager::PlaySound(meteorSfx_, AudioManager::SoundContext::ANY);
  if (CameraScroller* camera = CameraScroller::main(scene())) {
    camera->Shake(20, {0.035f, 0.035f, 0}, 5, Ease::quadIn);
  }
  co_await until([this] { return introAnimator_->stateName() == "IntroComplete"; });
  if (CameraScroller* camera = CameraScroller::main(scene())) camera->Shake(2, {1.5f, 1.5f, 0}, 8);
  if (!impact_) co_return;
  SceneObject& sparks = impact_->copy(scene(), object().parent()->parent());  // they outlive this view
  sparks.transform().setWorldPosition(object().transform().worldPosition());
  sparks.getOrAdd<ParticleExpiration>();
}

}  // namespace quav
