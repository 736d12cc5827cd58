#include "ui/core/input_lock.h"

#include "engine/engine.h"
#include "foundation/input/input_manager.h"
#include "foundation/singletons/per_engine.h"

namespace quav {
namespace {

int& lockCount() {
  static auto& count = *new PerEngine<int>;
  return *count;
}

}  // namespace

InputLock::InputLock() {
  if (lockCount()++ == 0) InputManager::setUIDispatchersEnabled(false);
}
InputLock::~InputLock() {
  if (!Engine::exists() || lockCount() == 0) return;  // the game that it was for has ended
  if (--lockCount() == 0) InputManager::setUIDispatchersEnabled(true);
}

bool InputLock::isHeld() { return lockCount() > 0; }

}  // namespace quav
