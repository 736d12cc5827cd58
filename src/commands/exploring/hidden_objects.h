#pragma once

#include "model/game/server_command.h"

namespace quav {

// Some structures, such as the crystal spawner, let objects appear on their grid, one after another until a
// few lie there.

// The player taps one.
struct GameHiddenObjCollect : Command<1800, "hidden_object_collect"> {
  auto fields() { return std::tie(hiddenObjectTypeID, islandId, spawningId); }
  void ownKeys(JsonKeys& json) override {
    json.key("islandId", islandId);
    json.key("hiddenObjectTypeID", hiddenObjectTypeID);
    json.key("spawningId", spawningId);
  }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList reward(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
  std::vector<std::int32_t> getTargetEntityIDs() const override { return {hiddenObjectTypeID}; }

  std::int32_t hiddenObjectTypeID = 0;  // of the catalogue
  std::int32_t islandId = 0;            // for the server
  std::int32_t spawningId = 0;          // the structure
};

// One more appears at once, so that new players have something to find.
struct GameHiddenObjForceSpawn : Command<1801, "hidden_object_spawn"> {
  auto fields() { return std::tie(islandId, spawningId); }
  void ownKeys(JsonKeys& json) override {
    json.key("islandId", islandId);
    json.key("spawningId", spawningId);
  }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t islandId = 0;
  std::int32_t spawningId = 0;
};

}  // namespace quav
