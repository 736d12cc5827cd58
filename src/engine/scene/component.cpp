#include "engine/scene/component.h"

#include <memory_resource>

#include "engine/engine.h"
#include "engine/scene/routine.h"
#include "engine/scene/scene.h"

namespace quav {
namespace {

std::pmr::memory_resource& componentMemory() {
#if __has_feature(address_sanitizer)
  return *std::pmr::new_delete_resource();  // which lets the sanitizer see what is used after its end
#else
  static auto* pool = new std::pmr::unsynchronized_pool_resource;
  return *pool;
#endif
}

}  // namespace

void* Component::operator new(std::size_t size) { return componentMemory().allocate(size); }
void Component::operator delete(void* memory, std::size_t size) {
  componentMemory().deallocate(memory, size);
}

void Component::describe(TypeBuilder<Component>& type) { type.field("enabled", &Component::enabled_); }

Scene& Component::scene() const { return object_->scene(); }
Engine& Component::engine() const { return object_->scene().engine(); }
const Type& Component::type() const { return class_->type; }

void Component::setEnabled(bool enabled) {
  enabled_ = enabled;
  scene().setActive(*this, enabled && object_->isActive() && !leaving_);
}

RoutineHandle Component::startRoutine(Routine<void> routine) {
  if (!object_->isActive()) return {};
  hasRoutines_ = true;
  return engine().routines().start(std::move(routine), this);
}

void Component::stopRoutines() { engine().routines().stopAllOf(*this); }

void Component::destroy() {
  if (leaving_) return;
  leaving_ = true;
  scene().leavingComponents_.push_back(this);
}

}  // namespace quav
