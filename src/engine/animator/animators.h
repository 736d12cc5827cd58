#pragma once

#include <set>
#include <string>

#include "engine/scene/active_list.h"

namespace quav {

class Animator;
class Engine;

// Runs all animators that are shown, once a frame.
class Animators {
 public:
  explicit Animators(Engine&) {}

  void step();

 private:
  friend class Animator;
  // What is wrong is wrong every frame, so that each line is logged only once.
  void report(const std::string& problem);

  ActiveList<Animator> active_;
  std::set<std::string> reported_;
};

}  // namespace quav
