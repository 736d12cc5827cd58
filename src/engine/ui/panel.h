#pragma once

#include "engine/ui/widget.h"

namespace quav {

// Draws the widgets below it, as far as the next panels, and can cut them off at its own rectangle.
class Panel : public Widget {
 public:
  static void describe(TypeBuilder<Panel>& type);

  // --- the clip region: the panel's rectangle, moved by an offset when its content scrolls
  bool clips() const { return clips_; }
  void setClips(bool clips);
  Vec2 clipOffset() const { return clipOffset_; }
  void setClipOffset(Vec2 offset);
  // How far inside the region the content begins to fade, in units.
  Vec2 clipSoftness() const { return clipSoftness_; }
  void setClipSoftness(Vec2 softness);
  Event<> clipMoved;

  Rect rect() const override;
  // Whether a point of the world can be seen through the clip regions of this panel and those above it.
  bool shows(Vec3 worldPoint) const;

  // Panels of a greater sorting order are drawn later, then those of a greater depth.
  int sortingOrder() const { return sortingOrder_; }
  void setSortingOrder(int order) { sortingOrder_ = order; }

 private:
  bool clips_ = false;
  Vec2 clipOffset_{0}, clipSoftness_{0};
  int sortingOrder_ = 0;
};

}  // namespace quav
