#include "ui/choosing/item_quantity_slider.h"

#include <algorithm>

#include "base/numbers.h"
#include "engine/physics/collider.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/slider.h"

namespace quav {
namespace {

float partOf(int part, int whole) {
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
  if (minLabel_) minLabel_->setText(std::to_string(min_));
  if (maxLabel_) maxLabel_->setText(std::to_string(max_));
  InitializeSlider(min_, max_);
}

// Few values have a place each.
void ItemQuantitySlider::InitializeSlider(int low, int high) {
  constexpr int few = 20;
  const std::int64_t values = std::int64_t{high} - low + 1;
  slider_->setSteps(values <= few ? static_cast<int>(values) : 0);
  slider_->setValue(partOf(Count() - min_, max_ - min_));
  QuantityChanged(Count());
}

int ItemQuantitySlider::Count() const {
  return min_ + truncateTo<int>(roundHalfEven(slider_->value() * static_cast<float>(max_ - min_)));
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
  const float part = partOf(maxBound_ - minBound_, max_ - min_);
  const auto whole = static_cast<float>(trackParentWidget_->width());
  SceneObject& track = slider_->object();
  track.require<Widget>().setWidth(truncateTo<int>(part * whole));
  track.transform().setPosition({(part / 2 - 0.5f) * whole, 0, 0});
  InitializeSlider(minBound_, maxBound_);
  slider_->setValue(0.5f);
}

int BoundItemQuantitySlider::Count() const {
  return minBound_ + truncateTo<int>(slider_->value() * static_cast<float>(maxBound_ - minBound_));
}

}  // namespace quav
