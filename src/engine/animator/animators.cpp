#include "engine/animator/animators.h"

#include "base/log.h"
#include "engine/animator/animator.h"

namespace quav {

void Animators::step() {
  active_.each([](Animator& animator) { animator.step(); });
}

void Animators::report(const std::string& problem) {
  if (reported_.insert(problem).second) Log::warning("{}", problem);
}

}  // namespace quav
