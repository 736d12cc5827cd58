#include "engine/physics/collider.h"

#include <algorithm>
#include <cmath>

#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene_object.h"

namespace quav {
namespace {

// Where the ray enters the box, 0 when it starts inside.
std::optional<float> enter(const Bounds& box, const Ray& ray, float length) {
  float from = 0, to = length;
  for (int axis = 0; axis < 3; ++axis) {
    const float low = box.min[axis] - ray.origin[axis], high = box.max[axis] - ray.origin[axis];
    const float step = ray.direction[axis];
    if (step == 0) {
      if (low > 0 || high < 0) return {};
      continue;
    }
    from = std::max(from, std::min(low / step, high / step));
    to = std::min(to, std::max(low / step, high / step));
  }
  return from <= to ? std::optional(from) : std::nullopt;
}

}  // namespace

// --- Collider

void Collider::describe(TypeBuilder<Collider>& type) { type.base<Component>(); }

void Collider::OnActivated() { engine().physics().active_.push_back(this); }
void Collider::OnDeactivated() { std::erase(engine().physics().active_, this); }

const Collider::Place& Collider::place() const {
  const Transform& transform = object().transform();
  if (const unsigned version = transform.version(); place_.version != version) {
    place_.version = version;
    place_.flat = !(std::abs(glm::determinant(transform.toWorld())) > 0);  // also when it is no number
    if (!place_.flat) place_.toLocal = glm::inverse(transform.toWorld());
  }
  return place_;
}

std::optional<float> Collider::distanceAlong(const Ray& ray, float length) const {
  const Place& place = this->place();
  if (place.flat) return {};
  const Ray local{Vec3(place.toLocal * Vec4(ray.origin, 1)), Vec3(place.toLocal * Vec4(ray.direction, 0))};
  return distanceInside(local, length);
}

Bounds Collider::worldBounds() const { return localBounds().transformed(object().transform().toWorld()); }

// --- BoxCollider

void BoxCollider::describe(TypeBuilder<BoxCollider>& type) {
  type.base<Collider>();
  type.fields<&BoxCollider::center_, &BoxCollider::size_>();
}

std::optional<float> BoxCollider::distanceInside(const Ray& ray, float length) const {
  return enter(localBounds(), ray, length);
}

// --- MeshCollider

void MeshCollider::describe(TypeBuilder<MeshCollider>& type) {
  type.base<Collider>();
  type.fields<&MeshCollider::points_, &MeshCollider::triangles_>();
}

void MeshCollider::OnCreated() { setTriangles(std::move(points_), std::move(triangles_)); }

void MeshCollider::setTriangles(std::vector<Vec3> points, std::vector<int> triangles) {
  points_.clear();
  triangles_.clear();
  bounds_ = {};
  const auto exists = [&](int index) { return index >= 0 && index < std::ssize(points); };
  if (triangles.size() % 3 != 0) throw ArgumentError("a triangle has three corners");
  if (!std::ranges::all_of(triangles, exists)) throw RangeError("a triangle names a point that is not there");

  points_ = std::move(points);
  triangles_ = std::move(triangles);
  if (points_.empty()) return;
  bounds_ = {points_[0], points_[0]};
  for (const Vec3& point : points_) {
    bounds_ = {glm::min(bounds_.min, point), glm::max(bounds_.max, point)};
  }
}

std::optional<float> MeshCollider::distanceInside(const Ray& ray, float length) const {
  if (!enter(bounds_, ray, length)) return {};
  std::optional<float> nearest;
  for (std::size_t i = 0; i < triangles_.size(); i += 3) {
    // The meeting point in shares (u, v) of the two sides that leave the first corner.
    const Vec3 corner = points_[triangles_[i]];
    const Vec3 side = points_[triangles_[i + 1]] - corner, other = points_[triangles_[i + 2]] - corner;
    const Vec3 across = glm::cross(ray.direction, other);
    const float determinant = glm::dot(side, across);
    if (determinant == 0) continue;
    const Vec3 offset = ray.origin - corner, turned = glm::cross(offset, side);
    const float u = glm::dot(offset, across) / determinant;
    const float v = glm::dot(ray.direction, turned) / determinant;
    const float distance = glm::dot(other, turned) / determinant;
    if (u < 0 || v < 0 || u + v > 1 || distance < 0 || distance > length) continue;
    nearest = length = distance;
  }
  return nearest;
}

}  // namespace quav
