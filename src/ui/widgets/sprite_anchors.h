#pragma once

#include <memory>
#include <vector>

#include "engine/math.h"
#include "engine/scene/component.h"

namespace quav {

class Template;

// An element that belongs to the view of something on the island, such as a place to drop things on.
class SpriteAnchor : public Component {
 public:
  static void describe(TypeBuilder<SpriteAnchor>& type) { type.base<Component>(); }
  virtual void Init(SceneObject& view) { Target = view; }

  Ref<SceneObject> Target;
};

// Points on the picture of a structure at which its menu puts elements.
struct EntityAnchorSet {
  enum class AnchorLocation { SceneObject, HUD };
  static void describe(TypeBuilder<EntityAnchorSet>& type);

  AnchorLocation location = AnchorLocation::SceneObject;
  std::shared_ptr<Template> objectToCreate;
  std::vector<Vec2> dropPoints;  // to the right and up, as the main camera sees it
};
constexpr auto enumNames(EntityAnchorSet::AnchorLocation) { return std::array{"SceneObject", "HUD"}; }

class EntitySpriteAnchors final : public Component {
 public:
  static void describe(TypeBuilder<EntitySpriteAnchors>& type);

  std::vector<EntityAnchorSet> anchorSets;
  std::vector<Vec3> WorldPoints;  // of all sets, from the first frame on

  Vec3 DropPointToWorldPos(Vec2 point) const;
  void OnStarted() override;
};

}  // namespace quav
