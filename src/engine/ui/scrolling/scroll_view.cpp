#include "engine/ui/scrolling/scroll_view.h"

#include <cmath>

#include "engine/engine.h"
#include "engine/input/finger_speed.h"
#include "engine/scene/template.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/scrolling/glide.h"

namespace quav {
namespace {

constexpr float slowing = 3;         // how fast momentum fades
constexpr float stillness = 10;      // units a second that count as standing
constexpr float pullOutside = 0.5f;  // how much of a drag gets through where the content has left its edge
constexpr float speedOfANotch = 600;

Vec2 sizeOf(const Rect& rect) { return {rect.width, rect.height}; }
Vec2 cornerOf(const Rect& rect) { return {rect.x, rect.y}; }

}  // namespace

void ScrollView::describe(TypeBuilder<ScrollView>& type) {
  type.base<Component>();
  type.fields<&ScrollView::movement, &ScrollView::restrictWithinPanel, &ScrollView::momentum,
              &ScrollView::onlyWhenNeeded, &ScrollView::contentPivot, &ScrollView::dragStarted,
              &ScrollView::dragFinished, &ScrollView::moved>();
  type.operation("ResetPosition", &ScrollView::resetPosition);
}

Panel& ScrollView::panel() const { return object().require<Panel>(); }

// --- bounds

Rect ScrollView::contentBounds() const { return Widget::boundsOf(object().children(), object()); }

Vec2 ScrollView::allowed(Vec2 units) const {
  if (movement == Movement::horizontal) units.y = 0;
  if (movement == Movement::vertical) units.x = 0;
  return units;
}

bool ScrollView::needsScrolling() const {
  const Vec2 excess = allowed(sizeOf(contentBounds()) - sizeOf(panel().rect()));
  return excess.x > 0.5f || excess.y > 0.5f;
}

Vec2 ScrollView::offsetIntoBounds() const {
  const Rect content = contentBounds(), region = panel().rect();
  const Vec2 spare = sizeOf(region) - sizeOf(content), gap = cornerOf(region) - cornerOf(content);
  Vec2 offset;
  for (int axis = 0; axis < 2; ++axis) {
    offset[axis] = spare[axis] >= 0 ? gap[axis] + spare[axis] * contentPivot[axis]
                                    : glm::clamp(0.0f, gap[axis] + spare[axis], gap[axis]);
  }
  return allowed(offset);
}

Vec2 ScrollView::scrolled() const {
  const Rect content = contentBounds(), region = panel().rect();
  const Vec2 excess = sizeOf(content) - sizeOf(region);
  return {excess.x > 0 ? (region.x - content.x) / excess.x : 0,
          excess.y > 0 ? (content.top() - region.top()) / excess.y : 0};
}

void ScrollView::setScrolled(Vec2 part) {
  stop();
  const Vec2 excess = glm::max(sizeOf(contentBounds()) - sizeOf(panel().rect()), Vec2(0));
  const Vec2 further = (part - scrolled()) * excess;
  moveBy(allowed({-further.x, further.y}));
}

// --- moving the content

void ScrollView::moveBy(Vec2 units) {
  if (units == Vec2(0)) return;
  Transform& place = object().transform();
  place.setPosition(place.position() + place.rotation() * (place.scale() * Vec3(units, 0)));
  panel().setClipOffset(panel().clipOffset() - units);
  moved();
}

void ScrollView::resetPosition() {
  stop();
  panel().updateAnchors();  // in a menu that has just been made it has no size of its own yet
  const Rect content = contentBounds(), region = panel().rect();
  moveBy(allowed(cornerOf(region) - cornerOf(content) + (sizeOf(region) - sizeOf(content)) * contentPivot));
}

void ScrollView::restrictWithinBounds(bool instantly) {
  const Vec2 offset = offsetIntoBounds();
  if (instantly) {
    stop();
    moveBy(offset);
  } else if (offset != Vec2(0)) {
    glideBy(offset);
  }
}

void ScrollView::glideBy(Vec2 units, float strength, std::function<void()> finished) {
  stop();
  gliding_ = true;
  glideRest_ = units;
  glideStrength_ = strength;
  glideFinished_ = std::move(finished);
}

void ScrollView::stop() {
  gliding_ = false;
  glideFinished_ = nullptr;
  speed_ = Vec2(0);
}

void ScrollView::OnStarted() {
  for (Layout* layout : object().allInChildren<Layout>(Inactive::include)) {
    layout->repositioned.subscribe(this, &ScrollView::contentChanged);
  }
}

void ScrollView::contentChanged() {
  if (restrictWithinPanel && !pressed_ && !gliding_ && speed_ == Vec2(0)) restrictWithinBounds();
}

// --- by hand

void ScrollView::press(bool pressed) {
  if (pressed == pressed_) return;
  pressed_ = pressed;
  if (pressed) {
    speed_ = dragged_ = Vec2(0);  // a glide only waits, as a tap must not leave the list beyond its end
    return;
  }
  if (!dragging_) return;
  dragging_ = false;
  dragFinished();
  if (gliding_) return;  // a handler knows where to go
  if (!momentum) speed_ = Vec2(0);
  if (restrictWithinPanel) restrictWithinBounds(false);
}

void ScrollView::drag(Vec2 units) {
  if (!pressed_ || !isActive() || (onlyWhenNeeded && !needsScrolling())) return;
  gliding_ = false;  // it began under the finger, and knows nothing of this step
  if (!dragging_) {
    dragging_ = true;
    dragStarted();
  }
  units = allowed(units);
  if (restrictWithinPanel && offsetIntoBounds() != Vec2(0)) units *= pullOutside;
  dragged_ += units;
  moveBy(units);
}

void ScrollView::scroll(float notches) {
  if (!isActive() || !needsScrolling()) return;
  speed_ +=
      movement == Movement::horizontal ? Vec2(notches * speedOfANotch, 0) : Vec2(0, -notches * speedOfANotch);
}

void ScrollView::OnLateFrame() {
  const auto delta = static_cast<float>(engine().delta());
  if (delta <= 0) return;
  if (pressed_) {
    // Smoothed, so that a finger that rests before it lets go leaves no momentum.
    followFinger(speed_, std::exchange(dragged_, Vec2(0)), 0.4f, delta);
  } else if (gliding_) {
    const Vec2 before = glideRest_;
    gliding_ = !glide(glideRest_, Vec2(0), glideStrength_, delta);
    const auto finished = gliding_ ? nullptr : std::exchange(glideFinished_, nullptr);
    moveBy(before - glideRest_);
    if (finished) finished();
  } else if (speed_ != Vec2(0)) {
    moveBy(speed_ * delta);
    speed_ *= std::exp(-slowing * delta);
    if (glm::length(speed_) < stillness) speed_ = Vec2(0);
    if (restrictWithinPanel) restrictWithinBounds(false);
  }
}

}  // namespace quav
