#pragma once

#include "base/type.h"
#include "engine/math.h"

namespace quav {

// Where an object stands: its place relative to its parent, and from that its place in the world.
class Transform {
 public:
  static void describe(TypeBuilder<Transform>& type);

  const Vec3& position() const { return position_; }
  const Quat& rotation() const { return rotation_; }
  const Vec3& scale() const { return scale_; }
  void setPosition(Vec3 position) { position_ = position, changed(); }
  void setRotation(Quat rotation) { rotation_ = rotation, changed(); }
  void setScale(Vec3 scale) { scale_ = scale, changed(); }

  // Turns about x, then y, then z, in degrees.
  Vec3 angles() const;
  void setAngles(Vec3 degrees);

  const Mat4& toWorld() const;  // from this object's space into the world
  Vec3 worldPosition() const { return Vec3(toWorld()[3]); }
  Quat worldRotation() const;
  Vec3 worldScale() const;               // exact while no turned parent is scaled unevenly
  void setWorldPosition(Vec3 position);  // does nothing below a parent that is squeezed to nothing
  void setWorldRotation(Quat rotation);

  Vec3 pointToWorld(Vec3 local) const { return Vec3(toWorld() * Vec4(local, 1)); }
  Vec3 pointToLocal(Vec3 world) const;
  Mat4 toParent() const { return below(parent_); }
  // From this object's space into that of another. Only what lies between the two counts: both may stand in a
  // window that is still squeezed to nothing because it is about to open.
  Mat4 toSpaceOf(const Transform& other) const;

  // The world's directions of this object's axes. Objects look along their own z.
  Vec3 right() const { return worldRotation() * Vec3(1, 0, 0); }
  Vec3 up() const { return worldRotation() * Vec3(0, 1, 0); }
  Vec3 forward() const { return worldRotation() * Vec3(0, 0, 1); }
  // Turns the object the shortest way until its up points there.
  void setUp(Vec3 direction);

  // Grows with every change of the place in the world, so that others can keep what they worked out from it.
  unsigned version() const;

 private:
  friend class Scene;
  friend class SceneObject;
  void changed() { ++ownVersion_; }
  void refresh() const;
  static const Transform* shared(const Transform* a, const Transform* b);
  Mat4 below(const Transform* above) const;
  void setParent(const Transform* parent, bool keepsPlace);

  Vec3 position_{0};
  Quat rotation_{1, 0, 0, 0};
  Vec3 scale_{1};
  const Transform* parent_ = nullptr;

  unsigned ownVersion_ = 1;
  mutable unsigned seenOwn_ = 0, seenParent_ = 0, version_ = 0;
  mutable Mat4 toWorld_{1};
};

}  // namespace quav
