#include "engine/tween/tweens.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <random>

#include "base/containers.h"
#include "base/log.h"
#include "base/numbers.h"
#include "engine/engine.h"
#include "engine/graphics/renderers/sprite_renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/tween/attached_tween.h"
#include "engine/ui/widget.h"

namespace quav {
namespace {

template <class Call>
bool attempt(const Call& call) {
  try {
    call();
    return true;
  } catch (...) {
    Log::currentException("a tween failed");
    return false;
  }
}
void attempt(const std::function<void()>& callback) {
  if (callback) attempt([&] { callback(); });
}

}  // namespace

struct TweenHandle::State {
  Tweens* tweens;
  Liveness owner;
  TweenOptions options;
  std::function<Tweens::Show()> begin;
  Tweens::Show show{};  // since it first began
  long startFrame = 0;  // its time counts from that frame on
  double elapsed = 0;   // delay included
  bool begun = false;
  bool ended = false;

  bool runs() const { return !ended && owner.alive(); }
};

// --- handles

bool TweenHandle::running() const { return state_ && state_->runs(); }

void TweenHandle::kill() {
  if (state_) state_->ended = true;
}

void TweenHandle::complete() {
  const auto tween = state_;  // a callback may drop this handle
  if (running()) Tweens::finish(*tween);
}

void TweenHandle::restart() {
  if (!state_ || !state_->owner.alive()) return;
  auto& running = state_->tweens->running_;
  if (!contains(running, state_)) running.push_back(state_);
  state_->startFrame = state_->tweens->engine_.frameNumber();
  state_->elapsed = 0;
  state_->begun = state_->ended = false;
}

// --- running

Tweens::~Tweens() = default;

TweenHandle Tweens::start(const Tracked& owner, std::function<Show()> begin, TweenOptions options) {
  return TweenHandle(
      running_.emplace_back(std::make_shared<State>(State{.tweens = this,
                                                          .owner = owner.liveness(),
                                                          .options = std::move(options),
                                                          .begin = std::move(begin),
                                                          .startFrame = engine_.frameNumber()})));
}

void Tweens::step() {
  const std::size_t count = running_.size();
  for (std::size_t i = 0; i < count; ++i) {
    const auto tween = running_[i];  // the list may grow meanwhile
    if (tween->runs()) advance(*tween);
  }
  std::erase_if(running_, [](const auto& tween) { return !tween->runs(); });
  attached_.each([](AttachedTween& tween) { tween.advance(); });
}

void Tweens::advance(State& tween) {
  const TweenOptions& options = tween.options;
  if (tween.startFrame != engine_.frameNumber()) {
    tween.elapsed +=
        options.ignoreTimeScale.value_or(ignoreTimeScale_) ? engine_.unscaledDelta() : engine_.delta();
  }
  const double time = tween.elapsed - options.delay;
  if (time < 0) return;
  if (!tween.begun) {
    tween.begun = true;
    attempt(options.onStarted);
    if (!tween.runs()) return;
  }
  const int rounds = options.style == PlayStyle::once ? 1 : options.rounds;
  if (time >= options.duration * std::max(rounds, 1) && (rounds > 0 || options.duration <= 0))
    return finish(tween);
  const double passed = time / options.duration, factor = passed - std::floor(passed);
  const bool back = options.style == PlayStyle::pingPong && std::fmod(std::floor(passed), 2) == 1;
  show(tween, back ? 1 - factor : factor);
}

void Tweens::show(State& tween, double factor) {
  // What cannot begin is over, and nobody is left to wait for it.
  if (!tween.show && !attempt([&] { tween.show = tween.begin(); })) {
    tween.ended = true;
    return;
  }
  attempt([&] { tween.show(tween.options.curve.at(factor)); });
  attempt(tween.options.onUpdated);
}

void Tweens::finish(State& tween) {
  const TweenOptions& options = tween.options;
  const bool endsAtStart =
      options.style == PlayStyle::pingPong && options.rounds > 0 && options.rounds % 2 == 0;
  tween.ended = true;
  show(tween, endsAtStart ? 0 : 1);
  if (tween.owner.alive()) attempt(options.onCompleted);
}

void Tweens::killAll(const Tracked& owner) {
  for (const auto& tween : running_) {
    if (tween->owner == owner.liveness()) tween->ended = true;
  }
}

void Tweens::completeAll(const Tracked& owner) {
  const auto tweens = running_;
  for (const auto& tween : tweens) {
    if (tween->owner == owner.liveness()) TweenHandle(tween).complete();
  }
}

// --- shaking and punching

namespace {

std::size_t swingCount(double vibrato, double duration) {
  return static_cast<std::size_t>(std::min(1000.0, std::max(2.0, std::round(vibrato * duration))));
}

}  // namespace

// From one offset to the next, in equal times.
TweenHandle Tweens::swing(TweenTarget<Vec3> target, std::vector<Vec3> offsets, TweenOptions options) {
  auto begin = [get = std::move(target.get), set = std::move(target.set),
                offsets = std::move(offsets)]() -> Show {
    return [set, offsets, origin = get()](double factor) {
      const double last = static_cast<double>(offsets.size() - 1);
      const double place = std::min(last, std::max(0.0, factor * last));
      const auto index = static_cast<std::size_t>(place);
      if (index + 1 == offsets.size()) return set(origin + offsets.back());
      static const Curve swing = Ease::sineInOut;
      set(origin +
          interpolate(offsets[index], offsets[index + 1], swing.at(place - static_cast<double>(index))));
    };
  };
  return start(target.owner, std::move(begin), std::move(options));
}

TweenHandle Tweens::shake(TweenTarget<Vec3> target, Shake shake, TweenOptions options) {
  std::mt19937 random(++shakes_);
  const auto next = [&] { return static_cast<float>(random() / 2147483648.0 - 1); };  // -1 to 1
  const Vec3 axes = glm::notEqual(shake.strength, Vec3(0));
  const auto unit = [](Vec3 vector) {
    const float length = glm::length(vector);
    return length > 0.01f ? vector / length : Vec3(0);
  };
  const auto anywhere = [&] {
    const float x = next(), y = next(), z = next();
    return unit(axes * Vec3(x, y, z));
  };

  Vec3 direction = anywhere();
  std::vector<Vec3> offsets{Vec3(0)};
  const std::size_t count = swingCount(shake.vibrato, options.duration);
  for (std::size_t i = 0; i + 1 < count; ++i) {
    const float fade = shake.fadeOut ? 1 - static_cast<float>(i) / static_cast<float>(count) : 1;
    offsets.push_back(direction * shake.strength * fade);
    const Vec3 candidate = anywhere();
    const Vec3 aside = unit(candidate - direction * glm::dot(candidate, direction));
    const float turn = next() * static_cast<float>(glm::radians(shake.randomness));
    direction = -unit(direction * std::cos(turn) + aside * std::sin(turn));
  }
  offsets.push_back(Vec3(0));
  return swing(std::move(target), std::move(offsets), std::move(options));
}

TweenHandle Tweens::punch(TweenTarget<Vec3> target, Punch punch, TweenOptions options) {
  std::vector<Vec3> offsets{Vec3(0)};
  const std::size_t count = swingCount(punch.vibrato, options.duration);
  for (std::size_t i = 0; i + 1 < count; ++i) {
    const double fade = 1 - static_cast<double>(i) / static_cast<double>(count);
    offsets.push_back(punch.strength * static_cast<float>(i % 2 == 0 ? fade : -fade * punch.elasticity));
  }
  offsets.push_back(Vec3(0));
  return swing(std::move(target), std::move(offsets), std::move(options));
}

// --- values

std::int64_t interpolate(std::int64_t from, std::int64_t to, double factor) {
  using Limits = std::numeric_limits<std::int64_t>;
  const double way = std::round(static_cast<double>(__int128{to} - from) * factor);
  if (!(std::abs(way) < 0x1p64)) return way > 0 ? Limits::max() : Limits::min();
  const __int128 value = from + static_cast<__int128>(way);
  return static_cast<std::int64_t>(std::clamp<__int128>(value, Limits::min(), Limits::max()));
}

int interpolate(int from, int to, double factor) {
  return truncateTo<int>(std::round(interpolate(static_cast<double>(from), static_cast<double>(to), factor)));
}

IVec2 interpolate(IVec2 from, IVec2 to, double factor) {
  return {interpolate(from.x, to.x, factor), interpolate(from.y, to.y, factor)};
}

// --- targets

TweenTarget<Vec3> positionOf(SceneObject& object) {
  Transform& transform = object.transform();
  return {object, [&] { return transform.position(); },
          [&](Vec3 position) { transform.setPosition(position); }};
}

TweenTarget<Vec3> scaleOf(SceneObject& object) {
  Transform& transform = object.transform();
  return {object, [&] { return transform.scale(); }, [&](Vec3 scale) { transform.setScale(scale); }};
}

TweenTarget<float> alphaOf(Widget& widget) {
  return {widget, [&] { return widget.alpha(); }, [&](float alpha) { widget.setAlpha(alpha); }};
}
TweenTarget<float> alphaOf(SpriteRenderer& sprite) {
  return {sprite, [&] { return sprite.color.a; }, [&](float alpha) { sprite.color.a = alpha; }};
}

}  // namespace quav
