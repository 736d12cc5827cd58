#include "engine/scene/routine.h"

#include "base/log.h"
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
  if (running()) RoutineRunner::stop(*run_);
}

RoutineRunner::~RoutineRunner() {
  for (std::size_t i = 0; i < runs_.size(); ++i) stop(*runs_[i]);
}

RoutineHandle RoutineRunner::start(Routine<void> routine, Component* owner) {
  auto run = std::make_shared<RoutineRun>();
  run->runner = this;
  run->owner = owner;
  const auto root = std::exchange(routine.handle_, {});
  root.promise().run = run;
  run->root = run->resumeAt = root;
  resume(*run);
  if (!run->finished && !run->stopped) runs_.push_back(run);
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
  if (run.finished || run.stopped) std::exchange(run.root, {}).destroy();
}

void RoutineRunner::stop(RoutineRun& run) {
  if (run.finished || run.stopped) return;
  run.stopped = true;
  // One that stops itself goes on to its next wait, and ends there.
  if (!run.running) std::exchange(run.root, {}).destroy();
}

void RoutineRunner::stopAllOf(const Component& owner) {
  for (std::size_t i = 0; i < runs_.size(); ++i) {
    const auto run = runs_[i];
    if (run->owner.get() == &owner) stop(*run);
  }
}

void RoutineRunner::step(double now) {
  now_ = now;
  ++frame_;
  stepPhase(RoutineRun::Phase::frame);
}

void RoutineRunner::stepEndOfFrame() { stepPhase(RoutineRun::Phase::endOfFrame); }

void RoutineRunner::stepPhase(RoutineRun::Phase phase) {
  // Those started meanwhile have already run up to their first wait.
  const std::size_t count = runs_.size();
  bool ended = false;
  for (std::size_t i = 0; i < count; ++i) {
    RoutineRun& run = *runs_[i];
    if (run.finished || run.stopped) {
      ended = true;
      continue;
    }
    if (run.phase != phase || run.notBefore > frame_ || run.wakeTime > now_) continue;
    const auto keep = runs_[i];  // the list may grow while it runs
    if (keep->ready) {
      const auto ready = std::move(keep->ready);
      bool over = true;
      try {
        over = ready();
      } catch (...) {
        Log::currentException("the condition of a routine failed");
      }
      if (keep->stopped) {
        ended = true;
        continue;
      }
      if (!over) {
        keep->ready = ready;
        continue;
      }
    }
    resume(*keep);
    ended |= keep->finished || keep->stopped;
  }
  if (ended) std::erase_if(runs_, [](const auto& run) { return run->finished || run->stopped; });
}

}  // namespace quav
