#pragma once

#include <cstdint>

#include "engine/scene/component.h"
#include "engine/tween/tweens.h"

namespace quav {

// Makes the label beside it count to its next number.
class CounterLabel : public Component {
 public:
  static void describe(TypeBuilder<CounterLabel>& type) { type.base<Component>(); }
  void countTo(std::int64_t value);

 private:
  TweenHandle tween_;
};

}  // namespace quav
