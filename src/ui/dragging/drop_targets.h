#pragma once

#include "base/event.h"
#include "engine/scene/scene_object.h"
#include "ui/widgets/sprite_anchors.h"

namespace quav {

// The place over something on the island where a menu's elements can be dropped: the box collider beside it.
class UIDropZone final : public Component {
 public:
  static void describe(TypeBuilder<UIDropZone>& type) { type.base<Component>(); }

  void Init(SceneObject& target, bool enabled);
  // Also stays over the view, moved by the offset, when there is a UIFollowEntity beside it.
  void Init(SceneObject& view, Vec2 offset, bool enabled);
  void setColliderEnabled(bool enabled);

  Ref<SceneObject> Target;
};

// A place that holds what was dropped there.
class ItemDropSlot final : public SpriteAnchor {
 public:
  static void describe(TypeBuilder<ItemDropSlot>& type);

  SceneObject* ContainedObj() const { return containedObj_.get(); }
  void setContainedObj(SceneObject* object);
  Event<> DropChange;

  void Hide();  // and goes
  void Destroy() { object().destroy(); }

 private:
  Ref<SceneObject> containedObj_;
};

}  // namespace quav
