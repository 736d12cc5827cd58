#pragma once

#include <array>
#include <optional>

#include "engine/math.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"

namespace quav {

// On which side of a thing an arrow stands.
enum class NotificationDirection { above, below, left, right };

// An arrow beside what the player should touch. It goes along with it, and hides while that is hidden.
class TutorialPointer : public Component {
 public:
  static void describe(TypeBuilder<TutorialPointer>& type);
  void Init(SceneObject& target, NotificationDirection side);
  SceneObject* target() const { return arrow_->activeSelf() ? target_.get() : nullptr; }  // none while hidden
  void OnLateFrame() override;

 private:
  Ref<SceneObject> target_, arrow_;
  NotificationDirection side_ = NotificationDirection::above;
};

// A hand that shows over and over what to drag, and where to.
class TutorialHand : public Component {
 public:
  static void describe(TypeBuilder<TutorialHand>& type);
  void Init(SceneObject& from, SceneObject& to);
  struct Way {
    SceneObject *from, *to;
  };
  std::optional<Way> way() const;  // none while it is hidden
  void OnLateFrame() override;

 private:
  Ref<SceneObject> from_, to_, hand_;
  double begin_ = 0;
};

}  // namespace quav
