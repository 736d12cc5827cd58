#include "engine/ui/pointer.h"

#include <algorithm>
#include <limits>
#include <tuple>

#include "base/log.h"
#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/graphics.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/ui/event_camera.h"
#include "engine/ui/panel.h"

namespace quav {
namespace {

// --- which of two hits is on top

// Greater is drawn later: the panel's sorting layer, order and depth, then the widget's depth.
using Drawn = std::tuple<SortingLayer, int, int, int>;

Drawn drawn(const Widget& widget) {
  // A panel lies behind all that it draws.
  if (const auto* own = dynamic_cast<const Panel*>(&widget)) {
    return {own->sortingLayer, own->sortingOrder, own->depth(), std::numeric_limits<int>::min()};
  }
  const Panel* panel = widget.panel();
  constexpr int behind = std::numeric_limits<int>::min();  // without a panel it is not drawn at all
  if (!panel) return {SortingLayer::background, behind, behind, widget.depth()};
  return {panel->sortingLayer, panel->sortingOrder, panel->depth(), widget.depth()};
}

// The widget that a collider stands for: on its object, else the topmost below, else the nearest above.
const Widget* widgetOf(const SceneObject& object) {
  if (const Panel* panel = object.get<Panel>()) return panel;
  if (const Widget* own = object.get<Widget>()) return own;
  const auto below = object.allInChildren<Widget>();
  if (below.empty()) return object.getInParents<Widget>();
  return *std::ranges::max_element(below, {}, [](const Widget* widget) { return drawn(*widget); });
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
  const Widget* widget;
  Drawn order;

  bool covers(const Candidate& other) const {
    if (!widget || !other.widget) return widget || (!other.widget && distance < other.distance);
    if (order != other.order) return order > other.order;
    return placeInTree(*object) > placeInTree(*other.object);
  }
};

// --- who hears of it

SceneObject* listeningObject(SceneObject* hit) {
  const auto listens = [](const auto& component) {
    return dynamic_cast<PointerListener*>(component.get()) != nullptr;
  };
  while (hit && std::ranges::none_of(hit->components(), listens)) hit = hit->parent();
  return hit;
}

// All listeners of the object, by index since they may add components. Each fails by itself.
template <class... Parameters, class... Args>
void tell(const Ref<SceneObject>& to, void (PointerListener::*moment)(Parameters...), const Args&... args) {
  SceneObject* object = to.get();
  for (std::size_t i = 0; object && i < object->components().size(); ++i) {
    Component& component = *object->components()[i];
    auto* listener = dynamic_cast<PointerListener*>(&component);
    if (!listener || !component.isActive()) continue;
    try {
      (listener->*moment)(args...);
    } catch (...) {
      Log::currentException(fmt::format("a touch of {} on {}", component.type().name(), object->name()));
    }
  }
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

// --- finding

SceneObject* Pointer::objectAt(Vec2 screenPosition) const {
  return hitAt(screenPosition, nullptr).object.get();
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
      const Widget* widget = widgetOf(hit.object());
      if (widget) {
        const auto* own = dynamic_cast<const Panel*>(widget);
        const Panel* panel = own ? own : widget->panel();
        if (panel && (!panel->shows(hit.point) || panel->shownAlpha() <= 0)) continue;
      }
      const Candidate candidate{&hit.object(), hit.distance, widget, widget ? drawn(*widget) : Drawn{}};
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
    const auto press = std::ranges::find(presses_, touch.finger, &Press::finger);
    if (press != presses_.end() && !follow(*press, touch)) presses_.erase(press);
  }
  hover();
  type();
}

void Pointer::begin(const Touch& touch) {
  const Source source = touch.isMouse ? &EventCamera::useMouse : &EventCamera::useTouch;
  const Hit hit = hitAt(touch.position, source);
  SceneObject* object = hit.object.get();
  setFocused(listeningObject(object));
  if (!object) return;
  const Press& press = presses_.emplace_back(Press{touch.finger, source, hit, listeningObject(object),
                                                   touch.position, touch.position, engine_.time()});
  try {
    anyPressed(*object);
  } catch (...) {
    Log::currentException("a listener to every press");
  }
  tell(press.listening, &PointerListener::OnPressed, eventOf(press.hit, touch));
}

bool Pointer::follow(Press& press, const Touch& touch) {
  EventCamera* camera = press.hit.camera.get();
  const bool cancelled =
      touch.phase == TouchPhase::cancelled || !camera || !camera->isActive() || !(camera->*press.source);
  PointerEvent event = eventOf(press.hit, touch);
  const auto say = [&](auto moment) { tell(press.listening, moment, event); };

  if (!cancelled && !press.dragged && glm::distance(touch.position, press.start) > dragThreshold) {
    press.dragged = true;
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
    say(&PointerListener::OnLongPressed);
  }
  if (touch.isDown() && !cancelled) return true;

  if (press.dragged) say(&PointerListener::OnDragEnded);
  say(&PointerListener::OnReleased);
  if (!press.dragged && !cancelled) say(&PointerListener::OnClicked);
  return false;
}

void Pointer::hover() {
  const Input& input = engine_.input();
  const Vec2 mouse = input.mousePosition();
  const Hit hit = hitAt(mouse, &EventCamera::useMouse);
  const Ref<SceneObject> over = listeningObject(hit.object.get());
  if (!input.buttonIsDown(0) && over != hovered_) {
    tell(hovered_, &PointerListener::OnHovered, false);
    hovered_ = over;
    tell(hovered_, &PointerListener::OnHovered, true);
  }
  if (input.wheel() != 0) {
    tell(over, &PointerListener::OnScrolled, eventOf(hit, {.position = mouse}), input.wheel());
  }
}

// --- the focus

void Pointer::setFocused(SceneObject* object) {
  if (focused_.get() == object) return;
  const Ref<SceneObject> before = std::exchange(focused_, object);
  tell(before, &PointerListener::OnFocused, false);
  if (focused_.get() == object) tell(focused_, &PointerListener::OnFocused, true);
}

void Pointer::type() {
  for (const InputEvent& event : engine_.input().typed()) {
    SceneObject* object = focused_.get();
    if (!object) return;
    const auto deaf = [&](const Camera* camera) {
      const EventCamera* events = camera->object().get<EventCamera>();
      return events && !events->useKeyboard && camera->cullingMask.has(object->layer());
    };
    if (std::ranges::none_of(engine_.graphics().cameras(), deaf))
      tell(focused_, &PointerListener::OnTyped, event);
  }
}

}  // namespace quav
