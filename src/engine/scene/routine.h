#pragma once

#include <chrono>
#include <concepts>
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "base/ref.h"

namespace quav {

class Component;
class RoutineRunner;

// One running routine, nested ones included: what it waits for, and where it goes on.
struct RoutineRun {
  enum class Phase { frame, endOfFrame };

  RoutineRunner* runner = nullptr;
  Ref<Component> owner;
  std::coroutine_handle<> root;      // destroying it ends everything that it waits for
  std::coroutine_handle<> resumeAt;  // the innermost routine
  Phase phase = Phase::frame;
  long notBefore = 0;  // the first frame in which it may go on
  double wakeTime = 0;
  std::function<bool()> ready;  // asked once a frame, when set
  std::exception_ptr error;
  bool running = false;  // on the call stack now
  bool stopped = false;
  bool finished = false;
};

namespace detail {

struct RoutinePromiseBase {
  std::shared_ptr<RoutineRun> run;
  std::coroutine_handle<> parent;
  std::exception_ptr error;

  std::suspend_always initial_suspend() noexcept { return {}; }
  struct BackToParent {
    bool await_ready() noexcept { return false; }
    template <class Promise>
    std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> ended) noexcept {
      auto& promise = ended.promise();
      if (promise.parent) return promise.parent;
      promise.run->finished = true;
      return std::noop_coroutine();
    }
    void await_resume() noexcept {}
  };
  BackToParent final_suspend() noexcept { return {}; }
  void unhandled_exception() { error = std::current_exception(); }
};

template <class T>
struct RoutinePromise : RoutinePromiseBase {
  std::optional<T> result;
  template <class U>
  void return_value(U&& value) {
    result.emplace(std::forward<U>(value));
  }
};
template <>
struct RoutinePromise<void> : RoutinePromiseBase {
  void return_void() {}
};

}  // namespace detail

// Work that goes on over many frames:
//
//   Routine<> Lamp::blink() {
//     co_await seconds(0.5);
//     const int times = co_await askHowOften();   // another routine, with its result
//     for (int i = 0; i < times; ++i) { ...; co_await nextFrame(); }
//   }
//   startRoutine(blink());
//
// Nothing runs before it is started or awaited. Its parameters must be values or live as long as its owner.
// When a routine that is awaited ends, the waiting one goes on in the same frame; its error arrives there
// too.
template <class T = void>
class [[nodiscard]] Routine {
 public:
  struct promise_type : detail::RoutinePromise<T> {
    Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
  };

  Routine(Routine&& other) noexcept : handle_(std::exchange(other.handle_, {})) {}
  Routine& operator=(Routine&& other) noexcept {
    std::swap(handle_, other.handle_);
    return *this;
  }
  ~Routine() {
    if (handle_) handle_.destroy();
  }

  struct Awaiter {
    std::coroutine_handle<promise_type> child;

    bool await_ready() const { return false; }
    template <class Parent>
    std::coroutine_handle<> await_suspend(std::coroutine_handle<Parent> parent) {
      child.promise().run = parent.promise().run;
      child.promise().parent = parent;
      return child;
    }
    T await_resume() {
      if (child.promise().error) std::rethrow_exception(child.promise().error);
      if constexpr (!std::is_void_v<T>) return std::move(*child.promise().result);
    }
  };
  Awaiter operator co_await() && { return {handle_}; }

 private:
  friend class RoutineRunner;
  explicit Routine(std::coroutine_handle<promise_type> handle) : handle_(handle) {}
  std::coroutine_handle<promise_type> handle_;
};

// A started routine, for whoever wants to stop it or wait for it. Stopping it stops what it waits for.
class RoutineHandle {
 public:
  RoutineHandle() = default;
  bool running() const { return run_ && !run_->finished && !run_->stopped; }
  void stop();

  // Waiting for a started routine ends when it ends or is stopped; its error arrives here.
  auto operator co_await() const;

 private:
  friend class RoutineRunner;
  explicit RoutineHandle(std::shared_ptr<RoutineRun> run) : run_(std::move(run)) {}
  std::shared_ptr<RoutineRun> run_;
};

// --- what a routine can wait for

namespace detail {
struct Wait {
  RoutineRun::Phase phase = RoutineRun::Phase::frame;
  double seconds = 0;
  std::function<bool()> ready;

  bool await_ready() const { return false; }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> waiting) {
    suspend(*waiting.promise().run, waiting);
  }
  void await_resume() const {}

 private:
  void suspend(RoutineRun& run, std::coroutine_handle<> waiting);
};
}  // namespace detail

inline detail::Wait nextFrame() { return {}; }
inline detail::Wait endOfFrame() { return {.phase = RoutineRun::Phase::endOfFrame, .ready = {}}; }
// Zero still waits for the next frame.
inline detail::Wait seconds(double duration) { return {.seconds = duration, .ready = {}}; }
// Asked once a frame, the first time in the next one.
inline detail::Wait until(std::function<bool()> condition) { return {.ready = std::move(condition)}; }

// Keeps a long job from holding up a frame. Awaited after each piece of work, it lets the routine go on at
// once until the time is used up, and then in the next frame. Where the calendar is simulated nobody waits
// for a frame, and all is done in one, however fast the machine is:
//
//   WorkBudget budget;
//   for (const Item& item : items) {
//     addRow(item);
//     co_await budget;
//   }
class WorkBudget {
 public:
  using Clock = std::chrono::steady_clock;
  explicit WorkBudget(Clock::duration time = std::chrono::milliseconds(16)) : time_(time) {}
  bool hasTime() const;

  auto operator co_await() {
    struct Awaiter : detail::Wait {
      WorkBudget& budget;
      bool await_ready() const { return budget.hasTime(); }
      void await_resume() const {
        if (!await_ready()) budget.start_ = Clock::now();
      }
    };
    return Awaiter{{}, *this};
  }

 private:
  Clock::duration time_;
  Clock::time_point start_ = Clock::now();
};

inline auto RoutineHandle::operator co_await() const {
  struct Awaiter : detail::Wait {
    std::shared_ptr<RoutineRun> awaited;
    bool await_ready() const { return !awaited || awaited->finished || awaited->stopped; }
    void await_resume() const {
      if (awaited && awaited->error) std::rethrow_exception(awaited->error);
    }
  };
  Awaiter awaiter;
  awaiter.awaited = run_;
  awaiter.ready = [run = run_] { return run->finished || run->stopped; };
  return awaiter;
}

// Runs the routines of one engine, in the order in which they were started.
class RoutineRunner {
 public:
  RoutineRunner() = default;
  RoutineRunner(const RoutineRunner&) = delete;
  ~RoutineRunner();

  // Runs it up to its first wait. Without an owner it outlives every scene.
  RoutineHandle start(Routine<void> routine, Component* owner = nullptr);
  void stopAllOf(const Component& owner);

  // A frame begins; `now` is its time in seconds. What waits from now on waits for a later one.
  void begin(double now) { now_ = now, ++frame_; }
  // Goes on with all whose wait is over.
  void step();
  void stepEndOfFrame();

  std::size_t count() const { return runs_.size(); }

 private:
  friend class RoutineHandle;
  friend struct detail::Wait;

  // When a waiting routine is next due stands beside its handle, so that a frame passes over a thousand of
  // them without touching one.
  struct Entry {
    explicit Entry(std::shared_ptr<RoutineRun> started) : run(std::move(started)) { update(); }
    void update() { phase = run->phase, notBefore = run->notBefore, wakeTime = run->wakeTime; }

    std::shared_ptr<RoutineRun> run;
    double wakeTime;
    long notBefore;
    RoutineRun::Phase phase;
  };

  void stepPhase(RoutineRun::Phase phase);
  bool isReady(RoutineRun& run);
  void resume(RoutineRun& run);
  void stop(RoutineRun& run);

  std::vector<Entry> runs_;
  bool anyEnded_ = false;
  double now_ = 0;
  long frame_ = 0;
};

}  // namespace quav
