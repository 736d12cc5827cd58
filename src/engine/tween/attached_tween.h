#pragma once

#include "base/event.h"
#include "engine/math.h"
#include "engine/scene/component.h"
#include "engine/tween/tweens.h"

namespace quav {

// A tween that stands on an object as a component and can be played to and fro. It runs while it is enabled,
// and switches itself off when it arrives.
class AttachedTween : public Component {
 public:
  static void describe(TypeBuilder<AttachedTween>& type);

  double duration = 1;
  double delay = 0;  // whenever it sets out from a standstill
  Curve curve;
  PlayStyle style = PlayStyle::once;
  bool ignoreTimeScale = false;

  // Raised on arrival at either end. Playing towards an end at which it already stands arrives too, in a
  // later frame, and only the last of several plays counts: a window closed and opened in one go reports the
  // opening.
  Event<> onFinished;
  // The same for one arrival only; the subscribers wait through any number of restarts.
  Event<> onFinishedOnce;

  // From where it stands.
  void playForward() { play(true); }
  void playBackward() { play(false); }
  void playFromStart() {
    resetToStart();
    playForward();
  }
  void play(bool forward);
  bool isForward() const { return forward_; }

  // How much of the way is done: 0 is the start, 1 the end. Setting it shows it at once.
  double factor() const { return factor_; }
  void setFactor(double factor);
  void resetToStart() { setFactor(0); }

  void OnActivated() override;
  void OnDeactivated() override;

 protected:
  virtual void show(double factor) = 0;

 private:
  friend class Tweens;
  void advance();
  void move(double way);

  double factor_ = 0;
  bool forward_ = true;
  double waited_ = 0;      // of the delay
  long playedFrame_ = -1;  // in which it was last told to play
};

// An attached tween between two values, which may change while it runs.
template <class T>
class AttachedTweenOf : public AttachedTween {
 public:
  static void describe(TypeBuilder<AttachedTweenOf>& type) {
    type.template base<AttachedTween>();
    type.field("from", &AttachedTweenOf::from);
    type.field("to", &AttachedTweenOf::to);
  }

  T from{}, to{};

 protected:
  virtual void set(const T& value) = 0;
  void show(double factor) final { set(factor == 1 ? to : interpolate(from, to, factor)); }
};

class TweenPosition final : public AttachedTweenOf<Vec3> {
 public:
  static void describe(TypeBuilder<TweenPosition>& type);
  bool world = false;  // the ends are places in the world, not relative to the parent

 private:
  void set(const Vec3& position) override;
};

class TweenScale final : public AttachedTweenOf<Vec3> {
 public:
  static void describe(TypeBuilder<TweenScale>& type);

 private:
  void set(const Vec3& scale) override;
};

// Turns about x, y and z, in degrees; more than a full turn is possible.
class TweenRotation final : public AttachedTweenOf<Vec3> {
 public:
  static void describe(TypeBuilder<TweenRotation>& type);

 private:
  void set(const Vec3& angles) override;
};

// These act on the widget of their object, or on its sprite in the world.
class TweenAlpha final : public AttachedTweenOf<float> {
 public:
  static void describe(TypeBuilder<TweenAlpha>& type);

 private:
  void set(const float& alpha) override;
};

class TweenColor final : public AttachedTweenOf<Color> {
 public:
  static void describe(TypeBuilder<TweenColor>& type);

 private:
  void set(const Color& color) override;
};

// Width and height of the widget.
class TweenSize final : public AttachedTweenOf<IVec2> {
 public:
  static void describe(TypeBuilder<TweenSize>& type);

 private:
  void set(const IVec2& size) override;
};

}  // namespace quav
