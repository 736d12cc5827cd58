#pragma once

#include "engine/graphics/renderers/mesh_renderer.h"
#include "media/picking/pick_id_generator.h"

namespace quav {

// Lets the mesh on its object be picked.
class MeshRendererTouchable : public Component {
 public:
  static void describe(TypeBuilder<MeshRendererTouchable>& type);

  Ref<MeshRenderer> meshRenderer;  // the object's own unless set

  void OnSelect();  // for content to call

  void OnStarted() override;

 private:
  void OnPickRenderStart();
  void OnPickRenderEnd();

  PickId pickId_;
};

}  // namespace quav
