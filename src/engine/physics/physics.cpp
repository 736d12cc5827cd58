#include "engine/physics/physics.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/scene_object.h"

namespace quav {

std::vector<RayHit> Physics::castAll(const Ray& ray, RayLimits limits) const {
  static constexpr int ignored = layerNamed("Ignore Ray Casts");
  std::vector<RayHit> hits;
  if (!std::isfinite(glm::dot(ray.origin, ray.direction))) return hits;
  for (Collider* collider : active_) {
    const SceneObject& object = collider->object();
    if (!limits.layers.has(object.layer()) || object.layer() == ignored) continue;
    const auto distance = collider->distanceAlong(ray, limits.length);
    if (!distance || object.isLeaving()) continue;
    hits.push_back({collider, ray.at(*distance), *distance});
  }
  return hits;
}

std::optional<RayHit> Physics::cast(const Ray& ray, RayLimits limits) const {
  const auto hits = castAll(ray, limits);
  const auto nearest = std::ranges::min_element(hits, {}, &RayHit::distance);
  return nearest == hits.end() ? std::nullopt : std::optional(*nearest);
}

std::optional<float> distanceToPlane(const Ray& ray, Vec3 point, Vec3 normal) {
  const float towards = glm::dot(ray.direction, normal);
  if (towards == 0) return {};
  const float distance = glm::dot(point - ray.origin, normal) / towards;
  if (!std::isfinite(distance) || distance < 0) return {};
  return distance;
}

}  // namespace quav
