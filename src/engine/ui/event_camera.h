#pragma once

#include "engine/scene/component.h"

namespace quav {

// Lets the camera on its object pass touches on to what it shows. Each source can be switched off by itself;
// a touch that is under way is then cancelled.
class EventCamera final : public Component {
 public:
  static void describe(TypeBuilder<EventCamera>& type);

  bool useMouse = true, useTouch = true, useKeyboard = true, useController = true;
};

}  // namespace quav
