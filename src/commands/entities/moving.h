#pragma once

#include "model/game/server_command.h"

namespace quav {

// Where the player's things are: on a spot of their island, or in storage.

struct GameEntityMove : Command<1101, "entity_move", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId, islandId, gridId, x, y, flip); }
  void ownKeys(JsonKeys& json) override {
    json.key("island", islandId);
    json.key("grid", gridId);
    json.key("x", x);
    json.key("y", y);
    json.key("flip", flip);
  }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  // Most structures that cannot be bought stay where they are.
  static ValidationCode isMovable(const WorldEntity& entity);

  std::int32_t islandId = 0;  // on which it stands
  std::int32_t gridId = 0;
  std::int32_t x = 0;
  std::int32_t y = 0;
  bool flip = false;
};

// A monster or a structure goes into storage. A decoration becomes an item again.
struct GameEntityStorage : Command<1107, "entity_storage", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId); }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList reward(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  // A structure needs a free bed too, but takes none.
  static ValidationCode isStorable(const PlayerState& player, const WorldEntity& entity);
};

struct GameEntityRestore : Command<1112, "entity_restore", ServerLocationCommand> {
  auto fields() { return std::tie(instanceId, islandId, gridId, x, y, flip); }
  void ownKeys(JsonKeys& json) override {
    json.key("entity", instanceId);
    json.key("flip", flip);
  }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList cost(PlayerState& player) override;  // what is placed; the player pays nothing
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t instanceId = 0;
  bool flip = false;
};

}  // namespace quav
