#pragma once

#include <limits>
#include <optional>
#include <vector>

#include "engine/graphics/layers.h"
#include "engine/math.h"
#include "engine/physics/collider.h"

namespace quav {

class Engine;
class SceneObject;

struct RayHit {
  Collider* collider;  // until the end of the frame
  Vec3 point;
  float distance;

  SceneObject& object() const { return collider->object(); }
};

// Which layers a ray meets, and how far it goes. Nothing on the layer "Ignore Ray Casts" is ever met.
struct RayLimits {
  LayerMask layers{};
  float length = std::numeric_limits<float>::infinity();
};

// Finds what a ray meets. A collider counts from the moment it is active, wherever its object stands now.
class Physics {
 public:
  explicit Physics(Engine&) {}

  // The nearest; of equally near ones the one that was active first.
  std::optional<RayHit> cast(const Ray& ray, RayLimits limits = {}) const;
  // All, in no useful order.
  std::vector<RayHit> castAll(const Ray& ray, RayLimits limits = {}) const;

 private:
  friend class Collider;

  std::vector<Collider*> active_;
};

// How far along the ray it meets the plane through that point; none when it runs beside or away from it.
std::optional<float> distanceToPlane(const Ray& ray, Vec3 point, Vec3 normal);

}  // namespace quav
