#include "engine/scene/transform.h"

namespace quav {
namespace {

Mat4 placeOf(Vec3 position, Quat rotation, Vec3 scale) {
  Mat4 place = glm::mat4_cast(rotation);
  place[0] *= scale.x, place[1] *= scale.y, place[2] *= scale.z;
  place[3] = Vec4(position, 1);
  return place;
}

Quat shortestTurn(Vec3 from, Vec3 to) {
  const float cosine = glm::dot(from, to);
  if (cosine > 0.99999f) return Quat(1, 0, 0, 0);
  if (cosine < -0.99999f) {  // half a turn about any axis across
    const Vec3 across = std::abs(from.x) < 0.9f ? Vec3(1, 0, 0) : Vec3(0, 1, 0);
    return glm::angleAxis(glm::pi<float>(), glm::normalize(glm::cross(from, across)));
  }
  return glm::normalize(Quat(1 + cosine, glm::cross(from, to)));
}

}  // namespace

void Transform::describe(TypeBuilder<Transform>& type) {
  type.field("position", &Transform::position, &Transform::setPosition);
  type.field("angles", &Transform::angles, &Transform::setAngles);
  type.field("scale", &Transform::scale, &Transform::setScale);
}

void Transform::refresh() const {
  const unsigned parentVersion = parent_ ? parent_->version() : 0;
  if (seenOwn_ == ownVersion_ && seenParent_ == parentVersion) return;
  toWorld_ = placeOf(position_, rotation_, scale_);
  if (parent_) toWorld_ = parent_->toWorld_ * toWorld_;
  seenOwn_ = ownVersion_;
  seenParent_ = parentVersion;
  ++version_;
}

unsigned Transform::version() const {
  refresh();
  return version_;
}

const Mat4& Transform::toWorld() const {
  refresh();
  return toWorld_;
}

Vec3 Transform::angles() const { return glm::degrees(glm::eulerAngles(rotation_)); }
void Transform::setAngles(Vec3 degrees) { setRotation(Quat(glm::radians(degrees))); }

Quat Transform::worldRotation() const { return parent_ ? parent_->worldRotation() * rotation_ : rotation_; }
Vec3 Transform::worldScale() const { return parent_ ? parent_->worldScale() * scale_ : scale_; }

void Transform::setWorldPosition(Vec3 position) {
  setPosition(parent_ ? parent_->pointToLocal(position) : position);
}
void Transform::setWorldRotation(Quat rotation) {
  setRotation(parent_ ? glm::inverse(parent_->worldRotation()) * rotation : rotation);
}

Vec3 Transform::pointToLocal(Vec3 world) const { return Vec3(glm::inverse(toWorld()) * Vec4(world, 1)); }

void Transform::setUp(Vec3 direction) {
  setWorldRotation(shortestTurn(up(), glm::normalize(direction)) * worldRotation());
}
void Transform::setForward(Vec3 direction) {
  setWorldRotation(shortestTurn(forward(), glm::normalize(direction)) * worldRotation());
}

}  // namespace quav
