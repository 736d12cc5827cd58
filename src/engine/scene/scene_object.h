#pragma once

#include <algorithm>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "base/ref.h"
#include "engine/scene/component.h"
#include "engine/scene/transform.h"

namespace quav {

enum class Inactive { skip, include };
// What a change of parent keeps: the numbers relative to the parent, or the place in the world.
enum class Keep { localPlace, worldPlace };

// A thing in the scene: a name, a place, children in order, and components that make it do something.
class SceneObject final : public Tracked {
 public:
  static void describe(TypeBuilder<SceneObject>& type);

  // Made by Scene::create or by copying a template.
  SceneObject(const SceneObject&) = delete;
  ~SceneObject();

  Scene& scene() const { return scene_; }
  const std::string& name() const { return name_; }
  void setName(std::string name) { name_ = std::move(name); }
  const std::string& tag() const { return tag_; }
  void setTag(std::string tag) { tag_ = std::move(tag); }
  // "Title (SceneObject)", for log lines.
  std::string toString() const { return name_ + " (SceneObject)"; }

  Transform& transform() { return transform_; }
  const Transform& transform() const { return transform_; }

  // Layers decide which cameras and ray casts meet an object.
  int layer() const { return layer_; }
  void setLayer(int layer) { layer_ = layer; }
  void setLayerOfAll(int layer);  // children included

  // An object that is switched off hides everything below it and ends the routines there.
  bool activeSelf() const { return activeSelf_; }
  bool isActive() const { return active_; }  // with all its parents
  void setActive(bool active);

  // --- the family
  SceneObject* parent() const { return parent_; }
  std::span<SceneObject* const> children() const { return children_; }
  SceneObject* child(std::string_view name) const;  // the first of that name, or none
  SceneObject* find(std::string_view path) const;   // "Panel/Title", or none
  void setParent(SceneObject* parent, Keep keep = Keep::worldPlace);
  int siblingIndex() const;
  void setSiblingIndex(int index);
  bool isBelow(const SceneObject& ancestor) const;  // also true of the ancestor itself

  // --- components; T may be any base class, and the order is that of adding
  template <class T>
  T& add() {
    return static_cast<T&>(add(componentClass<T>()));
  }
  Component& add(const ComponentClass& type);
  std::span<const std::unique_ptr<Component>> components() const { return components_; }
  template <class T>
  T* get() const;
  template <class T>
  T& require() const;  // throws when there is none
  template <class T>
  T& getOrAdd();
  template <class T>
  T* getInParents() const;  // itself first
  template <class T>
  T* getInChildren(Inactive inactive = Inactive::skip) const;  // itself first, then depth first
  template <class T>
  std::vector<T*> allInChildren(Inactive inactive = Inactive::skip) const;

  // Calls the operation of that name on each component that has it, and says how many had. One that fails is
  // logged.
  int send(std::string_view operation, const Value& argument = {});

  // At the end of the frame the object is gone. It leaves its parent and every look-up at once, but running
  // code finishes and references stay good until then.
  void destroy();
  // The same at once, OnDestroyed included.
  void destroyNow();
  bool isLeaving() const;  // or one of its parents is

  // Kept objects survive the loading of another scene.
  bool isKept() const { return kept_; }
  void setKept(bool kept) { kept_ = kept; }

 private:
  friend class Component;
  friend class Scene;
  friend class Template;
  SceneObject(Scene& scene, std::string name) : scene_(scene), name_(std::move(name)) {}

  template <class Visit>
  bool visitDown(Inactive inactive, const Visit& visit) const;
  std::vector<SceneObject*>& siblings() const;
  void requireAlive() const;
  void refreshActive();
  void tellParentChanged();
  Component& make(const ComponentClass& type);
  void created(Component& component);

  Scene& scene_;
  std::string name_, tag_;
  Transform transform_;
  SceneObject* parent_ = nullptr;
  std::vector<SceneObject*> children_;
  std::vector<std::unique_ptr<Component>> components_;
  int layer_ = 0;
  bool activeSelf_ = true, active_ = false;
  bool kept_ = false;
  bool leaving_ = false;
  bool ended_ = false;
};

// ------------------------------------------------------------------------------------------------------------

template <class T>
T* SceneObject::get() const {
  for (const auto& component : components_) {
    if (component->leaving_) continue;
    if (auto* found = dynamic_cast<T*>(component.get())) return found;
  }
  return nullptr;
}

template <class T>
T& SceneObject::require() const {
  if (T* found = get<T>()) return *found;
  throw NotFoundError(name_ + " has no " + typeOf<T>().name());
}

template <class T>
T& SceneObject::getOrAdd() {
  T* found = get<T>();
  return found ? *found : add<T>();
}

template <class T>
T* SceneObject::getInParents() const {
  for (const SceneObject* object = this; object; object = object->parent_) {
    if (T* found = object->get<T>()) return found;
  }
  return nullptr;
}

// Depth first, itself included, until `visit` gives true.
template <class Visit>
bool SceneObject::visitDown(Inactive inactive, const Visit& visit) const {
  if (inactive == Inactive::skip && !active_) return false;
  if (visit(*this)) return true;
  return std::ranges::any_of(children_,
                             [&](SceneObject* child) { return child->visitDown(inactive, visit); });
}

template <class T>
T* SceneObject::getInChildren(Inactive inactive) const {
  T* found = nullptr;
  visitDown(inactive, [&](const SceneObject& object) { return (found = object.get<T>()) != nullptr; });
  return found;
}

template <class T>
std::vector<T*> SceneObject::allInChildren(Inactive inactive) const {
  std::vector<T*> all;
  visitDown(inactive, [&](const SceneObject& object) {
    for (const auto& component : object.components_) {
      auto* found = dynamic_cast<T*>(component.get());
      if (found && !component->leaving_) all.push_back(found);
    }
    return false;
  });
  return all;
}

}  // namespace quav
