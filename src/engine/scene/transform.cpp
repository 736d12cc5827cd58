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

// Also when it is no number.
bool isFlat(const Mat4& place) { return !(std::abs(glm::determinant(place)) > 0); }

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
  if (parent_ && isFlat(parent_->toWorld())) return;  // no number here would bring it there
  setPosition(parent_ ? parent_->pointToLocal(position) : position);
}
void Transform::setWorldRotation(Quat rotation) {
  setRotation(parent_ ? glm::inverse(parent_->worldRotation()) * rotation : rotation);
}

Vec3 Transform::pointToLocal(Vec3 world) const { return Vec3(glm::inverse(toWorld()) * Vec4(world, 1)); }

// The nearest that stands above both or is one of them, or none.
const Transform* Transform::shared(const Transform* a, const Transform* b) {
  for (; a; a = a->parent_) {
    for (const Transform* at = b; at; at = at->parent_) {
      if (at == a) return a;
    }
  }
  return nullptr;
}

// From this space into that of one above it; into the world when it is none.
Mat4 Transform::below(const Transform* above) const {
  Mat4 place(1);
  for (const Transform* at = this; at != above; at = at->parent_) {
    place = placeOf(at->position_, at->rotation_, at->scale_) * place;
  }
  return place;
}

Mat4 Transform::toSpaceOf(const Transform& other) const {
  const Transform* above = shared(this, &other);
  return above == &other ? below(above) : glm::inverse(other.below(above)) * below(above);
}

void Transform::setParent(const Transform* parent, bool keepsPlace) {
  const Transform* above = shared(parent_, parent);
  const Mat4 parentPlace = parent ? parent->below(above) : Mat4(1);
  if (keepsPlace && !isFlat(parentPlace)) {
    position_ = Vec3(glm::inverse(parentPlace) * below(above)[3]);
    for (const Transform* at = parent_; at != above; at = at->parent_) {
      rotation_ = at->rotation_ * rotation_, scale_ *= at->scale_;
    }
    Quat turn(1, 0, 0, 0);
    for (const Transform* at = parent; at != above; at = at->parent_)
      turn = at->rotation_ * turn, scale_ /= at->scale_;
    rotation_ = glm::inverse(turn) * rotation_;
  }
  parent_ = parent;
  changed();
}

void Transform::setUp(Vec3 direction) {
  setWorldRotation(shortestTurn(up(), glm::normalize(direction)) * worldRotation());
}

}  // namespace quav
