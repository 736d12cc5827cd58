#pragma once

#include "menus/missions/mission_menu_script.h"

namespace quav {

// What the player has made and could take apart again: above what was crafted, below decorations.
class DeconstructorMenuScript final : public MissionMenuScript {
 public:
  static void describe(TypeBuilder<DeconstructorMenuScript>& type);

 protected:
  void Populate() override;
  Mission missionWith(std::int32_t recipeId) const override;
  std::shared_ptr<ServerCommand> commandFor(std::int32_t recipeId) const override;

 private:
  Ref<Layout> craftingItemsGrid_, decorationsGrid_;
  Ref<SceneObject> separatorLabel_;
};

}  // namespace quav
