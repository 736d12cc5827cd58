#include "media/picking/mesh_renderer_touchable.h"

#include "base/log.h"
#include "engine/scene/template.h"
#include "media/picking/select_per_pixel_manager.h"

namespace quav {

void MeshRendererTouchable::describe(TypeBuilder<MeshRendererTouchable>& type) {
  type.base<Component>();
  type.fields<&MeshRendererTouchable::meshRenderer>();
  type.operation("OnSelect", &MeshRendererTouchable::OnSelect);
}

void MeshRendererTouchable::OnSelect() { Log::info("Object selected!"); }

void MeshRendererTouchable::OnStarted() {
  if (!meshRenderer) meshRenderer = object().get<MeshRenderer>();
  pickId_ = PickIDGenerator::GenerateIDForObject(&object());
  if (auto* manager = SelectPerPixelManager::Instance()) {
    manager->OnPickRenderStart.subscribe(this, &MeshRendererTouchable::OnPickRenderStart);
    manager->OnPickRenderEnd.subscribe(this, &MeshRendererTouchable::OnPickRenderEnd);
  }
}

void MeshRendererTouchable::OnPickRenderStart() {
  if (meshRenderer) meshRenderer->properties.set("_PickColor", PickIDGenerator::renderid_2_color(*pickId_));
}

void MeshRendererTouchable::OnPickRenderEnd() {
  if (meshRenderer) meshRenderer->properties.clear();
}

}  // namespace quav
