#include "engine/graphics/mesh.h"

namespace quav {

Bounds Mesh::bounds() const {
  if (vertices.empty()) return {};
  Bounds bounds{vertices.front().position, vertices.front().position};
  for (const Vertex& vertex : vertices) {
    bounds.min = glm::min(bounds.min, vertex.position);
    bounds.max = glm::max(bounds.max, vertex.position);
  }
  return bounds;
}

void Mesh::releaseContent() {
  vertices.clear();
  submeshes.clear();
}

}  // namespace quav
