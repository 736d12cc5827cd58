#pragma once

#include "menus/missions/mission_menu_script.h"

namespace quav {

class Monster;

// Sends a monster of the island into the cave.
class CaveMenuScript final : public MissionMenuScript {
 public:
  static void describe(TypeBuilder<CaveMenuScript>& type) { type.base<MissionMenuScript>(); }

  // Who finds more comes first.
  int getMonsterSortValue(const Monster& monster) const;

 protected:
  void Populate() override;
  Mission missionWith(std::int32_t monsterId) const override;
  std::shared_ptr<ServerCommand> commandFor(std::int32_t monsterId) const override;
  void begun(std::int32_t monsterId) override;
};

}  // namespace quav
