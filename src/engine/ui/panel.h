#pragma once

#include <optional>
#include <vector>

#include "engine/graphics/render_queue.h"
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

  // --- what covers what: the sorting layer decides, then the order, then the depth. Below a UiRoot distance
  // does not count.
  SortingLayer sortingLayer = SortingLayer::ui;
  int sortingOrder = 0;

  // Has everything filled again. Widgets that tell of their changes do not need it.
  void redraw();

  void OnLateFrame() override;
  void OnDraw(RenderQueue& queue) override;

 private:
  friend class Widget;

  struct Shown {
    Ref<Widget> widget;
    int above;  // the one whose alpha it inherits, or -1 for the panel's
    unsigned placeVersion = 0;
    float alpha = 1;
  };
  struct Batch {
    Quads::Paint paint;
    std::vector<Vertex> vertices;  // in the world
  };

  void collect();
  void collect(SceneObject& object, int above);
  bool anythingMoved();
  void build(const std::optional<Rect>& visible);
  static void refill(Widget& widget);
  // What all clip regions leave, in this panel's space; everything when nobody clips.
  std::optional<Rect> visibleArea() const;

  bool clips_ = false;
  Vec2 clipOffset_{0}, clipSoftness_{0};

  // Kept from frame to frame until something changes.
  std::vector<Shown> shown_;  // parents first
  std::vector<Batch> batches_;
  bool familyChanged_ = true;   // `shown_` is out of date
  bool contentChanged_ = true;  // `batches_` is
  float builtAlpha_ = 1;
  std::optional<Rect> builtArea_;
  Clip clip_;
};

}  // namespace quav
