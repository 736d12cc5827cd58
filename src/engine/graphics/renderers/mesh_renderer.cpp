#include "engine/graphics/renderers/mesh_renderer.h"

#include "engine/scene/scene_object.h"

namespace quav {

void MeshRenderer::describe(TypeBuilder<MeshRenderer>& type) {
  type.base<Renderer>();
  type.fields<&MeshRenderer::mesh>();
}

Bounds MeshRenderer::bounds() const {
  return mesh ? mesh->bounds().transformed(object().transform().toWorld()) : Bounds();
}

void MeshRenderer::OnDraw(RenderQueue& queue) {
  if (!mesh || mesh->submeshes.empty()) return;
  const Mat4& place = object().transform().toWorld();
  const auto vertices =
      queue.addTriangles(mesh->vertices.size(), mesh->submeshes[0], look(queue), drawOrder(queue, place));
  std::ranges::transform(mesh->vertices, vertices.begin(), [&](Vertex vertex) {
    vertex.position = Vec3(place * Vec4(vertex.position, 1));
    return vertex;
  });
  for (std::size_t i = 1; i < mesh->submeshes.size(); ++i) {
    queue.addTriangles(mesh->submeshes[i], look(queue, i), drawOrder(queue, place));
  }
}

}  // namespace quav
