#pragma once

#include "engine/input/input_event.h"
#include "engine/math.h"

namespace quav {

class Camera;
class SceneObject;

// Where a finger or the mouse is on the screen, and what it touches.
struct PointerEvent {
  int finger = 0;
  // Whose collider was hit, perhaps below the listener; none once it is destroyed.
  SceneObject* object = nullptr;
  Camera* camera = nullptr;  // through which it was hit; likewise
  Vec2 position{0};          // pixels from the lower left corner
  Vec2 delta{0};             // of a drag, since the last event, in pixels
  bool isCancelled = false;  // the finger was taken away, so that nothing is dropped

  // The same in the space of a flat object, such as a widget.
  Vec2 positionOn(const SceneObject& plane) const;
  Vec2 deltaOn(const SceneObject& plane) const;
};

// A component hears touches when it derives from this too, and an active collider stands on its object or
// below it:
//
//   class Bell : public Component, public PointerListener {
//     void OnClicked(const PointerEvent&) override { ring(); }
//   };
//
// The nearest object with any listeners hears the touch. A finger stays with what it pressed:
//   OnPressed, OnDragStarted, OnDragged..., OnDragEnded, OnReleased
//   OnPressed, OnReleased, OnClicked      when it was not dragged
// Drags and the wheel go to the nearest object where somebody overrides them, so that a list is scrolled by
// its buttons too. Above what was pressed, those who hear drags also hear the press and the release, and when
// the drag begins the finger is theirs alone: what was pressed is released without a click.
class PointerListener {
 public:
  virtual ~PointerListener() = default;

  virtual void OnPressed(const PointerEvent&) {}
  virtual void OnLongPressed(const PointerEvent&) {}
  virtual void OnDragStarted(const PointerEvent&) {}
  virtual void OnDragged(const PointerEvent&) {}
  virtual void OnDragEnded(const PointerEvent&) {}
  virtual void OnReleased(const PointerEvent&) {}
  virtual void OnClicked(const PointerEvent&) {}

  virtual void OnHovered(bool /*over*/) {}                            // by the mouse, while no button is down
  virtual void OnScrolled(const PointerEvent&, float /*notches*/) {}  // the wheel, with the mouse over it

  // What was pressed last has the focus, and hears keys and text.
  virtual void OnFocused(bool /*focused*/) {}
  virtual void OnTyped(const InputEvent&) {}
};

}  // namespace quav
