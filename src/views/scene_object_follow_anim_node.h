#pragma once

#include <memory>
#include <string>

#include "engine/scene/component.h"

namespace quav {

class AnimData2D;
class AnimRenderer2D;
class SpriteRenderer;
class UIGameEntity;

// Keeps a sprite on a named part of a view's animation: a badge that rides along.
class SceneObjectFollowAnimNode : public Component {
 public:
  static void describe(TypeBuilder<SceneObjectFollowAnimNode>& type);

  void OnStarted() override;
  void OnLateFrame() override;

 private:
  void UpdateNodeID();

  Ref<UIGameEntity> targetEntity_;
  std::string nodeString_;
  int nodeId_ = -1;  // none of that name
  Ref<AnimRenderer2D> animRenderer_;
  Ref<SpriteRenderer> polyRenderer_;
};

}  // namespace quav
