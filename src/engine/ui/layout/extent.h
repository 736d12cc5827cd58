#pragma once

#include <limits>

#include "engine/math.h"

namespace quav {

// The upright rectangle around some points.
class Extent {
 public:
  void include(Vec2 point) { low_ = glm::min(low_, point), high_ = glm::max(high_, point); }
  // The corners of a rectangle that was moved or turned.
  void include(const Rect& rect, const Mat4& place) {
    for (const Vec2 corner : {Vec2(rect.x, rect.y), Vec2(rect.right(), rect.y),
                              Vec2(rect.right(), rect.top()), Vec2(rect.x, rect.top())}) {
      include(Vec2(place * Vec4(corner, 0, 1)));
    }
  }

  bool empty() const { return low_.x > high_.x; }
  Vec2 low() const { return low_; }
  Vec2 high() const { return high_; }
  Rect rect() const { return empty() ? Rect{} : Rect{low_.x, low_.y, high_.x - low_.x, high_.y - low_.y}; }

 private:
  Vec2 low_{std::numeric_limits<float>::max()}, high_{std::numeric_limits<float>::lowest()};
};

}  // namespace quav
