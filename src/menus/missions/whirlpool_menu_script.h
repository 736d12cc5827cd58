#pragma once

#include "engine/scene/routine.h"
#include "menus/missions/drop_menu_script.h"

namespace quav {

class UIFollowEntity;

// The player throws two things into the whirlpool, which makes something new of them.
class WhirlpoolMenuScript final : public DropMenuScript {
 public:
  static void describe(TypeBuilder<WhirlpoolMenuScript>& type);
  void Init() override;
  void Brew();

 protected:
  void Populate() override;
  void choiceChanged() override;

 private:
  Routine<> letRise();

  Ref<UIFollowEntity> brewButton_;  // while every slot is taken; holds one of these two
  Ref<SceneObject> brew_, noRecipe_;
};

}  // namespace quav
