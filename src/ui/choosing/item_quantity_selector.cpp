#include "ui/choosing/item_quantity_selector.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/text/text_input.h"
#include "engine/ui/button.h"
#include "engine/ui/slider.h"
#include "engine/ui/sprite_widget.h"
#include "model/catalogue/entities/entity_static.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/widgets/small_widgets.h"

namespace quav {

void ItemQuantitySelector::describe(TypeBuilder<ItemQuantitySelector>& type) {
  type.base<Component>();
  type.needs<&ItemQuantitySelector::plusButton_, &ItemQuantitySelector::minusButton_,
             &ItemQuantitySelector::itemSprite_, &ItemQuantitySelector::quantityLabel_>();
  type.fields<&ItemQuantitySelector::quantityInput_, &ItemQuantitySelector::slider_,
              &ItemQuantitySelector::originalTextTint_, &ItemQuantitySelector::warningTextTint_>();
  type.operation("IncrementCount", &ItemQuantitySelector::IncrementCount);
  type.operation("DecrementCount", &ItemQuantitySelector::DecrementCount);
  type.operation("SliderValueChanged", &ItemQuantitySelector::SliderValueChanged);
  type.operation("TextInputUpdated", &ItemQuantitySelector::TextInputUpdated);
}

void ItemQuantitySelector::Init(const EntityStatic& entity) {
  entityStatic_ = &entity;
  showPicture(*itemSprite_, entity.IconRef);
  if (entity.fontProperties.useCustom) ApplyProperties(entity.fontProperties, *quantityLabel_);
  count_ = 0;
  show();
  QuantityChanged(count_);
}

void ItemQuantitySelector::SetRange(int min, int max, int warning) {
  min_ = std::min(min, max), max_ = max, warning_ = warning;
  const std::int64_t steps = std::int64_t{max_} - min_ + 1;
  if (slider_) slider_->setSteps(steps <= 20 ? static_cast<int>(steps) : 0);
  setCount(count_);
}

void ItemQuantitySelector::setCount(int count) {
  count_ = std::clamp(count, min_, max_);
  show();
  QuantityChanged(count_);
}

// The tap that ends a long press has been counted already.
void ItemQuantitySelector::countBy(int step) {
  if (counted_ < 1) setCount(count_ + step);
}

void ItemQuantitySelector::OnFrame() {
  constexpr double patience = 0.4, perSecond = 5,
                   growth = 9;  // seconds until it begins; how fast it goes then
  const int step = plusButton_->state() == Button::State::pressed    ? 1
                   : minusButton_->state() == Button::State::pressed ? -1
                                                                     : 0;
  held_ = step ? held_ + engine().delta() : 0;
  const double counting = std::max(held_ - patience, 0.0);
  const double due = counting > 0 ? 1 + perSecond * counting + growth * counting * counting : 0;
  const int further = static_cast<int>(due) - static_cast<int>(counted_);
  if (further > 0) setCount(count_ + step * further);
  counted_ = due;
}

void ItemQuantitySelector::SliderValueChanged() {
  if (isShowing_ || !slider_) return;
  const float range = static_cast<float>(max_ - min_);
  setCount(static_cast<int>(std::nearbyint(slider_->value() * range + static_cast<float>(min_))));
}

void ItemQuantitySelector::TextInputUpdated(const std::string& text) {
  if (!isShowing_) setCount(readNumber<int>(text, NumberStyle::integer).value_or(0));
}

void ItemQuantitySelector::show() {
  isShowing_ = true;
  const std::string text = std::to_string(count_);
  if (quantityInput_) quantityInput_->setValue(text);
  quantityLabel_->setText(text);
  if (slider_)
    slider_->setValue(max_ > min_ ? static_cast<float>(count_ - min_) / static_cast<float>(max_ - min_) : 0);
  isShowing_ = false;
  if (warning_ >= 0) quantityLabel_->setColor(count_ > warning_ ? warningTextTint_ : originalTextTint_);
  minusButton_->setUsable(count_ > min_);
  plusButton_->setUsable(count_ < max_);
}

}  // namespace quav
