#include "engine/ui/widget.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/template.h"
#include "engine/ui/layout/extent.h"
#include "engine/ui/panel.h"

namespace quav {
namespace {

// With all below it; `place` leads from the object's space into that of the extent.
void include(Extent& extent, const SceneObject& object, const Mat4& place) {
  if (!object.activeSelf()) return;
  const Panel* panel = object.get<Panel>();
  if (panel && panel->clips()) return extent.include(panel->rect(), place);
  for (const auto& component : object.components()) {
    const auto* widget = dynamic_cast<const Widget*>(component.get());
    if (widget && widget != panel && widget->enabled()) extent.include(widget->rect(), place);
  }
  for (const SceneObject* child : object.children())
    include(extent, *child, place * child->transform().toParent());
}

// The widget that gives an object its size and opacity: its panel, if it has one, or the first added.
Widget* principal(const SceneObject& object) {
  Panel* panel = object.get<Panel>();
  return panel ? panel : object.get<Widget>();
}

int truncated(float units) {
  return static_cast<int>(std::clamp(std::isnan(units) ? 0.0f : units, -1e9f, 1e9f));
}

}  // namespace

void Anchor::describe(TypeBuilder<Anchor>& type) {
  type.fields<&Anchor::target, &Anchor::relative, &Anchor::absolute>();
}

void Anchors::describe(TypeBuilder<Anchors>& type) {
  type.fields<&Anchors::target, &Anchors::left, &Anchors::bottom, &Anchors::right, &Anchors::top,
              &Anchors::update>();
}

void Widget::describe(TypeBuilder<Widget>& type) {
  type.base<Component>();
  type.field("size", &Widget::size, &Widget::setSize);
  type.field("pivot", &Widget::pivot, &Widget::setPivot);
  type.field("color", &Widget::color, &Widget::setColor);
  type.field("alpha", &Widget::alpha, &Widget::setAlpha);
  type.field("depth", &Widget::depth, &Widget::setDepth);
  type.fields<&Widget::anchors_, &Widget::dimensionsChanged>();
  type.operation("UpdateAnchors", &Widget::updateAnchors);
}

// --- size

void Widget::setSize(IVec2 size) {
  size = glm::max(size, IVec2(0));
  if (size == size_) return;
  size_ = size;
  markChanged();
  dimensionsChanged();
}

void Widget::setPivot(Vec2 pivot) {
  if (pivot == pivot_) return;
  pivot_ = pivot;
  markChanged();
}

Rect Widget::rect() const {
  const Vec2 size(size_);
  return {-pivot_.x * size.x, -pivot_.y * size.y, size.x, size.y};
}

std::array<Vec3, 4> Widget::worldCorners() const {
  const Rect area = rect();
  const Transform& place = object().transform();
  return {place.pointToWorld({area.x, area.y, 0}), place.pointToWorld({area.right(), area.y, 0}),
          place.pointToWorld({area.right(), area.top(), 0}), place.pointToWorld({area.x, area.top(), 0})};
}

Rect Widget::boundsIn(const SceneObject& space) const {
  Extent extent;
  extent.include(rect(), object().transform().toSpaceOf(space.transform()));
  return extent.rect();
}

Rect Widget::boundsOf(std::span<SceneObject* const> objects, const SceneObject& space) {
  Extent extent;
  for (const SceneObject* one : objects) include(extent, *one, one->transform().toSpaceOf(space.transform()));
  return extent.rect();
}

// --- looks

void Widget::setColor(Color color) {
  if (color == color_) return;
  color_ = color;
  markChanged();
}

void Widget::setAlpha(float alpha) {
  Color color = color_;
  color.a = alpha;
  setColor(color);
}

float Widget::shownAlpha() const {
  float alpha = color_.a;
  const Widget* own = principal(object());
  if (own != this && dynamic_cast<const Panel*>(own)) alpha *= own->alpha();
  for (const SceneObject* above = object().parent(); above; above = above->parent()) {
    if (const Widget* widget = principal(*above)) alpha *= widget->alpha();
  }
  return alpha;
}

void Widget::setDepth(int depth) {
  if (depth == depth_) return;
  depth_ = depth;
  markChanged();
}

void Widget::raise(SceneObject& object, int offset) {
  const auto widgets = object.allInChildren<Widget>(Inactive::include);
  for (Widget* widget : widgets) {
    // What a panel inside draws goes up with it.
    Panel* panel = widget->panel();
    const bool inside = panel && panel->object().isBelow(object) && !dynamic_cast<Panel*>(widget);
    if (!inside) widget->setDepth(widget->depth() + offset);
  }
}

Panel* Widget::panel() const {
  const SceneObject* from = dynamic_cast<const Panel*>(this) ? object().parent() : &object();
  return from ? from->getInParents<Panel>() : nullptr;
}

bool Widget::isVisible() const {
  if (!isActive() || shownAlpha() <= 0) return false;
  for (const Panel* panel = this->panel(); panel; panel = panel->panel()) {
    if (!panel->clips()) continue;
    const Rect own = boundsIn(panel->object()), region = panel->rect();
    if (own.x >= region.right() || own.right() <= region.x || own.y >= region.top() ||
        own.top() <= region.y) {
      return false;
    }
  }
  return true;
}

void Widget::markChanged() {
  changed_ = true;
  if (shownBy_) shownBy_->contentChanged_ = true;
}

// --- anchors

void Widget::anchorTo(SceneObject& target, float left, float bottom, float right, float top) {
  anchors_.left = {target, 0, truncated(left)};
  anchors_.bottom = {target, 0, truncated(bottom)};
  anchors_.right = {target, 1, truncated(right)};
  anchors_.top = {target, 1, truncated(top)};
  updateAnchors();
}

void Widget::updateAnchors() {
  // Where that anchor holds its edge, in the parent's space.
  const auto edge = [&](const Anchor& anchor, int axis) {
    const SceneObject& held = *anchors_.targetOf(anchor);
    const Widget* target = principal(held);
    const Transform& place = held.transform();
    const SceneObject* parent = object().parent();
    Extent extent;
    extent.include(target ? target->rect() : Rect{},
                   parent ? place.toSpaceOf(parent->transform()) : place.toWorld());
    return glm::mix(extent.low()[axis], extent.high()[axis], anchor.relative) +
           static_cast<float>(anchor.absolute);
  };

  const Anchor* const lows[] = {&anchors_.left, &anchors_.bottom};
  const Anchor* const highs[] = {&anchors_.right, &anchors_.top};
  const auto isHeld = [&](const Anchor* anchor) { return anchors_.targetOf(*anchor) != nullptr; };
  if (std::ranges::none_of(lows, isHeld) && std::ranges::none_of(highs, isHeld)) return;
  const Rect before = rect();
  Vec3 position = object().transform().position();
  Vec2 low{position.x + before.x, position.y + before.y};
  IVec2 size = size_;
  for (int axis = 0; axis < 2; ++axis) {
    const bool hasLow = isHeld(lows[axis]), hasHigh = isHeld(highs[axis]);
    const float high = hasHigh ? edge(*highs[axis], axis) : 0;
    if (hasLow) low[axis] = edge(*lows[axis], axis);
    if (hasLow && hasHigh) size[axis] = truncated(std::floor(high - low[axis] + 0.5f));
    if (!hasLow && hasHigh) low[axis] = high - static_cast<float>(size[axis]);
  }
  setSize(size);
  const Rect after = rect();
  position.x = low.x - after.x, position.y = low.y - after.y;
  if (position != object().transform().position()) object().transform().setPosition(position);
}

// --- the moments

// Both the panel that showed it until now and the next one have to look again who stands below them.
void Widget::tellPanels() {
  if (shownBy_) shownBy_->familyChanged_ = true;
  if (Panel* panel = this->panel()) panel->familyChanged_ = true;
}

void Widget::OnActivated() {
  tellPanels();
  if (anchors_.update == AnchorUpdate::onActivated) updateAnchors();
}
void Widget::OnStarted() { updateAnchors(); }
void Widget::OnDeactivated() { tellPanels(); }
void Widget::OnParentChanged() { tellPanels(); }

}  // namespace quav
