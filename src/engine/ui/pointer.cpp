#include "engine/ui/pointer.h"

#include <algorithm>
#include <limits>

#include "base/containers.h"
#include "base/log.h"
#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/graphics.h"
#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/ui/event_camera.h"
#include "engine/ui/panel.h"

namespace quav {
namespace {

// --- which of two hits is on top

Panel* panelOf(const Widget& widget) {
  return dynamic_cast<const Panel*>(&widget) ? widget.object().get<Panel>() : widget.panel();
}

// Greater is drawn later within one panel, which itself lies behind all that it draws.
int depthOf(const Widget& widget) {
  return dynamic_cast<const Panel*>(&widget) ? std::numeric_limits<int>::min() : widget.depth();
}

// The widget that a collider stands for: on its object, else the topmost below, else the nearest above.
const Widget* widgetOf(const SceneObject& object) {
  if (const Panel* panel = object.get<Panel>()) return panel;
  if (const Widget* own = object.get<Widget>()) return own;
  const auto below = object.allInChildren<Widget>();
  if (below.empty()) return object.getInParents<Widget>();
  return *std::ranges::max_element(below, {}, [](const Widget* widget) { return depthOf(*widget); });
}

// By the order of the tree, in which equal widgets are drawn.
std::vector<int> placeInTree(const SceneObject& object) {
  std::vector<int> place;
  for (const SceneObject* at = &object; at; at = at->parent()) place.push_back(at->siblingIndex());
  std::ranges::reverse(place);
  return place;
}

struct Candidate {
  SceneObject* object;
  float distance;
  const Widget* widget;    // things that are none lie behind all widgets
  Panel* panel = nullptr;  // without one a widget is not drawn at all
  Panel* top = nullptr;    // the one above all

  bool covers(const Candidate& other) const {
    if (!widget || !other.widget) return widget || (!other.widget && distance < other.distance);
    if (!panel || !other.panel) return panel || (!other.panel && isLaterInPanel(other));
    if (panel == other.panel) return isLaterInPanel(other);
    if (top == other.top) return panel->placeInStack() > other.panel->placeInStack();
    const auto order = [](const Panel& panel) { return std::pair(panel.sortingLayer, panel.sortingOrder); };
    if (order(*top) != order(*other.top)) return order(*top) > order(*other.top);
    return distance < other.distance;
  }

 private:
  bool isLaterInPanel(const Candidate& other) const {
    const int depth = depthOf(*widget), otherDepth = depthOf(*other.widget);
    return depth != otherDepth ? depth > otherDepth : placeInTree(*object) > placeInTree(*other.object);
  }
};

// --- who hears of it

template <class Listens>
SceneObject* nearest(SceneObject* hit, const Listens& listens) {
  while (hit && std::ranges::none_of(hit->components(), [&](const auto& one) { return listens(*one); })) {
    hit = hit->parent();
  }
  return hit;
}

SceneObject* listeningObject(SceneObject* hit) {
  return nearest(hit, [](const Component& one) { return dynamic_cast<const PointerListener*>(&one); });
}

}  // namespace

Vec2 PointerEvent::positionOn(const SceneObject& plane) const {
  if (!camera) throw NullAccessError("the camera of a touch is gone");
  const Transform& place = plane.transform();
  const Ray ray = camera->screenToRay(position);
  const float distance = distanceToPlane(ray, place.worldPosition(), place.forward()).value_or(0);
  return Vec2(place.pointToLocal(ray.at(distance)));
}

Vec2 PointerEvent::deltaOn(const SceneObject& plane) const {
  PointerEvent before = *this;
  before.position -= delta;
  return positionOn(plane) - before.positionOn(plane);
}

void EventCamera::describe(TypeBuilder<EventCamera>& type) {
  type.base<Component>();
  type.fields<&EventCamera::useMouse, &EventCamera::useTouch, &EventCamera::useKeyboard,
              &EventCamera::useController>();
}

// All listeners of the object that care, by index since they may add components. Each fails by itself.
template <class... Parameters, class... Args>
void Pointer::tell(const Ref<SceneObject>& to, bool ComponentClass::* cares,
                   void (PointerListener::*moment)(Parameters...), const Args&... args) {
  SceneObject* object = to.get();
  for (std::size_t i = 0; object && i < object->components().size(); ++i) {
    Component& component = *object->components()[i];
    auto* listener = dynamic_cast<PointerListener*>(&component);
    if (!listener || !component.isActive() || (cares && !(component.class_->*cares))) continue;
    try {
      (listener->*moment)(args...);
    } catch (...) {
      Log::currentException(fmt::format("a touch of {} on {}", component.type().name(), object->name()));
    }
  }
}

SceneObject* Pointer::caringObject(SceneObject* hit, bool ComponentClass::* cares) {
  return nearest(hit, [cares](const Component& one) { return one.class_->*cares; });
}

// --- finding

SceneObject* Pointer::objectAt(Vec2 screenPosition) const {
  SceneObject* object = hitAt(screenPosition, nullptr).object.get();
  return isHeard(screenPosition, object) ? object : nullptr;
}

Pointer::Hit Pointer::hitAt(Vec2 position, Source source) const {
  const auto cameras = engine_.graphics().cameras();
  for (auto camera = cameras.rbegin(); camera != cameras.rend(); ++camera) {
    EventCamera* events = (*camera)->object().get<EventCamera>();
    if (!events || !events->isActive() || (source && !(events->*source))) continue;
    if ((*camera)->target || !(*camera)->pixelRect().contains(position)) continue;

    std::optional<Candidate> top;
    for (const RayHit& hit :
         engine_.physics().castAll((*camera)->screenToRay(position), {(*camera)->cullingMask})) {
      if (!(*camera)->sees(hit.object())) continue;
      Candidate candidate{&hit.object(), hit.distance, widgetOf(hit.object())};
      if (candidate.widget) candidate.panel = panelOf(*candidate.widget);
      if (candidate.panel) {
        if (!candidate.panel->shows(hit.point) || candidate.panel->shownAlpha() <= 0) continue;
        candidate.top = &candidate.panel->topPanel();
        // Puts all its panels in order.
        if (!top || top->top != candidate.top) candidate.top->stack();
      }
      if (!top || candidate.covers(*top)) top = candidate;
    }
    if (top) return {top->object, events};
  }
  return {};
}

PointerEvent Pointer::eventOf(const Hit& hit, const Touch& touch) {
  Camera* camera = hit.camera ? hit.camera->object().get<Camera>() : nullptr;
  return {touch.finger, hit.object.get(), camera, touch.position, {}};
}

// --- fingers

void Pointer::dispatch() {
  for (const Touch& touch : engine_.input().touches()) {
    if (touch.phase == TouchPhase::began) {
      begin(touch);
      continue;
    }
    if (!isSecondHalf(touch.position)) click_ = {};  // a drag, or too long
    const auto press = std::ranges::find(presses_, touch.finger, &Press::finger);
    if (press != presses_.end() && !follow(*press, touch)) presses_.erase(press);
  }
  hover();
  type();
}

bool Pointer::isSecondHalf(Vec2 position) const {
  constexpr double time = 0.4, longFrame = 0.1;
  constexpr float range = 2 * dragThreshold;
  // After a long frame, such as one that opens a menu, touches are heard late.
  const double late = std::max(engine_.delta() - longFrame, 0.0);
  return engine_.time() - late - click_.time < time && glm::distance(position, click_.position) <= range;
}

bool Pointer::isHeard(Vec2 position, const SceneObject* hit) const {
  return !isSecondHalf(position) || (!click_.isDone && click_.hasHit == (hit != nullptr));
}

void Pointer::begin(const Touch& touch) {
  const Source source = touch.isMouse ? &EventCamera::useMouse : &EventCamera::useTouch;
  const Hit hit = hitAt(touch.position, source);
  SceneObject* object = hit.object.get();
  if (!isHeard(touch.position, object)) return engine_.input().cancel(touch.finger);
  click_ = {touch.position, engine_.time(), object != nullptr};
  setFocused(listeningObject(object));
  if (!object) return;
  const Press press{.finger = touch.finger,
                    .source = source,
                    .hit = hit,
                    .listening = listeningObject(object),
                    .draggable = caringObject(object, &ComponentClass::hearsDrags),
                    .start = touch.position,
                    .last = touch.position,
                    .time = engine_.time()};
  // Each thing has one finger at a time: a broad thumb may count as two, and would buy twice.
  if (press.listening && contains(presses_, press.listening, &Press::listening)) return;
  presses_.push_back(press);
  try {
    anyPressed(*object);
  } catch (...) {
    Log::currentException("a listener to every press");
  }
  const PointerEvent event = eventOf(press.hit, touch);
  tell(press.listening, nullptr, &PointerListener::OnPressed, event);
  if (press.draggable != press.listening)
    tell(press.draggable, &ComponentClass::hearsDrags, &PointerListener::OnPressed, event);
}

bool Pointer::follow(Press& press, const Touch& touch) {
  EventCamera* camera = press.hit.camera.get();
  const bool cancelled =
      touch.phase == TouchPhase::cancelled || !camera || !camera->isActive() || !(camera->*press.source);
  PointerEvent event = eventOf(press.hit, touch);
  event.isCancelled = cancelled;
  const auto say = [&](auto moment) {
    tell(press.listening, nullptr, moment, event);
    if (press.draggable != press.listening) tell(press.draggable, &ComponentClass::hearsDrags, moment, event);
  };

  if (!cancelled && !press.dragged && glm::distance(touch.position, press.start) > dragThreshold) {
    press.dragged = true;
    if (press.draggable && press.draggable != press.listening) {
      tell(std::exchange(press.listening, nullptr), nullptr, &PointerListener::OnReleased, event);
    }
    say(&PointerListener::OnDragStarted);
  }
  // The first step makes up for the way to the threshold, so that what is dragged stays under the finger.
  if (!cancelled && press.dragged && touch.position != press.last) {
    event.delta = touch.position - press.last;
    press.last = touch.position;
    say(&PointerListener::OnDragged);
    event.delta = {};
  }
  if (!cancelled && !press.dragged && !press.longPressed && engine_.time() - press.time >= longPressTime) {
    press.longPressed = true;
    tell(press.listening, nullptr, &PointerListener::OnLongPressed, event);
  }
  if (touch.isDown() && !cancelled) return true;

  if (press.dragged) say(&PointerListener::OnDragEnded);
  say(&PointerListener::OnReleased);
  // What has been locked meanwhile, perhaps by another finger, isn't clicked.
  const Collider* collider = press.hit.object ? press.hit.object->get<Collider>() : nullptr;
  if (!press.dragged && !cancelled && (!collider || collider->enabled()))
    tell(press.listening, nullptr, &PointerListener::OnClicked, event);
  return false;
}

void Pointer::hover() {
  const Input& input = engine_.input();
  const Vec2 mouse = input.mousePosition();
  const Hit hit = hitAt(mouse, &EventCamera::useMouse);
  const Ref<SceneObject> over = listeningObject(hit.object.get());
  if (!input.buttonIsDown(0) && over != hovered_) {
    tell(hovered_, nullptr, &PointerListener::OnHovered, false);
    hovered_ = over;
    tell(hovered_, nullptr, &PointerListener::OnHovered, true);
  }
  if (input.wheel() != 0) {
    tell(caringObject(hit.object.get(), &ComponentClass::hearsWheel), &ComponentClass::hearsWheel,
         &PointerListener::OnScrolled, eventOf(hit, {.position = mouse}), input.wheel());
  }
}

// --- the focus

void Pointer::setFocused(SceneObject* object) {
  if (focused_.get() == object) return;
  const Ref<SceneObject> before = std::exchange(focused_, object);
  tell(before, nullptr, &PointerListener::OnFocused, false);
  if (focused_.get() == object) tell(focused_, nullptr, &PointerListener::OnFocused, true);
}

void Pointer::type() {
  for (const InputEvent& event : engine_.input().typed()) {
    SceneObject* object = focused_.get();
    if (!object) return;
    const auto deaf = [&](const Camera* camera) {
      const EventCamera* events = camera->object().get<EventCamera>();
      return events && !events->useKeyboard && camera->sees(*object);
    };
    if (std::ranges::none_of(engine_.graphics().cameras(), deaf))
      tell(focused_, nullptr, &PointerListener::OnTyped, event);
  }
}

}  // namespace quav
