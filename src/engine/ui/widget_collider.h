#pragma once

#include "engine/physics/collider.h"

namespace quav {

// Covers the widget on its object, however that changes, so that it can be touched.
class WidgetCollider final : public Collider {
 public:
  static void describe(TypeBuilder<WidgetCollider>& type);

 private:
  Bounds localBounds() const override;
  std::optional<float> distanceInside(const Ray& ray, float length) const override;
};

}  // namespace quav
