#include "engine/scene/routine.h"

#include "base/log.h"
#include "engine/engine.h"
#include "engine/scene/component.h"

namespace quav {

void detail::Wait::suspend(RoutineRun& run, std::coroutine_handle<> waiting) {
  run.resumeAt = waiting;
  run.phase = phase;
  // "The end of this frame" may still come; every other wait lasts until the next frame at least.
  run.notBefore = run.runner->frame_ + (phase == RoutineRun::Phase::frame ? 1 : 0);
  run.wakeTime = run.runner->now_ + seconds;
  run.ready = std::move(ready);
}

void RoutineHandle::stop() {
  if (running()) run_->runner->stop(*run_);
}

RoutineRunner::~RoutineRunner() {
  for (std::size_t i = 0; i < runs_.size(); ++i) stop(*runs_[i].run);
}

RoutineHandle RoutineRunner::start(Routine<void> routine, Component* owner) {
  auto run = std::make_shared<RoutineRun>();
  run->runner = this;
  run->owner = owner;
  const auto root = std::exchange(routine.handle_, {});
  root.promise().run = run;
  run->root = run->resumeAt = root;
  resume(*run);
  if (!run->finished && !run->stopped) runs_.emplace_back(run);
  return RoutineHandle(std::move(run));
}

void RoutineRunner::resume(RoutineRun& run) {
  run.running = true;
  run.resumeAt.resume();
  run.running = false;
  if (run.finished) {
    using Promise = Routine<void>::promise_type;
    run.error = std::coroutine_handle<Promise>::from_address(run.root.address()).promise().error;
    if (run.error) {
      try {
        std::rethrow_exception(run.error);
      } catch (...) {
        Log::currentException("a routine failed");
      }
    }
  }
  if (run.finished || run.stopped) {
    std::exchange(run.root, {}).destroy();
    anyEnded_ = true;
  }
}

void RoutineRunner::stop(RoutineRun& run) {
  if (run.finished || run.stopped) return;
  run.stopped = anyEnded_ = true;
  // One that stops itself goes on to its next wait, and ends there.
  if (!run.running) std::exchange(run.root, {}).destroy();
}

void RoutineRunner::stopAllOf(const Component& owner) {
  for (std::size_t i = 0; i < runs_.size(); ++i) {
    const auto run = runs_[i].run;
    if (run->owner.get() == &owner) stop(*run);
  }
}

void RoutineRunner::step() { stepPhase(RoutineRun::Phase::frame); }
void RoutineRunner::stepEndOfFrame() { stepPhase(RoutineRun::Phase::endOfFrame); }

// A condition that fails to answer counts as met, so that its routine goes on instead of hanging.
bool RoutineRunner::isReady(RoutineRun& run) {
  if (!run.ready) return true;
  const auto ready = std::exchange(run.ready, nullptr);  // asking may stop the routine and end its state
  try {
    if (ready()) return true;
  } catch (...) {
    Log::currentException("the condition of a routine failed");
    return true;
  }
  run.ready = ready;
  return false;
}

void RoutineRunner::stepPhase(RoutineRun::Phase phase) {
  // Those started meanwhile have already run up to their first wait.
  const std::size_t count = runs_.size();
  for (std::size_t i = 0; i < count; ++i) {
    const Entry& entry = runs_[i];
    if (entry.wakeTime > now_ || entry.notBefore > frame_ || entry.phase != phase) continue;
    const auto run = entry.run;  // the list may grow while it runs
    if (run->finished || run->stopped || !isReady(*run) || run->stopped) continue;
    resume(*run);
    runs_[i].update();
  }
  if (std::exchange(anyEnded_, false)) {
    std::erase_if(runs_, [](const Entry& entry) { return entry.run->finished || entry.run->stopped; });
  }
}

bool WorkBudget::hasTime() const {
  return (Engine::exists() && Engine::current().options().simulatedSince) || Clock::now() - start_ < time_;
}

}  // namespace quav
