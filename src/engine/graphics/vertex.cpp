#include "engine/graphics/vertex.h"

namespace quav {

Bounds Bounds::transformed(const Mat4& matrix) const {
  const Vec3 middle = Vec3(matrix * Vec4(center(), 1));
  const Vec3 half = size() * 0.5f;
  const Vec3 reach = glm::abs(Vec3(matrix[0])) * half.x + glm::abs(Vec3(matrix[1])) * half.y +
                     glm::abs(Vec3(matrix[2])) * half.z;
  return {middle - reach, middle + reach};
}

}  // namespace quav
