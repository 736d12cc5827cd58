#pragma once

#include "engine/scene/component.h"
#include "engine/tween/tweens.h"

namespace quav {

// A part of a menu that comes and goes while the menu stays. It fades with the widget on its object, and is
// smaller while it does.
class FadingPart final : public Component {
 public:
  static void describe(TypeBuilder<FadingPart>& type) { type.base<Component>(); }
  void Show(bool visible);

 private:
  TweenHandle fade_, growth_;
};

}  // namespace quav
