#pragma once

#include <array>
#include <span>

#include "base/event.h"
#include "engine/math.h"
#include "engine/scene/component.h"
#include "engine/ui/quads.h"

namespace quav {

class Panel;

// One edge of a widget that keeps its distance from something else.
struct Anchor {
  static void describe(TypeBuilder<Anchor>& type);

  Ref<SceneObject> target;  // that of all edges when there is none
  float relative = 0;       // where on the target: 0 is its left or lower edge, 1 its right or upper one
  int absolute = 0;         // whole units from there
};

// When the anchored edges are brought to their places, besides once at the start.
enum class AnchorUpdate { everyFrame, onActivated, onStarted };
constexpr auto enumNames(AnchorUpdate) { return std::array{"everyFrame", "onActivated", "onStarted"}; }

struct Anchors {
  static void describe(TypeBuilder<Anchors>& type);
  SceneObject* targetOf(const Anchor& edge) const { return edge.target ? edge.target.get() : target.get(); }

  Anchor left, bottom, right{{}, 1}, top{{}, 1};
  AnchorUpdate update = AnchorUpdate::everyFrame;
  Ref<SceneObject> target{};  // holds every edge that has none of its own; these are free without it
};

// Anything with a size on a user interface. It is drawn by the nearest panel above it: derive from this and
// override `fill` to be seen.
class Widget : public Component {
 public:
  static void describe(TypeBuilder<Widget>& type);

  // --- size, in whole units
  int width() const { return size_.x; }
  int height() const { return size_.y; }
  IVec2 size() const { return size_; }
  void setWidth(int width) { setSize({width, size_.y}); }
  void setHeight(int height) { setSize({size_.x, height}); }
  void setSize(IVec2 size);
  // Which part of the widget stands at its object's position: (0, 0) is the lower left, (1, 1) the upper
  // right.
  Vec2 pivot() const { return pivot_; }
  void setPivot(Vec2 pivot);

  virtual Rect rect() const;  // in its own space
  // Lower left, lower right, upper right, upper left.
  std::array<Vec3, 4> worldCorners() const;
  // The upright rectangle around it, in the space of another object.
  Rect boundsIn(const SceneObject& space) const;
  // The same around all widgets of these objects and below that are switched on, even if nothing above is;
  // empty when there are none. A panel that clips stands for everything in it, other panels have no size.
  static Rect boundsOf(std::span<SceneObject* const> objects, const SceneObject& space);

  // --- looks
  // Neither is ever clamped: greying out subtracts from a colour and later adds the same again.
  Color color() const { return color_; }  // its opacity is `alpha`
  void setColor(Color color);
  float alpha() const { return color_.a; }
  void setAlpha(float alpha);
  // Together with the alpha of the widgets and panels above.
  float shownAlpha() const;

  // Within a panel the widget of greater depth is drawn later; equal ones in the order of the tree.
  int depth() const { return depth_; }
  void setDepth(int depth);
  // Lifts everything below the object, itself included, by that much. Panels rise as a whole.
  static void raise(SceneObject& object, int offset);

  // The panel that draws it: the nearest above its object. None when there is none.
  Panel* panel() const;
  // Switched on, not transparent, and not wholly outside the clip region of its panels.
  bool isVisible() const;

  // --- anchors: edges held at those of other widgets, whoever the parents are. Any other target is a point.
  Anchors& anchors() { return anchors_; }
  // Holds all four edges at these distances from the same edges of the target, truncated to whole units.
  void anchorTo(SceneObject& target, float left = 0, float bottom = 0, float right = 0, float top = 0);
  void updateAnchors();

  // Has itself filled again before the next drawing. Call it when anything that `fill` reads has changed.
  void markChanged();

  Event<> dimensionsChanged;

  // The quads of this widget, in its own space and colours; what stands above it is no concern here.
  virtual void fill(Quads&) {}

  // Whoever overrides one of these calls this one too.
  void OnActivated() override;
  void OnStarted() override;
  void OnDeactivated() override;
  void OnParentChanged() override;

 private:
  friend class Panel;
  void tellPanels();

  IVec2 size_{100, 100};
  Vec2 pivot_{0.5f, 0.5f};
  Color color_;
  int depth_ = 0;
  Anchors anchors_;

  Ref<Panel> shownBy_;  // whom to tell of changes
  Quads quads_;         // as last filled, and what they cover
  Rect filled_;
  bool changed_ = true;
};

}  // namespace quav
