#include "menus/hud/sliding_counters.h"

#include "base/numbers.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/attached_tween.h"
#include "ui/core/ui_manager.h"

namespace quav {

// --- SlidingCounter

void SlidingCounter::describe(TypeBuilder<SlidingCounter>& type) {
  type.base<Component>();
  type.operation("Show", &SlidingCounter::Show);
  type.operation("Hide", &SlidingCounter::Hide);
}

void SlidingCounter::OnStarted() {
  positionTween_ = object().getOrAdd<TweenPosition>();
  positionTween_->setEnabled(false);
  positionTween_->onFinished.subscribe(this, &SlidingCounter::TransitionComplete);
}

void SlidingCounter::findWayOut() {
  const auto manager = UIManager::Instance();
  const Widget* screen = manager ? manager->object().get<Widget>() : nullptr;
  const float height = screen ? static_cast<float>(screen->height()) : 0;
  const Vec3 here = object().transform().position();
  positionTween_->from = here;
  positionTween_->to = {here.x, height / 2 + static_cast<float>(object().require<Widget>().height()), here.z};
}

void SlidingCounter::Hide() {
  if (state_ != TransitionState::STATE_VISIBLE) return;
  state_ = TransitionState::STATE_HIDING;
  positionTween_->playForward();
}

void SlidingCounter::Show() {
  if (state_ != TransitionState::STATE_HIDDEN) return;
  state_ = TransitionState::STATE_SHOWING;
  positionTween_->playBackward();
}

void SlidingCounter::TransitionComplete() {
  if (state_ == TransitionState::STATE_HIDING) state_ = TransitionState::STATE_HIDDEN;
  if (state_ == TransitionState::STATE_SHOWING) state_ = TransitionState::STATE_VISIBLE;
}

// --- PlayerCurrencyScript

void PlayerCurrencyScript::describe(TypeBuilder<PlayerCurrencyScript>& type) {
  type.base<SlidingCounter>();
  type.needs<&PlayerCurrencyScript::label_>();
  type.operation("SetAmount", &PlayerCurrencyScript::SetAmount);
  type.operation("UpdateLabel", &PlayerCurrencyScript::UpdateLabel);
  type.operation("UpdateTransition", &PlayerCurrencyScript::UpdateTransition);
}

void PlayerCurrencyScript::OnStarted() {
  SlidingCounter::OnStarted();
  const Anchors& anchors = object().require<Widget>().anchors();
  anchored_ = {anchors.bottom.relative, anchors.top.relative};
  constexpr std::int32_t beforeAnybodyCounts = 20'000;
  UpdateLabel(beforeAnybodyCounts);
  findWayOut();
}

void PlayerCurrencyScript::SetAmount(std::int32_t amount) { label_->setText(std::to_string(amount)); }

void PlayerCurrencyScript::UpdateLabel(std::int32_t amount) {
  SetAmount(amount);
  amount_ = amount;
}

void PlayerCurrencyScript::UpdateTransition(float offset) {
  Anchors& anchors = object().require<Widget>().anchors();
  anchors.bottom.relative = anchored_[0] + offset;
  anchors.top.relative = anchored_[1] + offset;
}

// --- PlayerLevelScript

void PlayerLevelScript::describe(TypeBuilder<PlayerLevelScript>& type) {
  type.base<SlidingCounter>();
  type.needs<&PlayerLevelScript::backing_, &PlayerLevelScript::fill_>();
  type.operation("UpdateFill", &PlayerLevelScript::UpdateFill);
}

void PlayerLevelScript::OnStarted() {
  SlidingCounter::OnStarted();
  constexpr int frame = 6;  // of the backing, on both sides together
  maxWidth_ = backing_->width() - frame;
  UpdateFill(0);
}

void PlayerLevelScript::Hide() {
  if (State() == TransitionState::STATE_VISIBLE) findWayOut();
  SlidingCounter::Hide();
}

void PlayerLevelScript::UpdateFill(float percentage) {
  fill_->setWidth(truncateTo<int>(static_cast<float>(maxWidth_) * percentage));
  percentage_ = percentage;
}

}  // namespace quav
