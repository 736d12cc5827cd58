#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/scene_object.h"

namespace quav {

class Template;

// Everything that lives at one time, and the order in which it is called.
class Scene {
 public:
  explicit Scene(Engine& engine) : engine_(engine) {}
  Scene(const Scene&) = delete;

  Engine& engine() const { return engine_; }

  // A new, active object at its parent's origin, on its parent's layer.
  SceneObject& create(std::string name, SceneObject* parent = nullptr);

  // --- looking up; stable, in order of creation
  std::span<SceneObject* const> roots() const { return roots_; }
  SceneObject* find(std::string_view name, Inactive inactive = Inactive::skip) const;
  template <class T>
  T* first(Inactive inactive = Inactive::skip) const;
  template <class T>
  std::vector<T*> all(Inactive inactive = Inactive::skip) const;

  // --- the moments of a frame, called by the engine in this order
  void startNew();
  void frame();
  void lateFrame();
  void beforeDraw(Camera& camera);
  void draw(RenderQueue& queue);
  void destroyLeaving();

  void tellPaused(bool paused);
  void tellFocused(bool focused);
  void tellQuitting();

  // Destroys all that is not kept, at once. What is kept below something else first leaves it.
  void clear();
  void destroyAll();  // kept or not
  // Then puts a copy of the template in its place.
  void open(const Template& scene);
  // Ends when the new scene has had its first frame; throws when there is no such template, and leaves the
  // old scene.
  Routine<void> load(std::string templatePath);
  const std::string& name() const { return name_; }  // the path of that template
  double age() const;                                // seconds since it was opened

  std::size_t objectCount() const { return objects_.size(); }

 private:
  friend class Component;
  friend class SceneObject;
  friend class Template;

  using Calls = std::vector<Component*>;  // in order of creation

  SceneObject& make(std::string name, SceneObject* parent);
  void enlist(Component& component);
  void setActive(Component& component, bool active);
  void end(SceneObject& object);
  void end(Component& component);
  void sweep();
  template <class Call>
  void callEach(const Calls& calls, const char* moment, const Call& call,
                bool Component::* isCalled = &Component::running_);
  template <class Call>
  static void guarded(const Component& component, const char* moment, const Call& call) {
    try {
      call();
    } catch (...) {
      logFailure(component, moment);
    }
  }
  static void logFailure(const Component& component, const char* moment);
  template <class Visit>
  void visit(Inactive inactive, const Visit& visit) const;

  Engine& engine_;
  std::string name_;
  double openedAt_ = 0;
  std::vector<std::unique_ptr<SceneObject>> objects_;
  std::vector<SceneObject*> roots_;
  Calls all_, frame_, lateFrame_, beforeDraw_, draw_;
  std::vector<Ref<Component>> unstarted_;
  std::vector<Ref<SceneObject>> leavingObjects_;
  std::vector<Ref<Component>> leavingComponents_;
  // What has ended stays in memory until the frame's end, since its own code may still be running.
  bool anyEnded_ = false;
};

// Until `visit` gives true.
template <class Visit>
void Scene::visit(Inactive inactive, const Visit& visit) const {
  for (Component* component : all_) {
    if (component->leaving_ || component->object().isLeaving()) continue;
    if (inactive == Inactive::skip && !component->object().isActive()) continue;
    if (visit(*component)) return;
  }
}

template <class T>
T* Scene::first(Inactive inactive) const {
  T* found = nullptr;
  visit(inactive, [&](Component& component) { return (found = dynamic_cast<T*>(&component)) != nullptr; });
  return found;
}

template <class T>
std::vector<T*> Scene::all(Inactive inactive) const {
  std::vector<T*> all;
  visit(inactive, [&](Component& component) {
    if (auto* found = dynamic_cast<T*>(&component)) all.push_back(found);
    return false;
  });
  return all;
}

}  // namespace quav
