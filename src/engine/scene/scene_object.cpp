/*
 * Keeps one object's place in the tree, its switches and its components. activeSelf_ is its own
 * switch, active_ the result with all its parents, and refreshActive carries a change down to
 * components and children. A component joins through make and then created. An object leaves
 * through destroy, which marks and queues it, or through destroyNow, which has the scene end it at
 * once.
 */
#include "engine/scene/scene_object.h"

#include <algorithm>

#include "engine/assets/assets.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"

namespace quav {

SceneObject::~SceneObject() = default;

void SceneObject::describe(TypeBuilder<SceneObject>& type) {
  // Reads the object's own switch, but writes through setActive, so that the change reaches what
  // is below.
  type.field("active", &SceneObject::activeSelf, &SceneObject::setActive);
}

std::vector<SceneObject*>& SceneObject::siblings() const {
  return parent_ ? parent_->children_ : scene_.roots_;
}

bool SceneObject::isLeaving() const {
  // Climbs, because destroy marks just the object itself and not its children.
  for (const SceneObject* object = this; object; object = object->parent_) {
    if (object->leaving_) return true;
  }
  return false;
}

void SceneObject::setLayerOfAll(int layer) {
  layer_ = layer;
  for (SceneObject* child : children_) child->setLayerOfAll(layer);
}

// --- showing and hiding

void SceneObject::setActive(bool active) {
  activeSelf_ = active;
  refreshActive();
}

void SceneObject::refreshActive() {
  // Below a hidden parent this is false even when activeSelf_ is true; the object follows once the
  // parent is shown.
  const bool active = activeSelf_ && !ended_ && (!parent_ || parent_->active_);
  if (active == active_) return;
  active_ = active;
  // By index: the moments called here may add, remove or switch again, and then the last word counts.
  for (std::size_t i = 0; i < components_.size() && active_ == active; ++i) {
    Component& component = *components_[i];
    // setActive returns early for a component that is already inactive, so its routines are
    // stopped here.
    if (!active && component.hasRoutines_) component.stopRoutines();
    scene_.setActive(component, active && component.enabled_ && !component.leaving_);
  }
  for (std::size_t i = 0; i < children_.size() && active_ == active; ++i) children_[i]->refreshActive();
}

// --- the family

SceneObject* SceneObject::child(std::string_view name) const {
  const auto found = std::ranges::find(children_, name, &SceneObject::name);
  return found == children_.end() ? nullptr : *found;
}

SceneObject* SceneObject::find(std::string_view path) const {
  const auto slash = path.find('/');
  // "Panel/Title" looks up Panel here and then Title below it. Only the first child named Panel is
  // searched, even if a second one holds the Title.
  SceneObject* found = child(path.substr(0, slash));
  return found && slash != path.npos ? found->find(path.substr(slash + 1)) : found;
}

bool SceneObject::isBelow(const SceneObject& ancestor) const {
  for (const SceneObject* object = this; object; object = object->parent_) {
    if (object == &ancestor) return true;
  }
  return false;
}

void SceneObject::setParent(SceneObject* parent, Keep keep) {
  if (parent == parent_) return;
  if (parent) parent->requireAlive();
  // Both checks come before any change, so a throw leaves the family as it was. isBelow counts the
  // object itself, which also rules out being its own parent.
  if (parent && parent->isBelow(*this)) throw ArgumentError(name_ + " cannot stand below itself");
  std::erase(siblings(), this);
  parent_ = parent;
  transform_.setParent(parent ? &parent->transform_ : nullptr, keep == Keep::worldPlace);
  // A leaving object changes its parent without being listed, so look-ups still miss it.
  if (!leaving_) siblings().push_back(this);
  refreshActive();
  tellParentChanged();
}

void SceneObject::tellParentChanged() {
  for (std::size_t i = 0; i < components_.size(); ++i) {
    Component& component = *components_[i];
    scene_.guarded(component, "OnParentChanged", [&] { component.OnParentChanged(); });
  }
  for (std::size_t i = 0; i < children_.size(); ++i) children_[i]->tellParentChanged();
}

int SceneObject::siblingIndex() const {
  const auto& all = siblings();
  return static_cast<int>(std::ranges::find(all, this) - all.begin());
}

void SceneObject::setSiblingIndex(int index) {
  if (leaving_) return;
  auto& all = siblings();
  std::erase(all, this);
  // The size no longer counts this object: of four siblings three are left, so 9 becomes 3, the
  // last place, and -2 becomes 0.
  all.insert(all.begin() + std::clamp<long>(index, 0, std::ssize(all)), this);
  tellParentChanged();
}

// --- components

Component& SceneObject::make(const ComponentClass& type) {
  requireAlive();
  Component& component = *components_.emplace_back(type.make());
  // Described fields and operations find a component by its address, which its first base must share.
  if (dynamic_cast<void*>(&component) != static_cast<void*>(&component)) {
    throw CastError(type.type.name() + " must inherit its component base first");
  }
  component.object_ = this;
  component.class_ = &type;
  // Needs class_ to be set, since enlist reads from it which moments the class has.
  scene_.enlist(component);
  return component;
}

void SceneObject::created(Component& component) {
  component.created_ = true;
  scene_.guarded(component, "OnCreated", [&] { component.OnCreated(); });
  // The flags are read after OnCreated, which may have switched the component off or destroyed it.
  scene_.setActive(component, active_ && component.enabled_ && !component.leaving_);
}

Component& SceneObject::add(const ComponentClass& type) {
  Component& component = make(type);
  created(component);
  return component;
}

int SceneObject::send(std::string_view operation, const Value& argument) {
  int count = 0;
  for (std::size_t i = 0; i < components_.size(); ++i) {  // the calls may add some
    Component& component = *components_[i];
    const Type::Operation* found = component.leaving_ ? nullptr : component.type().findOperation(operation);
    if (!found) continue;
    ++count;
    scene_.guarded(component, found->name.c_str(),
                   [&] { found->call(*found, &component, argument, scene_.engine().assets()); });
  }
  return count;
}

// --- the end

// Its memory stays until the frame's end, but what joined it now would be lost with it.
void SceneObject::requireAlive() const {
  if (!liveness().alive()) throw NullAccessError(name_ + " is destroyed");
}

// Until destroyLeaving ends it, its components go on being called, since their flags are untouched
// here.
void SceneObject::destroy() {
  if (leaving_) return;
  leaving_ = true;
  std::erase(siblings(), this);
  scene_.leavingObjects_.push_back(this);
}

void SceneObject::destroyNow() {
  // Tests ended_ and not leaving_, so it also works on an object that destroy() has already
  // queued.
  if (!ended_) scene_.end(*this);
}

}  // namespace quav
