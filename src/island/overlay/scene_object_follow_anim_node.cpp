#include "island/overlay/scene_object_follow_anim_node.h"

#include "base/log.h"
#include "engine/graphics/renderers/sprite_renderer.h"
#include "engine/scene/template.h"
#include "island/entities/ui_game_entity.h"
#include "media/anim2d/anim_2d_constants.h"
#include "media/anim2d/anim_renderer_2d.h"

namespace quav {

void SceneObjectFollowAnimNode::describe(TypeBuilder<SceneObjectFollowAnimNode>& type) {
  type.base<Component>();
  type.fields<&SceneObjectFollowAnimNode::targetEntity, &SceneObjectFollowAnimNode::nodeString>();
}

void SceneObjectFollowAnimNode::OnStarted() {
  polyRenderer_ = object().getInChildren<SpriteRenderer>();
  animRenderer_ = targetEntity ? targetEntity->GetAnimRenderer() : nullptr;
  if (!animRenderer_) return Log::error("ERROR: No anim renderer found.");
  animRenderer_->OnAfterAnimChange.subscribe(this, [this](AnimRenderer2D&, const auto&, const auto& now) {
    if (now) UpdateNodeID();
  });
  UpdateNodeID();
  if (nodeId_ == -1) Log::error("ERROR: No node found under the name: {}", nodeString);
}

void SceneObjectFollowAnimNode::UpdateNodeID() {
  const auto& controller = animRenderer_->AnimController();
  nodeId_ = controller ? controller->FindNodeIDByName(nodeString) : -1;
}

// The sprite stands on the node.
void SceneObjectFollowAnimNode::OnLateFrame() {
  if (nodeId_ == -1 || !animRenderer_ || !polyRenderer_ || !polyRenderer_->sprite) return;
  constexpr float nearer = -0.01f;
  Transform& place = object().transform();
  const float height = polyRenderer_->sprite->rect.height * place.scale().y;
  place.setPosition(animRenderer_->GetNodeLocalPosition(nodeId_, nearer) +
                    Vec3(0, height * 0.5f * GLOBAL_RENDER_SCALE * 0.5f, 0));
}

}  // namespace quav
