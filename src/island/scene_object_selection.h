#pragma once

#include "engine/graphics/layers.h"
#include "engine/math.h"
#include "engine/physics/collider.h"
#include "island/grid/object_placement_args.h"

namespace quav {

class Scene;
class UIGameEntity;

// Finds what is under a point of the screen, in pixels: what is seen there, or has a collider there,
// whichever is nearer. None when there is nothing.
class SceneObjectSelection {
 public:
  enum class SelectionType { ALL, PER_PIXEL_ONLY, RAYCAST_ONLY };

  static SceneObject* SelectAt(Scene& scene, Vec2 point, SelectionType type = SelectionType::ALL);
  static SceneObject* SelectViaRaycast(Scene& scene, Vec2 point, LayerMask layers);

  // The view that a picked object belongs to.
  static UIGameEntity* viewOf(const SceneObject* picked);
};

// Stands on a collider that belongs to a view elsewhere. While another view is moved, the collider is out of
// the way.
class SceneObjectSelectionRelay : public Component {
 public:
  static void describe(TypeBuilder<SceneObjectSelectionRelay>& type);

  Ref<UIGameEntity> gameEntity;

  void OnStarted() override;

 private:
  void GridObjectLifted(UIGameEntity& lifted);
  void ObjectPlacementSubmission(const ObjectPlacementArgs& placed);

  Ref<BoxCollider> boxCollider_;
};

}  // namespace quav
