#include "island/transitions.h"

#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/renderers/screen_transition.h"

namespace quav {
namespace {

void call(const std::function<void()>& handler) {
  if (handler) handler();
}

Routine<> fade(ScreenTransition& cover, FadeTransition transition) {
  call(transition.OnTransitionStarted);
  cover.material().set("_Color", transition.fadeToColor);
  cover.clearPicture();
  co_await cover.progress(transition.duration);
  call(transition.OnScreenObscured);
  if (transition.loadRoutine) co_await transition.loadRoutine();
  co_await cover.progress(transition.duration, ScreenTransition::Direction::back);
}

Routine<> ripple(ScreenTransition& cover, IslandTransition transition) {
  call(transition.OnScreenObscured);
  if (transition.isReady) {
    const auto hurry = cover.engine().graphics().hurry(1);  // nothing moves
    co_await until(transition.isReady);
  }
  co_await cover.progress(transition.duration);
}

}  // namespace

void FadeTransition::start(Scene& scene) const {
  ScreenTransition::start(
      scene, "FadeTransition",
      [transition = *this](ScreenTransition& cover) { return fade(cover, transition); },
      OnTransitionComplete);
}

void IslandTransition::start(Scene& scene) const {
  ScreenTransition::start(
      scene, "IslandTransitionRipple",
      [transition = *this](ScreenTransition& cover) { return ripple(cover, transition); },
      OnTransitionComplete);
}

}  // namespace quav
