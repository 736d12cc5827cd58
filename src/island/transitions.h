#pragma once

#include <functional>

#include "engine/math.h"
#include "engine/scene/routine.h"

namespace quav {

class Scene;

// Covers the screen while the world behind it changes. Make one, say what happens meanwhile, and start it:
//
//   IslandTransition{.OnScreenObscured = [] { ... }, .OnTransitionComplete = [] { ... }}.start(scene);
//
// Whatever fails meanwhile, the cover goes, and the end is told.

// Fades to a colour and back.
struct FadeTransition {
  double duration = 1;  // of each half
  Color fadeToColor{0, 0, 0, 1};
  std::function<Routine<>()> loadRoutine{};  // runs while nothing can be seen
  std::function<void()> OnTransitionStarted{}, OnScreenObscured{}, OnTransitionComplete{};

  void start(Scene& scene) const;
};

// The last frame stays until the new island is there, and dissolves in a ripple.
struct IslandTransition {
  double duration = 3;
  std::function<bool()> isReady{};  // at once when unset
  std::function<void()> OnScreenObscured{}, OnTransitionComplete{};

  void start(Scene& scene) const;
};

}  // namespace quav
