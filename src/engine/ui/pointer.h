#pragma once

#include <vector>

#include "base/event.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/pointer_listener.h"

namespace quav {

class Engine;
class EventCamera;
struct Touch;

// Turns touches into the events of widgets and other things with colliders, for each finger by itself.
//
// The event camera drawn last is asked first. Of the widgets under the finger the one drawn last is hit, and
// any widget before what is none; there the nearest is hit.
class Pointer {
 public:
  explicit Pointer(Engine& engine) : engine_(engine) {}

  static constexpr float dragThreshold = 8;     // pixels that a finger may tremble in a click
  static constexpr double longPressTime = 0.5;  // seconds

  // For whoever opens, closes or selects something: when a click was the cause, that was all it is for, and
  // nobody hears the second half of a double click. Nor when the widget has gone that the first half met.
  void endClick() { click_.isDone = true; }

  // What a finger there would touch, or none.
  SceneObject* objectAt(Vec2 screenPosition) const;

  // Of anything that can be touched, before its own listeners hear of it.
  Event<SceneObject&> anyPressed;

  SceneObject* focused() const { return focused_.get(); }
  void setFocused(SceneObject* object);

  void dispatch();

 private:
  using Source = bool EventCamera::*;
  struct Hit {
    Ref<SceneObject> object;
    Ref<EventCamera> camera;
  };
  // What one finger does from coming down to leaving.
  struct Press {
    int finger;
    Source source;
    Hit hit;
    Ref<SceneObject> listening, draggable;
    Vec2 start{0}, last{0};
    double time = 0;
    bool dragged = false, longPressed = false;
  };

  struct Click {
    Vec2 position{0};
    double time = -1;
    bool hasHit = false, isDone = false;
  };

  // Only through cameras that take this source, if one is given.
  Hit hitAt(Vec2 position, Source source) const;
  template <class... Parameters, class... Args>
  static void tell(const Ref<SceneObject>& to, bool ComponentClass::* cares,
                   void (PointerListener::*moment)(Parameters...), const Args&... args);
  static SceneObject* caringObject(SceneObject* hit, bool ComponentClass::* cares);
  static PointerEvent eventOf(const Hit& hit, const Touch& touch);
  bool isSecondHalf(Vec2 position) const;
  bool isHeard(Vec2 position, const SceneObject* hit) const;
  void begin(const Touch& touch);
  // Says whether the finger stays.
  bool follow(Press& press, const Touch& touch);
  void hover();
  void type();

  Engine& engine_;
  std::vector<Press> presses_;
  Click click_;
  Ref<SceneObject> hovered_, focused_;
};

}  // namespace quav
