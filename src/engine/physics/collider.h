#pragma once

#include <optional>
#include <vector>

#include "engine/math.h"
#include "engine/scene/component.h"

namespace quav {

// A shape that rays can meet. It goes wherever its object goes; a disabled or hidden one is not met.
class Collider : public Component {
 public:
  static void describe(TypeBuilder<Collider>& type);

  // How far along the ray it is met, if nearer than `length`; 0 when the ray starts inside.
  std::optional<float> distanceAlong(const Ray& ray, float length) const;

  Bounds worldBounds() const;

  void OnActivated() override;
  void OnDeactivated() override;

 protected:
  // In the object's own space, where `ray.direction` may have any length and distances count in lengths of
  // it.
  virtual Bounds localBounds() const = 0;
  virtual std::optional<float> distanceInside(const Ray& ray, float length) const = 0;

 private:
  struct Place {
    unsigned version = 0;
    Mat4 toLocal{0};
    bool flat = false;  // squeezed to nothing, so that no ray can meet it
  };
  const Place& place() const;

  mutable Place place_;
};

class BoxCollider final : public Collider {
 public:
  static void describe(TypeBuilder<BoxCollider>& type);

  const Vec3& center() const { return center_; }
  const Vec3& size() const { return size_; }
  void setCenter(Vec3 center) { center_ = center; }
  void setSize(Vec3 size) { size_ = size; }

 private:
  Bounds localBounds() const override {
    return {center_ - glm::abs(size_) * 0.5f, center_ + glm::abs(size_) * 0.5f};
  }
  std::optional<float> distanceInside(const Ray& ray, float length) const override;

  Vec3 center_{0}, size_{1};
};

// Triangles, met from both sides: the ground of an island.
class MeshCollider final : public Collider {
 public:
  static void describe(TypeBuilder<MeshCollider>& type);

  // Three indices into the points for each triangle. Throws when one names no point.
  void setTriangles(std::vector<Vec3> points, std::vector<int> triangles);

  void OnCreated() override;

 private:
  Bounds localBounds() const override { return bounds_; }
  std::optional<float> distanceInside(const Ray& ray, float length) const override;

  std::vector<Vec3> points_;
  std::vector<int> triangles_;
  Bounds bounds_;
};

}  // namespace quav
