#pragma once

#include <cstdint>

#include "engine/graphics/mesh_renderer.h"

namespace quav {

// Lets the mesh on its object be picked.
class MeshRendererTouchable : public Component {
 public:
  static void describe(TypeBuilder<MeshRendererTouchable>& type);

  Ref<MeshRenderer> meshRenderer;  // the object's own unless set
  std::uint32_t pickId() const { return pickId_; }

  void OnSelect();  // for content to call

  void OnStarted() override;
  void OnDestroyed() override;

 private:
  void OnPickRenderStart();
  void OnPickRenderEnd();

  std::uint32_t pickId_ = 0;
};

}  // namespace quav
