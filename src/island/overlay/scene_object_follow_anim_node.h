#pragma once

#include <memory>
#include <string>

#include "engine/scene/component.h"

namespace quav {

class AnimRenderer2D;
class SpriteRenderer;
class UIGameEntity;

// Keeps a sprite on a named part of a view's animation: a badge that rides along.
class SceneObjectFollowAnimNode : public Component {
 public:
  static void describe(TypeBuilder<SceneObjectFollowAnimNode>& type);

  Ref<UIGameEntity> targetEntity;
  std::string nodeString;  // the part's name

  void OnStarted() override;
  void OnLateFrame() override;

 private:
  void UpdateNodeID();

  int nodeId_ = -1;  // none of that name
  Ref<AnimRenderer2D> animRenderer_;
  Ref<SpriteRenderer> polyRenderer_;
};

}  // namespace quav
