#pragma once

#include "engine/scene/scene_object.h"

namespace quav {

class FittedAnimation;
class Template;
class UIGameEntity;
class WorldEntity;

// Shows over a structure which monster is in it: on a journey, in a cave. The view makes one when it is
// selected, and hides it when it no longer is.
class MonsterDisplayWidget : public Component {
 public:
  static void describe(TypeBuilder<MonsterDisplayWidget>& type);

  // None without a HUD.
  static MonsterDisplayWidget* show(const Template& source, const UIGameEntity& target,
                                    const WorldEntity& monster);
  void Hide();            // it is destroyed once it is out of sight
  void DestroyDisplay();  // for the template
  void OnFrame() override;

 private:
  void Init(const UIGameEntity& target, const WorldEntity& monster);

  Ref<const UIGameEntity> target_;
  Ref<FittedAnimation> monster_;
};

}  // namespace quav
