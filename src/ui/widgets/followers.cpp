#include "ui/widgets/followers.h"

#include <algorithm>

#include "base/log.h"
#include "base/numbers.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "media/anim2d/anim_renderer_2d.h"
#include "ui/core/island_camera.h"

namespace quav {

// --- UIFollowPosition

void UIFollowPosition::describe(TypeBuilder<UIFollowPosition>& type) {
  type.base<Component>();
  type.fields<&UIFollowPosition::useScale_, &UIFollowPosition::scaleRange_>();
}

void UIFollowPosition::Init(Vec3 worldPoint) {
  targetPos_ = worldPoint;
  UpdatePosition(worldPoint);
}

void UIFollowPosition::SetScaleRange(float min, float max) {
  useScale_ = true;
  scaleRange_ = {std::clamp(min, 0.0f, 1.0f), std::clamp(max, 0.0f, 1.0f)};
  scaleRange_.x = std::min(scaleRange_.x, scaleRange_.y);
}

void UIFollowPosition::UpdatePosition(Vec3 worldPoint) {
  const Camera *world = Camera::main(scene()), *own = Camera::showing(object());
  const SceneObject* parent = object().parent();
  if (!world || !own || !parent) return;
  const Vec3 point = own->screenToWorld(world->worldToScreen(worldPoint));
  Transform& place = object().transform();
  place.setPosition(Vec3(Vec2(parent->transform().pointToLocal(point)), 0));
  if (!useScale_) return;

  float away = 0;  // from 0, the nearest
  if (const IslandCamera* island = IslandCamera::main(scene())) {
    const auto [min, max, current] = island->zoom();
    if (max != min) away = (current - min) / (max - min);
  }
  place.setScale(Vec3(std::clamp((1 - away) * 0.75f + 0.25f, scaleRange_.x, scaleRange_.y)));
}

// --- UIFollowEntity

void UIFollowEntity::Init(const SceneObject& view, Vec2 offset) {
  targetEntity_ = const_cast<SceneObject*>(&view);
  localOffset_ = offset;
  OnFrame();
}

void UIFollowEntity::OnFrame() {
  const Camera* camera = Camera::main(scene());
  if (!targetEntity_ || !camera) return;
  const Transform& eye = camera->object().transform();
  UpdatePosition(targetEntity_->transform().worldPosition() + localOffset_.x * eye.right() +
                 localOffset_.y * eye.up());
}

// --- UIFollowAnimNode

void UIFollowAnimNode::Init(const SceneObject& view, std::string node) {
  if (animRenderer_) animRenderer_->OnAfterAnimChange.unsubscribeAll(this);
  animRenderer_ = nullptr;
  target_ = const_cast<SceneObject*>(&view);
  nodeString_ = std::move(node);
  nodeId_ = -1;
  OnFrame();
}

void UIFollowAnimNode::follow(AnimRenderer2D& renderer) {
  animRenderer_ = renderer;
  renderer.OnAfterAnimChange.subscribe(this, [this](AnimRenderer2D&, const auto&, const auto& animation) {
    if (animation) findNode();
  });
  findNode();
}

void UIFollowAnimNode::findNode() {
  nodeId_ = -1;
  const auto& animation = animRenderer_->AnimData();
  if (!animation) return;
  const auto node = std::ranges::find(animation->Nodes, nodeString_, &AnimData2DNode::Name);
  if (node != animation->Nodes.end()) nodeId_ = static_cast<int>(node - animation->Nodes.begin());
}

void UIFollowAnimNode::OnFrame() {
  if (!target_) return;
  if (!animRenderer_) {
    if (AnimRenderer2D* renderer = target_->getInChildren<AnimRenderer2D>()) follow(*renderer);
  }
  if (!animRenderer_ || nodeId_ < 0) return;
  constexpr float nearer = -0.01f;
  UpdatePosition(
      animRenderer_->object().transform().pointToWorld(animRenderer_->GetNodeLocalPosition(nodeId_, nearer)));
}

// --- UIFollowTarget

void UIFollowTarget::describe(TypeBuilder<UIFollowTarget>& type) {
  type.base<Component>();
  type.fields<&UIFollowTarget::target, &UIFollowTarget::disableIfInvisible>();
}

void UIFollowTarget::OnStarted() {
  if (!target) {
    Log::error("Expected to have 'target' set to a valid transform");
    return setEnabled(false);
  }
  gameCamera_ = Camera::showing(*target);
  uiCamera_ = Camera::showing(object());
  SetVisible(false);
}

void UIFollowTarget::SetVisible(bool visible) {
  isVisible_ = visible;
  for (SceneObject* child : object().children()) child->setActive(visible);
}

void UIFollowTarget::OnFrame() {
  if (!target || !gameCamera_ || !uiCamera_) return;
  const Vec3 seen = gameCamera_->worldToViewport(target->transform().worldPosition());
  const bool visible = seen.x > 0 && seen.x < 1 && seen.y > 0 && seen.y < 1 && seen.z >= 0;
  if (disableIfInvisible && visible != isVisible_) SetVisible(visible);
  if (!visible) return;
  Transform& place = object().transform();
  place.setWorldPosition(uiCamera_->viewportToWorld(seen));
  const auto whole = [](float number) { return static_cast<float>(roundHalfEven(number)); };
  place.setPosition({whole(place.position().x), whole(place.position().y), 0});
}

// --- UIFocusEntity

void UIFocusEntity::describe(TypeBuilder<UIFocusEntity>& type) {
  type.base<Component>();
  type.fields<&UIFocusEntity::targetCameraOffset_, &UIFocusEntity::targetCameraZoom_,
              &UIFocusEntity::useZoom_>();
}

void UIFocusEntity::Focus(const SceneObject& view, float speedMultiplier) const {
  if (IslandCamera* camera = IslandCamera::main(scene())) {
    camera->FocusOn(view, targetCameraOffset_, useZoom_ ? targetCameraZoom_ : 0,
                    useZoom_ ? speedMultiplier : 1);
  }
}

}  // namespace quav
