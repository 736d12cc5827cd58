/*
 * Holds the objects of a scene and calls their components at the moments of a frame. Each
 * component is enlisted for the moments its class has, and the walks skip it by flags that
 * setActive and startNew keep. Ending takes two steps: end makes the last calls, and sweep frees
 * the memory when destroyLeaving is through. Between the two, raw pointers in the lists stay
 * valid.
 */
#include "engine/scene/scene.h"

#include "base/log.h"
#include "engine/assets/assets.h"
#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/renderers/render_queue.h"
#include "engine/scene/template.h"

namespace quav {

SceneObject& Scene::create(std::string name, SceneObject* parent) {
  SceneObject& object = make(std::move(name), parent);
  object.refreshActive();
  return object;
}

// The object stays inactive until refreshActive runs. parent_ must be set before siblings() is
// asked, which picks the list by it.
SceneObject& Scene::make(std::string name, SceneObject* parent) {
  if (parent) parent->requireAlive();
  SceneObject& object = *objects_.emplace_back(new SceneObject(*this, std::move(name)));
  object.parent_ = parent;
  if (parent) {
    object.transform_.parent_ = &parent->transform_;
    object.layer_ = parent->layer_;
  }
  object.siblings().push_back(&object);
  return object;
}

SceneObject* Scene::find(std::string_view name, Inactive inactive) const {
  SceneObject* found = nullptr;
  for (SceneObject* root : roots_) {
    root->visitDown(inactive, [&](const SceneObject& object) {
      if (object.name() == name) found = const_cast<SceneObject*>(&object);
      return found != nullptr;
    });
    if (found) break;
  }
  return found;
}

// --- the moments of a frame

void Scene::logFailure(const Component& component, const char* moment) {
  // Takes the exception in flight, so it has to be called from within a catch block.
  Log::currentException(
      fmt::format("{} of {} on {}", moment, component.type().name(), component.object().name()));
}

// An exception ends one call, not the walk. Whoever joins meanwhile waits for the next walk.
template <class Call>
void Scene::callEach(const Calls& calls, const char* moment, const Call& call, bool Component::* isCalled) {
  // The count is fixed and entries are read by index, as a call may add to the list. When one
  // throws, i still stands at it: with five entries and a throw at i = 2, that one is logged and
  // the walk goes on at 3.
  const std::size_t count = calls.size();
  for (std::size_t i = 0; i < count; ++i) {
    try {
      for (; i < count; ++i) {
        Component& component = *calls[i];
        if (component.*isCalled) call(component);
      }
    } catch (...) {
      logFailure(*calls[i], moment);
    }
  }
}

void Scene::startNew() {
  // The size is read anew each round, so what OnStarted activates is started in the same pass. A
  // component switched off and on before its start stands here twice, and started_ skips the
  // second.
  for (std::size_t i = 0; i < unstarted_.size(); ++i) {
    Component* component = unstarted_[i].get();
    if (!component || !component->active_ || component->started_) continue;
    component->started_ = component->running_ = true;
    guarded(*component, "OnStarted", [&] { component->OnStarted(); });
  }
  unstarted_.clear();
}

void Scene::frame() {
  callEach(frame_, "OnFrame", [](Component& component) { component.OnFrame(); });
}
void Scene::lateFrame() {
  callEach(lateFrame_, "OnLateFrame", [](Component& component) { component.OnLateFrame(); });
}
void Scene::beforeDraw(Camera& camera) {
  callEach(beforeDraw_, "OnBeforeDraw", [&](Component& component) { component.OnBeforeDraw(camera); });
}
void Scene::draw(RenderQueue& queue) {
  const auto draw = [&](Component& component) {
    if (queue.camera().sees(component.object())) component.OnDraw(queue);
  };
  // Before OnStarted too: what takes the place of something else in this frame must leave no gap.
  callEach(draw_, "OnDraw", draw, &Component::active_);
}
// Walks all components, but by the default flag running_: those switched off or not yet started
// hear nothing.
void Scene::tellPaused(bool paused) {
  callEach(all_, "OnAppPaused", [&](Component& component) { component.OnAppPaused(paused); });
}
void Scene::tellFocused(bool focused) {
  callEach(all_, "OnAppFocused", [&](Component& component) { component.OnAppFocused(focused); });
}
void Scene::tellQuitting() {
  callEach(all_, "OnAppQuitting", [](Component& component) { component.OnAppQuitting(); });
}

// --- components

void Scene::enlist(Component& component) {
  all_.push_back(&component);
  if (component.class_->hasFrame) frame_.push_back(&component);
  if (component.class_->hasLateFrame) lateFrame_.push_back(&component);
  if (component.class_->hasBeforeDraw) beforeDraw_.push_back(&component);
  if (component.class_->hasDraw) draw_.push_back(&component);
}

void Scene::setActive(Component& component, bool active) {
  // Before created_ is set this does nothing; SceneObject::created calls again once it is.
  if (component.active_ == active || !component.created_) return;
  component.active_ = active;
  // One that has started before runs again at once, while a new one waits for startNew.
  component.running_ = active && component.started_;
  if (!active) {
    guarded(component, "OnDeactivated", [&] { component.OnDeactivated(); });
    return;
  }
  if (!component.started_) unstarted_.push_back(&component);
  guarded(component, "OnActivated", [&] { component.OnActivated(); });
}

// --- the end of objects

void Scene::destroyLeaving() {
  // Whatever these destroy in turn goes in the same frame.
  for (std::size_t i = 0; i < leavingComponents_.size(); ++i) {
    if (Component* component = leavingComponents_[i].get()) end(*component);
  }
  for (std::size_t i = 0; i < leavingObjects_.size(); ++i) {
    if (SceneObject* object = leavingObjects_[i].get()) end(*object);
  }
  leavingComponents_.clear();
  leavingObjects_.clear();
  // Only after both loops: an object that ends still reads its parent, which may have ended just
  // before it.
  if (anyEnded_) sweep();
}

void Scene::clear() {
  // A kept object moves to the top unless something above it is kept. With A above B above C, and
  // B and C kept, B becomes a root and C stays below it.
  for (std::size_t i = 0; i < objects_.size(); ++i) {
    SceneObject& object = *objects_[i];
    if (!object.kept_ || !object.parent_ || object.isLeaving()) continue;
    const SceneObject* above = object.parent_;
    while (above && !above->kept_) above = above->parent_;
    if (!above) object.setParent(nullptr);
  }
  // A copy, since a root that ends leaves roots_. One that was ended by an earlier root's last
  // calls is still in memory and is passed over.
  const auto roots = roots_;
  for (SceneObject* root : roots) {
    if (!root->kept_ && !root->ended_) root->destroyNow();
  }
}

void Scene::destroyAll() {
  while (!roots_.empty()) end(*roots_.front());
  destroyLeaving();
}

Routine<> Scene::load(std::string templatePath) {
  const auto source = co_await engine_.assets().load<Template>(templatePath);
  if (!source) throw NotFoundError("there is no scene " + templatePath);
  open(*source);
  co_await nextFrame();
}

void Scene::open(const Template& scene) {
  // Comes before the new name is set, so OnDestroyed still sees the old one.
  clear();
  name_ = scene.path();
  openedAt_ = engine_.time();
  scene.copy(*this);
}

double Scene::age() const { return engine_.time() - openedAt_; }

void Scene::end(Component& component) {
  // Marked first, so that refreshActive cannot switch it on again during its last calls. setActive
  // must run before created_ is cleared, or it would return without OnDeactivated.
  component.leaving_ = true;
  setActive(component, false);
  // Once, though it may destroy its own object.
  if (std::exchange(component.created_, false)) {
    guarded(component, "OnDestroyed", [&] { component.OnDestroyed(); });
  }
  if (component.hasRoutines_) component.stopRoutines();  // those of the last moments too
  component.endReferences();
  anyEnded_ = true;
}

void Scene::end(SceneObject& object) {
  object.ended_ = object.leaving_ = true;
  std::erase(object.siblings(), &object);
  object.refreshActive();
  // The parent goes first: it may move children away that are to stay. Each may still add to the object.
  for (std::size_t i = 0; i < object.components_.size() || !object.children_.empty();) {
    // A child that ends takes itself out of children_, so the front changes each time. With two
    // components and one child, i = 0 and 1 end the components, and at i = 2 the child goes.
    if (i == object.components_.size()) {
      end(*object.children_.front());
    } else if (Component& component = *object.components_[i++]; component.liveness().alive()) {
      end(component);
    }
  }
  object.endReferences();
  anyEnded_ = true;
}

// Frees what has ended, after nobody can reach it any more.
void Scene::sweep() {
  const auto ended = [](const auto& one) { return !one->liveness().alive(); };
  // The call lists go first, because the test reads the components, which the erasures below free.
  for (Calls* calls : {&all_, &frame_, &lateFrame_, &beforeDraw_, &draw_}) std::erase_if(*calls, ended);
  for (const auto& object : objects_) {
    if (!ended(object)) std::erase_if(object->components_, ended);
  }
  std::erase_if(objects_, ended);
  anyEnded_ = false;
}

}  // namespace quav
