#pragma once

#include "menus/missions/mission_menu_script.h"

namespace quav {

// What the wishing well takes, each for a wish of another size.
class WishingWellMenuScript final : public MissionMenuScript {
 public:
  static void describe(TypeBuilder<WishingWellMenuScript>& type) { type.base<MissionMenuScript>(); }

 protected:
  void Populate() override;
  Mission missionWith(std::int32_t recipeId) const override;
  std::shared_ptr<ServerCommand> commandFor(std::int32_t recipeId) const override;
  void begun(std::int32_t recipeId) override;

 private:
  void showPrice(UIEntityEntry& entry, std::int32_t recipeId);
};

}  // namespace quav
