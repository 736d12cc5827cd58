#pragma once

#include <cmath>

#include "engine/math.h"

namespace quav {

// Moves a point towards its target for one frame, fast at first and slower the nearer it is. True once it has
// arrived there exactly.
template <class Vector>
bool glide(Vector& point, const Vector& target, float strength, double delta) {
  const Vector rest = (target - point) * static_cast<float>(std::exp(-strength * delta));
  const bool arrived = glm::dot(rest, rest) < 0.01f;
  point = arrived ? target : target - rest;
  return arrived;
}

}  // namespace quav
