#pragma once

#include "model/catalogue/islands/initial_entity_placement.h"
#include "model/game/server_command.h"

namespace quav {

// The player's world grows by whole islands, and by the grids of which they are made.

struct GameAddIsland : Command<450, "island_add"> {
  auto fields() { return std::tie(islandId); }
  void ownKeys(JsonKeys& json) override { json.key("island", islandId); }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList cost(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t islandId = 0;
};

// Free, and done for the player as soon as a new level unlocks one.
struct GameAddGrid : Command<451, "grid_add"> {
  auto fields() { return std::tie(islandId, gridId); }
  void ownKeys(JsonKeys& json) override {
    json.key("island", islandId);
    json.key("grid", gridId);
  }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t islandId = 0;
  std::int32_t gridId = 0;
};

// The server repairs a grid that lacks something with which it should have come.
struct GameAddMissingInitialEntityPlacement : Command<452, "grid_populate"> {
  auto fields() { return std::tie(islandId, gridId, ent, entityId); }
  void ownKeys(JsonKeys& json) override {
    json.key("island", islandId);
    json.key("grid", gridId);
    json.key("ent1", ent);
    json.key("entity", entityId);
  }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t islandId = 0;
  std::int32_t gridId = 0;
  InitialEntityPlacement ent;
  std::int32_t entityId = 0;  // a catalogue id, which decides what comes
};

}  // namespace quav
