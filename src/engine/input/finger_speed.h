#pragma once

#include <algorithm>
#include <cmath>

#include "engine/math.h"

namespace quav {

// Follows how fast a finger moves something, in units a second. Of what it was before, each thirtieth of a
// second leaves the part `left`: gestures were tuned at 30 frames a second, and feel the same at every rate.
template <class Vector>
void followFinger(Vector& speed, const Vector& way, float left, float delta) {
  const float steps = 30 * delta;
  if (steps <= 0) return;
  // A shorter frame counts for its part of that time at the most, as a finger moves by jumps.
  speed = glm::mix(way / delta, speed, std::max(std::pow(left, steps), 1 - steps));
}

}  // namespace quav
