#pragma once

#include "engine/ui/widget.h"

namespace quav {

// Draws a frame around all that a finger can touch, as it lies on the screen.
class TouchAreas final : public Widget {
 public:
  static void describe(TypeBuilder<TouchAreas>& type) { type.base<Widget>(); }
  void OnFrame() override { markChanged(); }
  void fill(Quads& quads) override;
};

}  // namespace quav
