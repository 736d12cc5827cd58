#pragma once

#include "engine/math.h"

namespace quav {

// Goes to a value like something heavy on a soft spring: it arrives in about the given time and never swings
// past. Keep one for each value that moves so.
template <class T>
class Damped {
 public:
  T step(T current, T target, float smoothTime, float delta) {
    const float omega = 2 / std::max(smoothTime, 1e-4f), x = omega * delta;
    const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    const T change = current - target;
    const T push = (velocity_ + change * omega) * delta;
    velocity_ = (velocity_ - push * omega) * decay;
    const T result = target + (change + push) * decay;
    if (!isPast(target - current, result - target)) return result;
    velocity_ = T{};
    return target;
  }
  void rest() { velocity_ = T{}; }

 private:
  static bool isPast(float way, float rest) { return way * rest > 0; }
  static bool isPast(Vec3 way, Vec3 rest) { return glm::dot(way, rest) > 0; }

  T velocity_{};
};

}  // namespace quav
