#include "engine/tween/attached_tween.h"

#include <algorithm>
#include <cmath>

#include "engine/engine.h"
#include "engine/graphics/renderers/sprite_renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/template.h"
#include "engine/ui/widget.h"

namespace quav {

void AttachedTween::describe(TypeBuilder<AttachedTween>& type) {
  type.base<Component>();
  type.fields<&AttachedTween::duration, &AttachedTween::delay, &AttachedTween::curve, &AttachedTween::style,
              &AttachedTween::ignoreTimeScale, &AttachedTween::onFinished>();
  type.operation("PlayForward", &AttachedTween::playForward);
  type.operation("PlayBackward", &AttachedTween::playBackward);
  type.operation("ResetToStart", &AttachedTween::resetToStart);
}

void AttachedTween::OnActivated() {
  waited_ = 0;
  playedFrame_ = engine().frameNumber();
  engine().tweens().attached_.add(*this);
}

void AttachedTween::OnDeactivated() { engine().tweens().attached_.remove(*this); }

void AttachedTween::play(bool forward) {
  forward_ = forward;
  playedFrame_ = engine().frameNumber();
  setEnabled(true);
}

void AttachedTween::setFactor(double factor) {
  factor_ = std::clamp(factor, 0.0, 1.0);
  show(curve.at(factor_));
}

void AttachedTween::advance() {
  double time = ignoreTimeScale ? engine().unscaledDelta() : engine().delta();
  const bool justPlayed = playedFrame_ == engine().frameNumber();
  if (justPlayed) time = 0;
  if (waited_ < delay) {
    waited_ += time;
    if (waited_ < delay) return;
    time = waited_ - delay;
  }
  move(duration > 0 ? std::min(time / duration, 1.0) : 1);
  show(curve.at(factor_));
  if (justPlayed || style != PlayStyle::once || factor_ != (forward_ ? 1 : 0)) return;

  setEnabled(false);  // first, so that whoever hears of it can play it again
  const Event<> once = std::move(onFinishedOnce);
  onFinished();
  once();
}

void AttachedTween::move(double way) {
  factor_ += forward_ ? way : -way;
  switch (style) {
    case PlayStyle::once:
      break;
    case PlayStyle::loop:
      factor_ -= std::floor(factor_);
      break;
    case PlayStyle::pingPong:
      if (factor_ > 1)
        factor_ = 2 - factor_, forward_ = false;
      else if (factor_ < 0)
        factor_ = -factor_, forward_ = true;
      break;
  }
  factor_ = std::clamp(factor_, 0.0, 1.0);
}

// --- the values that can be moved

void TweenPosition::describe(TypeBuilder<TweenPosition>& type) {
  type.base<AttachedTweenOf<Vec3>>();
  type.fields<&TweenPosition::world>();
}
void TweenScale::describe(TypeBuilder<TweenScale>& type) { type.base<AttachedTweenOf<Vec3>>(); }
void TweenRotation::describe(TypeBuilder<TweenRotation>& type) { type.base<AttachedTweenOf<Vec3>>(); }
void TweenAlpha::describe(TypeBuilder<TweenAlpha>& type) { type.base<AttachedTweenOf<float>>(); }
void TweenColor::describe(TypeBuilder<TweenColor>& type) { type.base<AttachedTweenOf<Color>>(); }
void TweenSize::describe(TypeBuilder<TweenSize>& type) { type.base<AttachedTweenOf<IVec2>>(); }

void TweenPosition::set(const Vec3& position) {
  Transform& transform = object().transform();
  world ? transform.setWorldPosition(position) : transform.setPosition(position);
}
void TweenScale::set(const Vec3& scale) { object().transform().setScale(scale); }
void TweenRotation::set(const Vec3& angles) { object().transform().setAngles(angles); }
void TweenAlpha::set(const float& alpha) {
  if (Widget* widget = object().get<Widget>())
    widget->setAlpha(alpha);
  else if (auto* sprite = object().get<SpriteRenderer>())
    sprite->color.a = alpha;
}
void TweenColor::set(const Color& color) {
  if (Widget* widget = object().get<Widget>())
    widget->setColor(color);
  else if (auto* sprite = object().get<SpriteRenderer>())
    sprite->color = color;
}
void TweenSize::set(const IVec2& size) {
  if (Widget* widget = object().get<Widget>()) widget->setSize(size);
}

}  // namespace quav
