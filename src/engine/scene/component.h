#pragma once

#include <memory>
#include <string>
#include <type_traits>
#include <vector>

#include "base/ref.h"
#include "base/type.h"

namespace quav {

class Camera;
class Engine;
class PointerListener;
struct PointerEvent;
class RenderQueue;
class Scene;
class SceneObject;
template <class T>
class Routine;
class RoutineHandle;

struct ComponentClass;

// What an object does. A component's moments come in this order:
//   OnCreated      in the call that adds or copies it, with its authored fields, under inactive parents too
//   OnActivated    whenever its object is shown and the component enabled; first right after OnCreated
//   OnStarted      once, before its first OnFrame, while active; its creator has set it up by then
//   OnFrame        every frame
//   OnLateFrame    every frame, after all routines, tweens and animators
//   OnBeforeDraw   before each camera draws
//   OnDraw         for each camera that sees its layer: it adds its triangles
//   OnDeactivated  when it is no longer active
//   OnDestroyed    at the end of its life, the whole object still there
// OnParentChanged tells that the object, or one above it, got another parent or another place among its
// brothers.
// An exception in one of them is logged, and everybody else goes on.
class Component : public Tracked {
 public:
  static void describe(TypeBuilder<Component>& type);

  Component() = default;
  Component(const Component&) = delete;
  virtual ~Component() = default;

  // Components lie side by side, because a frame walks through thousands of them.
  static void* operator new(std::size_t size);
  static void operator delete(void* memory, std::size_t size);

  SceneObject& object() const { return *object_; }
  Scene& scene() const;
  Engine& engine() const;
  const Type& type() const;

  // A disabled component only stops its own frame calls and its answer to touches.
  bool enabled() const { return enabled_; }
  void setEnabled(bool enabled);
  // Enabled, and its object shown.
  bool isActive() const { return active_; }

  // Runs the routine at once up to its first wait. It ends with this component, or when the object is no
  // longer shown; on a hidden object it does not start, and the handle says so.
  RoutineHandle startRoutine(Routine<void> routine);
  void stopRoutines();

  // Takes effect at the end of the frame; the object stays.
  void destroy();

  // What is wrong with the settings that content gave it, a line each. Asked on a copy of the template that
  // never comes to life.
  virtual std::vector<std::string> check() const { return {}; }

  virtual void OnCreated() {}
  virtual void OnActivated() {}
  virtual void OnStarted() {}
  virtual void OnFrame() {}
  virtual void OnLateFrame() {}
  virtual void OnBeforeDraw(Camera&) {}
  virtual void OnDraw(RenderQueue&) {}
  virtual void OnDeactivated() {}
  virtual void OnDestroyed() {}
  virtual void OnParentChanged() {}
  virtual void OnAppPaused(bool /*paused*/) {}
  virtual void OnAppFocused(bool /*focused*/) {}
  virtual void OnAppQuitting() {}

 private:
  friend class Pointer;
  friend class Scene;
  friend class SceneObject;

  SceneObject* object_ = nullptr;
  const ComponentClass* class_ = nullptr;
  bool enabled_ = true;
  bool created_ = false;
  bool active_ = false;
  bool started_ = false;
  bool running_ = false;      // active and started: its frames are called
  bool leaving_ = false;      // destroyed at the end of this frame
  bool hasRoutines_ = false;  // spares the scheduler a search
};

// What the scene knows of a component class: how to make one, and which moments it cares for, so that a frame
// calls nobody in vain.
struct ComponentClass {
  const Type& type;
  std::unique_ptr<Component> (*make)();
  bool hasFrame, hasLateFrame, hasBeforeDraw, hasDraw;
  bool hearsDrags, hearsWheel;  // of a PointerListener: others leave them to what stands above
};

namespace detail {
template <class T>
constexpr bool hearsDrags() {
  using Moment = void (PointerListener::*)(const PointerEvent&);
  if constexpr (std::is_base_of_v<PointerListener, T>) {
    return !std::is_same_v<decltype(&T::OnDragStarted), Moment> ||
           !std::is_same_v<decltype(&T::OnDragged), Moment> ||
           !std::is_same_v<decltype(&T::OnDragEnded), Moment>;
  }
  return false;
}
template <class T>
constexpr bool hearsWheel() {
  if constexpr (std::is_base_of_v<PointerListener, T>) {
    return !std::is_same_v<decltype(&T::OnScrolled), void (PointerListener::*)(const PointerEvent&, float)>;
  }
  return false;
}
}  // namespace detail

template <class T>
const ComponentClass& componentClass() {
  static_assert(std::is_base_of_v<Component, T>);
  static const ComponentClass made{typeOf<T>(),
                                   []() -> std::unique_ptr<Component> { return std::make_unique<T>(); },
                                   !std::is_same_v<decltype(&T::OnFrame), void (Component::*)()>,
                                   !std::is_same_v<decltype(&T::OnLateFrame), void (Component::*)()>,
                                   !std::is_same_v<decltype(&T::OnBeforeDraw), void (Component::*)(Camera&)>,
                                   !std::is_same_v<decltype(&T::OnDraw), void (Component::*)(RenderQueue&)>,
                                   detail::hearsDrags<T>(),
                                   detail::hearsWheel<T>()};
  return made;
}

}  // namespace quav
