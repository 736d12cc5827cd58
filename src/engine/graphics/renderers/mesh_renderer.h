#pragma once

#include "engine/graphics/mesh.h"
#include "engine/graphics/renderers/renderer.h"

namespace quav {

// Shows a mesh, one material for each submesh.
class MeshRenderer : public Renderer {
 public:
  static void describe(TypeBuilder<MeshRenderer>& type);

  std::shared_ptr<Mesh> mesh;

  Bounds bounds() const override;
  void OnDraw(RenderQueue& queue) override;
};

}  // namespace quav
