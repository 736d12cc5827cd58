#include "ui/widgets/sprite_anchors.h"

#include "engine/graphics/camera.h"
#include "engine/scene/template.h"
#include "media/anim2d/anim_renderer_2d.h"

namespace quav {

void EntityAnchorSet::describe(TypeBuilder<EntityAnchorSet>& type) {
  type.fields<&EntityAnchorSet::location, &EntityAnchorSet::dropPoints>();
  type.needs<&EntityAnchorSet::objectToCreate>();
}

void EntitySpriteAnchors::describe(TypeBuilder<EntitySpriteAnchors>& type) {
  type.base<Component>();
  type.fields<&EntitySpriteAnchors::anchorSets>();
}

void EntitySpriteAnchors::OnStarted() {
  WorldPoints.clear();
  for (const EntityAnchorSet& set : anchorSets) {
    for (const Vec2 point : set.dropPoints) WorldPoints.push_back(DropPointToWorldPos(point));
  }
}

Vec3 EntitySpriteAnchors::DropPointToWorldPos(Vec2 point) const {
  const Vec3 origin = object().transform().worldPosition();
  const Camera* camera = Camera::main(scene());
  if (!camera || !object().get<AnimRenderer2D>()) return origin;
  const Transform& eye = camera->object().transform();
  return origin + point.x * eye.right() + point.y * eye.up();
}

}  // namespace quav
