#include "engine/graphics/mesh.h"

namespace quav {

void Mesh::refreshBounds() {
  if (vertices.empty()) return void(bounds = {});
  bounds = {vertices.front().position, vertices.front().position};
  for (const Vertex& vertex : vertices) {
    bounds.min = glm::min(bounds.min, vertex.position);
    bounds.max = glm::max(bounds.max, vertex.position);
  }
}

void Mesh::releaseContent() {
  vertices.clear();
  submeshes.clear();
  bounds = {};
}

}  // namespace quav
