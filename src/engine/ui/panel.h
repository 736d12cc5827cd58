#pragma once

#include <optional>
#include <vector>

#include "engine/graphics/renderers/render_queue.h"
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

  // --- what covers what
  // A panel and all that stands below it are drawn as one, over the widgets of the panel above. Among
  // brothers the order decides, then the depth, then the tree: the last one lies on top.
  int sortingOrder = 0;
  // Only of a panel with none above it, among other things in the world.
  SortingLayer sortingLayer = SortingLayer::ui;

  // This panel and those below it, from the lowest to the topmost. Whoever draws or touches asks this.
  std::vector<Panel*> stack();
  int placeInStack() const { return placeInStack_; }  // of the topmost panel above, when that was last asked
  Panel& topPanel();                                  // the one above all others, perhaps itself

  // For renderers among its widgets.
  const Clip* clip() const { return builtArea_ ? &clip_ : nullptr; }  // none when nothing is cut off
  DrawOrder orderOfContent(int sortingOrder) const;                   // from 0 on over the widgets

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
    std::vector<std::array<Vec3, 4>> covers{};
  };

  void addTo(std::vector<Panel*>& stack);
  void add(RenderQueue& queue, const DrawOrder& order);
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
  std::vector<Shown> shown_;        // parents first
  std::vector<Ref<Panel>> inside_;  // the next panels below, in the order of the tree
  std::vector<Batch> batches_;
  bool familyChanged_ = true;   // `shown_` is out of date
  bool contentChanged_ = true;  // `batches_` is
  float builtAlpha_ = 1;
  std::optional<Rect> builtArea_;
  Clip clip_;
  int placeInStack_ = 0;
};

}  // namespace quav
