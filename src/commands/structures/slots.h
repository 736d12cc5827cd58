#pragma once

#include "model/game/server_command.h"

namespace quav {

// How many things a structure can work on.

// One more, for diamonds.
struct GameStructureAddSlot : Command<1105, "structure_add_slot", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId); }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList cost(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
};

// The hatchery grows with the player's level.
struct GameHatcherySyncSlots : Command<1115, "structure_sync_slots", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId); }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
};

}  // namespace quav
