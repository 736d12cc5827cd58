#pragma once

#include <string>

#include "engine/math.h"
#include "engine/scene/component.h"

namespace quav {

class AnimRenderer2D;
class Camera;

// Keeps an element of the interface over a point of the island, smaller the further the island is away.
class UIFollowPosition : public Component {
 public:
  static void describe(TypeBuilder<UIFollowPosition>& type);

  void Init(Vec3 worldPoint);
  void UpdatePosition(Vec3 worldPoint);
  void SetScaleRange(float min, float max);  // within 0 to 1

  void OnFrame() override { UpdatePosition(targetPos_); }

 private:
  bool useScale_ = true;
  Vec2 scaleRange_{0, 1};
  Vec3 targetPos_{0};
};

// The same over the view of something on the island.
class UIFollowEntity final : public UIFollowPosition {
 public:
  static void describe(TypeBuilder<UIFollowEntity>& type) { type.base<UIFollowPosition>(); }
  void Init(const SceneObject& view, Vec2 offset);  // as the main camera sees right and up
  void OnFrame() override;

 private:
  Ref<SceneObject> targetEntity_;
  Vec2 localOffset_{0};
};

// The same over a named part of a view's animation, as long as that has one.
class UIFollowAnimNode final : public UIFollowPosition {
 public:
  static void describe(TypeBuilder<UIFollowAnimNode>& type) { type.base<UIFollowPosition>(); }
  void Init(const SceneObject& view, std::string node);
  void OnFrame() override;

 private:
  void follow(AnimRenderer2D& renderer);
  void findNode();

  Ref<SceneObject> target_;
  std::string nodeString_;
  Ref<AnimRenderer2D> animRenderer_;
  int nodeId_ = -1;
};

// Stands where another camera sees its target, and hides its children while that sees nothing of it.
class UIFollowTarget final : public Component {
 public:
  static void describe(TypeBuilder<UIFollowTarget>& type);

  Ref<SceneObject> target;  // before the first frame
  bool disableIfInvisible = true;

  void OnStarted() override;
  void OnFrame() override;

 private:
  void SetVisible(bool visible);

  Ref<Camera> gameCamera_, uiCamera_;
  bool isVisible_ = false;
};

// How the island's camera looks at a view that is selected.
class UIFocusEntity final : public Component {
 public:
  static void describe(TypeBuilder<UIFocusEntity>& type);
  void Focus(const SceneObject& view, float speedMultiplier = 1) const;

 private:
  Vec2 targetCameraOffset_{0};
  float targetCameraZoom_ = 0;
  bool useZoom_ = true;  // else it keeps its own, and its own speed
};

}  // namespace quav
