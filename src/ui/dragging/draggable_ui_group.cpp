#include "ui/dragging/draggable_ui_group.h"

#include <algorithm>

#include "base/containers.h"
#include "engine/scene/scene.h"
#include "engine/tween/attached_tween.h"
#include "engine/ui/ui_root.h"
#include "ui/dragging/draggable_ui_element.h"

namespace quav {

void DraggableUIGroup::AddMember(DraggableUIElement& member) {
  if (contains(members_, &member, &Ref<DraggableUIElement>::get)) return;
  members_.emplace_back(member);
  member.ElementGrabbed.subscribe(this, &DraggableUIGroup::grabbed);
  member.ElementDragged.subscribe(this, &DraggableUIGroup::dragged);
  member.ElementDropped.subscribe(this, &DraggableUIGroup::dropped);
}

void DraggableUIGroup::RemoveMember(DraggableUIElement& member) {
  if (std::erase_if(members_, [&](const auto& one) { return one.get() == &member; }) == 0) return;
  member.ElementGrabbed.unsubscribeAll(this);
  member.ElementDragged.unsubscribeAll(this);
  member.ElementDropped.unsubscribeAll(this);
}

void DraggableUIGroup::RemoveAll() {
  const auto members = members_;
  for (const auto& member : members) {
    if (member) RemoveMember(*member);
  }
  members_.clear();
}

void DraggableUIGroup::DestroyGroup() {
  for (const auto& member : members_) {
    if (member) member->object().destroy();
  }
  members_.clear();
  if (trailAnchor_) trailAnchor_->destroy();
}

void DraggableUIGroup::OnDestroyed() {
  RemoveAll();
  if (trailAnchor_) trailAnchor_->destroy();  // and who hangs on it
}

void DraggableUIGroup::ResizeAll() {
  for (const auto& member : members_) {
    if (member) member->Scale(0.8f);
  }
}

void DraggableUIGroup::setLocked(bool locked) {
  for (const auto& member : members_) {
    if (member) member->Locked = locked;
  }
}

template <class Call>
void DraggableUIGroup::forOthers(const Call& call) {
  for (const auto& member : members_) {
    if (member && member != grabbedElement_) call(*member);
  }
}

void DraggableUIGroup::grabbed(DraggableUIElement& member) {
  grabbedElement_ = member;
  UiRoot* root = member.object().getInParents<UiRoot>();
  if (!root) return;
  if (trailAnchor_) trailAnchor_->destroy();
  trailAnchor_ = scene().create("Trail anchor", &root->object());
  trailAnchor_->transform().setWorldPosition(member.object().transform().worldPosition());
  forOthers([&](DraggableUIElement& other) {
    other.OnLift();
    other.object().setParent(trailAnchor_.get());
    TweenPosition& tween = other.PositionTween();
    tween.from = other.object().transform().position();
    tween.to = Vec3(0);
    tween.playFromStart();
  });
}

void DraggableUIGroup::dragged(DraggableUIElement&, Vec2 step) {
  if (!grabbedElement_ || !trailAnchor_ || step == Vec2(0)) return;
  const Transform& space = trailAnchor_->parent()->transform();
  const Vec2 hand(space.pointToLocal(grabbedElement_->object().transform().worldPosition()));
  const Vec2 anchor(trailAnchor_->transform().position());
  const float distance = glm::distance(hand, anchor);
  const float kept = distance > DRAGGABLE_GROUP_RADIUS ? DRAGGABLE_GROUP_RADIUS / distance : 1;
  trailAnchor_->transform().setPosition(Vec3(hand + kept * (anchor - hand), 0));
}

void DraggableUIGroup::dropped(DraggableUIElement& member) {
  if (grabbedElement_.get() != &member) return;
  sendOthersHome();
  if (trailAnchor_) trailAnchor_->destroy();
  grabbedElement_ = nullptr;
}

void DraggableUIGroup::sendOthersHome() {
  forOthers([](DraggableUIElement& other) {
    if (other.reparentTarget) other.object().setParent(other.reparentTarget.get());
    other.ReturnToOrigin(false);
  });
}

void DraggableUIGroup::OnAppPaused(bool paused) {
  if (!paused && grabbedElement_) sendOthersHome();
}

}  // namespace quav
