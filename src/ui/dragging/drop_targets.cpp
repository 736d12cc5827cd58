#include "ui/dragging/drop_targets.h"

#include "engine/physics/collider.h"
#include "engine/scene/template.h"
#include "engine/tween/attached_tween.h"
#include "ui/widgets/followers.h"

namespace quav {

void UIDropZone::Init(SceneObject& target, bool enabled) {
  Target = target;
  setColliderEnabled(enabled);
}

void UIDropZone::Init(SceneObject& view, Vec2 offset, bool enabled) {
  Init(view, enabled);
  if (auto* follower = object().get<UIFollowEntity>()) follower->Init(view, offset);
}

void UIDropZone::setColliderEnabled(bool enabled) {
  if (auto* collider = object().get<Collider>()) collider->setEnabled(enabled);
}

void ItemDropSlot::describe(TypeBuilder<ItemDropSlot>& type) {
  type.base<SpriteAnchor>();
  type.fields<&ItemDropSlot::DropChange>();
  type.operation("Hide", &ItemDropSlot::Hide);
}

void ItemDropSlot::setContainedObj(SceneObject* object) {
  containedObj_ = object;
  DropChange();
}

void ItemDropSlot::Hide() {
  if (auto* alpha = object().get<TweenAlpha>()) alpha->playBackward();
  auto* scale = object().get<TweenScale>();
  if (!scale) return Destroy();
  scale->onFinishedOnce.subscribe(this, &ItemDropSlot::Destroy);
  scale->playBackward();
}

}  // namespace quav
