#pragma once

#include "model/game/server_command.h"

namespace quav {

class EntityStatic;

// A command by which the player gets something: items go into the inventory, anything else to the spot that
// the command names.
class GiftCommand : public ServerLocationCommand {
 public:
  void kindKeys(JsonKeys& json) override;

  bool flip = false;

 protected:
  ValidationCode checkSpot(const PlayerState& player, const EntityStatic& entry) const;
  void place(PlayerState& player, const std::shared_ptr<WorldEntity>& entity);  // and tells quests
};

}  // namespace quav
