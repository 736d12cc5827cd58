#include "ui/choosing/item_quantity_slider.h"

#include <algorithm>

#include "base/numbers.h"
#include "engine/physics/collider.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/slider.h"

namespace quav {
namespace {

// A server may name any numbers as bounds.
std::int64_t span(int low, int high) { return std::int64_t{high} - low; }

float partOf(std::int64_t part, std::int64_t whole) {
  return whole > 0 ? static_cast<float>(part) / static_cast<float>(whole) : 0;
}

}  // namespace

void ItemQuantitySlider::describe(TypeBuilder<ItemQuantitySlider>& type) {
  type.base<Component>();
  type.needs<&ItemQuantitySlider::slider_>();
  type.fields<&ItemQuantitySlider::minLabel_, &ItemQuantitySlider::maxLabel_>();
  type.operation("SliderValueChanged", &ItemQuantitySlider::SliderValueChanged);
}

void ItemQuantitySlider::Init(int min, int max) {
  min_ = min, max_ = std::max(min, max);
  if (minLabel_) minLabel_->setText(groupedNumber(min_));
  if (maxLabel_) maxLabel_->setText(groupedNumber(max_));
  InitializeSlider(min_, max_);
}

// Few values have a place each.
void ItemQuantitySlider::InitializeSlider(int low, int high) {
  constexpr int few = 20;
  const std::int64_t values = span(low, high) + 1;
  slider_->setSteps(values <= few ? static_cast<int>(values) : 0);
  slider_->setValue(partOf(span(min_, Count()), span(min_, max_)));
  QuantityChanged(Count());
}

int ItemQuantitySlider::Count() const {
  const double more = roundHalfEven(slider_->value() * static_cast<float>(span(min_, max_)));
  return static_cast<int>(std::min<std::int64_t>(min_ + truncateTo<std::int64_t>(more), max_));
}

void ItemQuantitySlider::ToStart() { slider_->setValue(0); }
void ItemQuantitySlider::ToEnd() { slider_->setValue(1); }

void ItemQuantitySlider::SetEnabled(bool enabled) {
  if (std::exchange(isEnabled_, enabled) == enabled) return;
  const float factor = enabled ? 2 : 0.5f;
  const auto shaded = [factor](Color color) {
    return Color{color.r * factor, color.g * factor, color.b * factor, color.a};
  };
  for (Widget* widget : object().allInChildren<Widget>()) {
    widget->setColor(shaded(widget->color()));
    if (auto* label = dynamic_cast<Label*>(widget)) label->setEffectColor(shaded(label->look().effectColor));
  }
  for (Collider* collider : object().allInChildren<Collider>()) collider->setEnabled(enabled);
}

// --- BoundItemQuantitySlider

void BoundItemQuantitySlider::describe(TypeBuilder<BoundItemQuantitySlider>& type) {
  type.base<ItemQuantitySlider>();
  type.needs<&BoundItemQuantitySlider::trackParentWidget_>();
}

void BoundItemQuantitySlider::ApplyBounds(int minBound, int maxBound) {
  minBound_ = minBound, maxBound_ = std::max(minBound, maxBound);
  const float part = partOf(span(minBound_, maxBound_), span(min_, max_));
  const auto whole = static_cast<float>(trackParentWidget_->width());
  SceneObject& track = slider_->object();
  track.require<Widget>().setWidth(truncateTo<int>(part * whole));
  track.transform().setPosition({(part / 2 - 0.5f) * whole, 0, 0});
  InitializeSlider(minBound_, maxBound_);
  slider_->setValue(0.5f);
}

int BoundItemQuantitySlider::Count() const {
  const double more = slider_->value() * static_cast<float>(span(minBound_, maxBound_));
  return static_cast<int>(std::min<std::int64_t>(minBound_ + truncateTo<std::int64_t>(more), maxBound_));
}

}  // namespace quav
