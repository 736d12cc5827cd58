#pragma once

#include "engine/scene/component.h"
#include "engine/scene/routine.h"

namespace quav {

// One routine at a time on one component, to be stopped and started again as a whole.
class SmartRoutine {
 public:
  explicit SmartRoutine(Component* executor) : executor_(executor) {}

  // Ignored while one is running.
  SmartRoutine& Start(Routine<> routine) {
    if (!IsRunning()) executed_ = executor_->startRoutine(std::move(routine));
    return *this;
  }
  SmartRoutine& Stop() {
    executed_.stop();
    return *this;
  }
  SmartRoutine& Restart(Routine<> routine) { return Stop().Start(std::move(routine)); }
  // Forgets the routine, which goes on.
  void Reset() { executed_ = {}; }

  bool IsRunning() const { return executed_.running(); }

 private:
  Ref<Component> executor_;
  RoutineHandle executed_;
};

}  // namespace quav
