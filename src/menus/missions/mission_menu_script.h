#pragma once

#include <memory>

#include "menus/missions/drop_menu_script.h"
#include "menus/missions/loot_odds.h"

namespace quav {

class MissionDetails;
class ServerCommand;

// A menu that sends a structure on a mission: the player drops something on it, sees what may come of it, and
// begins. The target is the structure's view.
class MissionMenuScript : public DropMenuScript {
 public:
  static void describe(TypeBuilder<MissionMenuScript>& type);
  void Init() override;
  void BeginMission();

 protected:
  struct Mission {
    std::vector<PossibleReward> rewards;
    std::int32_t seconds = 0;
    std::int32_t level = 0;  // that the player needs
  };
  virtual Mission missionWith(std::int32_t chosenId) const = 0;
  virtual std::shared_ptr<ServerCommand> commandFor(std::int32_t chosenId) const = 0;
  virtual void begun(std::int32_t /*chosenId*/) {}

 private:
  void choiceChanged() override;
  void showAmount(const std::shared_ptr<ServerCommand>& command);

  Ref<MissionDetails> missionDetails_;
};

}  // namespace quav
