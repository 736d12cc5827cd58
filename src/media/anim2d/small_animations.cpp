#include "media/anim2d/small_animations.h"

#include "engine/engine.h"
#include "engine/scene/template.h"

namespace quav {

// --- AnimChainer

void AnimChainer::describe(TypeBuilder<AnimChainer>& type) {
  type.base<Component>();
  type.fields<&AnimChainer::anims>();
}

void AnimChainer::OnStarted() {
  animrenderer_ = object().get<AnimRenderer2D>();
  show();
}

void AnimChainer::OnFrame() {
  if (!animrenderer_ || anims.empty() || !animrenderer_->AnimController()) return;
  // Nobody may keep it beyond this frame: the same animation would go on with it, at its end.
  AnimController2D& controller = *animrenderer_->AnimController();
  controller.ForceIgnoreLoop = true;
  if (!controller.IsAnimationDone()) return;
  currentIndex_ = (currentIndex_ + 1) % anims.size();
  show();
}

void AnimChainer::show() {
  if (animrenderer_ && currentIndex_ < anims.size() && anims[currentIndex_]) {
    animrenderer_->SetAnimData(anims[currentIndex_]);
  }
}

// --- ParticleExpiration

void ParticleExpiration::describe(TypeBuilder<ParticleExpiration>& type) {
  type.base<Component>();
  type.fields<&ParticleExpiration::expirationType, &ParticleExpiration::expirationTime,
              &ParticleExpiration::particleSystem>();
}

void ParticleExpiration::OnCreated() {
  if (!particleSystem) particleSystem = object().get<ParticleSystem>();
}

void ParticleExpiration::OnFrame() {
  if (startTime_ < 0) startTime_ = engine().time();
  const bool isOver = expirationType == ExpirationType::Time ? engine().time() - startTime_ >= expirationTime
                                                             : !particleSystem || !particleSystem->isAlive();
  if (isOver) object().destroy();
}

// --- OnAnimFinished

void OnAnimFinished::describe(TypeBuilder<OnAnimFinished>& type) {
  type.base<Component>();
  type.fields<&OnAnimFinished::state>();
}

void OnAnimFinished::OnStarted() {
  if (auto* animator = object().get<Animator>())
    animator->onStateLeft.subscribe(this, &OnAnimFinished::stateLeft);
}

void OnAnimFinished::stateLeft(const std::string& left) {
  if (left == state) OnAnimationFinished(object().require<Animator>(), left);
}

// --- UpdateFloatDeltaTime

void UpdateFloatDeltaTime::describe(TypeBuilder<UpdateFloatDeltaTime>& type) {
  type.base<Component>();
  type.fields<&UpdateFloatDeltaTime::state, &UpdateFloatDeltaTime::floats>();
}

void UpdateFloatDeltaTime::OnFrame() {
  auto* animator = object().get<Animator>();
  if (!animator || animator->stateName() != state) return;
  for (const std::string& name : floats) animator->setFloat(name, animator->number(name) + engine().delta());
}

}  // namespace quav
