#pragma once

#include <optional>

#include "base/event.h"
#include "engine/scene/component.h"

namespace quav {

class Label;
class Slider;
class Widget;

// Picks a number by a slider alone, whose ends are written beside it.
class ItemQuantitySlider : public Component {
 public:
  static void describe(TypeBuilder<ItemQuantitySlider>& type);

  void Init(int min, int max);
  virtual int Count() const;
  void ToStart();
  void ToEnd();
  void SetEnabled(bool enabled);  // darkens it and takes no touches
  Event<int> QuantityChanged;

  void SliderValueChanged() { QuantityChanged(Count()); }  // for the template's slider

 protected:
  void InitializeSlider(int low, int high);

  Ref<Slider> slider_;
  int min_ = 1, max_ = 99;

 private:
  Ref<Label> minLabel_, maxLabel_;
  bool isEnabled_ = true;
};

// The same where only a part of the range can be had. The track is as much shorter, and the slider begins in
// its middle.
class BoundItemQuantitySlider final : public ItemQuantitySlider {
 public:
  static void describe(TypeBuilder<BoundItemQuantitySlider>& type);

  void ApplyBounds(int minBound, int maxBound);  // after `Init`
  int Count() const override;

 private:
  Ref<Widget> trackParentWidget_;  // as wide as the whole range
  int minBound_ = 1, maxBound_ = 99;
};

}  // namespace quav
