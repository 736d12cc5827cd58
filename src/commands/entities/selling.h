#pragma once

#include "model/game/server_command.h"

namespace quav {

// The player gets coins for a monster or a structure, and it is gone.
struct GameEntitySell : Command<1102, "entity_sell", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId); }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList reward(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  static ValidationCode isSellable(const PlayerState& player, const WorldEntity& entity);
};

}  // namespace quav
