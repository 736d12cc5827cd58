#include "island/scene_object_selection.h"

#include <limits>

#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "island/entities/ui_game_entity.h"
#include "island/grid/grid.h"
#include "media/picking/select_per_pixel_manager.h"

namespace quav {

SceneObject* SceneObjectSelection::SelectAt(Scene& scene, Vec2 point, SelectionType type) {
  SceneObject *seen = nullptr, *met = nullptr;
  auto* manager = type == SelectionType::RAYCAST_ONLY ? nullptr : SelectPerPixelManager::Instance();
  if (manager) seen = manager->SelectObject(nullptr, point.x, point.y);
  if (type != SelectionType::PER_PIXEL_ONLY) {
    met = SelectViaRaycast(scene, point, LayerMask::of({"GameEntities"}));
  }
  if (!seen || !met) return seen ? seen : met;
  const Vec3 eye = Camera::main(scene)->object().transform().worldPosition();
  const auto distance = [&](const SceneObject& object) {
    return glm::distance(eye, object.transform().worldPosition());
  };
  return distance(*seen) < distance(*met) ? seen : met;
}

SceneObject* SceneObjectSelection::SelectViaRaycast(Scene& scene, Vec2 point, LayerMask layers) {
  const Camera* camera = Camera::main(scene);
  const auto hit =
      camera ? scene.engine().physics().cast(camera->screenToRay(point), {layers}) : std::nullopt;
  return hit ? &hit->object() : nullptr;
}

UIGameEntity* SceneObjectSelection::viewOf(const SceneObject* picked) {
  if (!picked) return nullptr;
  if (UIGameEntity* view = picked->getInParents<UIGameEntity>()) {
    // Who is away can still be hit, but what stands in their place is seen there.
    return view->ActivePlaceholder ? view->ActivePlaceholder->get<UIGameEntity>() : view;
  }
  const auto* relay = picked->get<SceneObjectSelectionRelay>();
  return relay ? relay->gameEntity.get() : nullptr;
}

void SceneObjectSelectionRelay::describe(TypeBuilder<SceneObjectSelectionRelay>& type) {
  type.base<Component>();
  type.fields<&SceneObjectSelectionRelay::gameEntity>();
}

void SceneObjectSelectionRelay::OnStarted() {
  boxCollider_ = object().get<BoxCollider>();
  Grid* grid = gameEntity ? gameEntity->grid.get() : nullptr;
  if (!boxCollider_ || !grid) return;
  grid->GridObjectLifted.subscribe(this, &SceneObjectSelectionRelay::GridObjectLifted);
  grid->ObjectPlacementSubmission.subscribe(this, &SceneObjectSelectionRelay::ObjectPlacementSubmission);
}

void SceneObjectSelectionRelay::GridObjectLifted(UIGameEntity& lifted) {
  if (&lifted != gameEntity.get() && boxCollider_) boxCollider_->setEnabled(false);
}

void SceneObjectSelectionRelay::ObjectPlacementSubmission(const ObjectPlacementArgs& placed) {
  if (placed.Ent != gameEntity && boxCollider_) boxCollider_->setEnabled(true);
}

}  // namespace quav
