#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <vector>

#include "base/ref.h"
#include "engine/math.h"
#include "engine/scene/active_list.h"
#include "engine/scene/routine.h"
#include "engine/tween/curve.h"

namespace quav {

class AttachedTween;
class Engine;
class SceneObject;
class SpriteRenderer;
class Tweens;
class Widget;

enum class PlayStyle { once, loop, pingPong };
constexpr auto enumNames(PlayStyle) { return std::array{"once", "loop", "pingPong"}; }

struct TweenOptions {
  double duration = 0;
  Curve curve{};
  double delay = 0;
  PlayStyle style = PlayStyle::once;
  int rounds = 0;  // of a style that repeats, a round being one way from end to end; 0 is for ever
  std::optional<bool> ignoreTimeScale{};  // what `Tweens` says when unset
  std::function<void()> onStarted{};      // after the delay
  std::function<void()> onUpdated{};
  std::function<void()> onCompleted{};
};

// Something that a tween can read and set for as long as its owner lives.
template <class T>
struct TweenTarget {
  const Tracked& owner;
  std::function<T()> get;
  std::function<void(T)> set;
};
TweenTarget<Vec3> positionOf(SceneObject& object);  // relative to the parent
TweenTarget<Vec3> scaleOf(SceneObject& object);
TweenTarget<float> alphaOf(Widget& widget);
TweenTarget<float> alphaOf(SpriteRenderer& sprite);

// Trembling about where the target stands.
struct Shake {
  Vec3 strength{1};        // the furthest that it gets on each axis
  double vibrato = 10;     // swings a second
  double randomness = 90;  // degrees by which a swing may miss the way straight back
  bool fadeOut = true;
};

// A push from which the target swings back like a spring.
struct Punch {
  Vec3 strength{1};
  double vibrato = 10;    // swings a second
  double elasticity = 1;  // how far it swings to the other side, 1 being as far as the push
};

// A started tween, for whoever wants to end it or wait for it. It goes on without its handle.
class TweenHandle {
 public:
  struct State;

  TweenHandle() = default;
  bool running() const;

  void kill();      // stays where it is and reports nothing
  void complete();  // goes to its end at once and reports it
  // Begins again with its delay, from the value at which it first began, also when it was over.
  void restart();

  // Waiting ends when the tween does, however that comes.
  auto operator co_await() const;

 private:
  friend class Tweens;
  explicit TweenHandle(std::shared_ptr<State> state) : state_(std::move(state)) {}
  std::shared_ptr<State> state_;
};

// Values that move by themselves. A tween ends with its owner, silently. Nothing is read, set or called
// inside the call that starts it, but later in the frame:
//
//   tweens.to(positionOf(card), {0, 120, 0}, {.duration = 0.35, .curve = Ease::quadOut});
//   tweens.between(*this, coinsBefore, coins, [this](std::int64_t now) { show(now); }, {.duration = 1});
class Tweens {
 public:
  explicit Tweens(Engine& engine) : engine_(engine) {}
  Tweens(const Tweens&) = delete;
  ~Tweens();

  // From where the target is when the tween begins, after the delay.
  template <class T>
  TweenHandle to(TweenTarget<T> target, std::type_identity_t<T> to, TweenOptions options);
  // From one value to another: numbers, vectors, colours.
  template <class T>
  TweenHandle between(const Tracked& owner, T from, std::type_identity_t<T> to,
                      std::type_identity_t<std::function<void(T)>> set, TweenOptions options);
  // Both end where they began. The same calls in the same frames shake the same way.
  TweenHandle shake(TweenTarget<Vec3> target, Shake shake, TweenOptions options);
  TweenHandle punch(TweenTarget<Vec3> target, Punch punch, TweenOptions options);

  // What all others are made of: `begin` is called after the delay and gives what shows the tween at a
  // factor, 0 being its start and 1 its end.
  using Show = std::function<void(double factor)>;
  TweenHandle start(const Tracked& owner, std::function<Show()> begin, TweenOptions options);

  // All tweens of that owner, which is the object for its place and the component for anything else.
  void killAll(const Tracked& owner);
  void completeAll(const Tracked& owner);

  // Whether tweens that do not say so themselves go on while the game is slowed down or paused.
  void setIgnoreTimeScale(bool ignore) { ignoreTimeScale_ = ignore; }

  void step();

 private:
  friend class AttachedTween;
  friend class TweenHandle;
  using State = TweenHandle::State;

  void advance(State& tween);
  static void show(State& tween, double factor);
  static void finish(State& tween);
  TweenHandle swing(TweenTarget<Vec3> target, std::vector<Vec3> offsets, TweenOptions options);

  Engine& engine_;
  std::vector<std::shared_ptr<State>> running_;
  ActiveList<AttachedTween> attached_;
  unsigned shakes_ = 0;  // seeds the next one
  bool ignoreTimeScale_ = false;
};

// ------------------------------------------------------------------------------------------------------------

// The value that far on the way; a factor outside 0 to 1 goes past the ends.
std::int64_t interpolate(std::int64_t from, std::int64_t to, double factor);
int interpolate(int from, int to, double factor);
IVec2 interpolate(IVec2 from, IVec2 to, double factor);
inline double interpolate(double from, double to, double factor) { return from + (to - from) * factor; }
template <class T>
T interpolate(const T& from, const T& to, double factor) {
  return from + (to - from) * static_cast<float>(factor);
}

template <class T>
TweenHandle Tweens::between(const Tracked& owner, T from, std::type_identity_t<T> to,
                            std::type_identity_t<std::function<void(T)>> set, TweenOptions options) {
  return this->to(TweenTarget<T>{owner, [from] { return from; }, std::move(set)}, to, std::move(options));
}

template <class T>
TweenHandle Tweens::to(TweenTarget<T> target, std::type_identity_t<T> to, TweenOptions options) {
  auto begin = [get = std::move(target.get), set = std::move(target.set), to]() -> Show {
    return [set, from = get(), to](double factor) {
      // The end itself, not what rounding makes of it.
      set(factor == 1 ? to : interpolate(from, to, factor));
    };
  };
  return start(target.owner, std::move(begin), std::move(options));
}

inline auto TweenHandle::operator co_await() const {
  struct Awaiter : detail::Wait {
    bool over;
    bool await_ready() const { return over; }
  };
  Awaiter awaiter;
  awaiter.over = !running();
  awaiter.ready = [tween = *this] { return !tween.running(); };
  return awaiter;
}

}  // namespace quav
