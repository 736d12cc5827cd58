#pragma once

#include "model/game/server_command.h"

namespace quav {

// Two monsters, `ent1` and `ent2`, get an egg. They stay where they are.
struct GameBreederBreed : Command<1307, "breed_start", ServerEntityCommandPair> {
  auto fields() { return std::tie(instanceId, ent1, ent2); }
  std::vector<std::int32_t> getTargetEntityIDs() const override;  // with all that may come of it
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
};

// The egg goes from the breeding ground to a hatchery.
struct GameBreederCollect : Command<1202, "breed_collect", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId, nurseryId); }
  void ownKeys(JsonKeys& json) override { json.key("ent2", nurseryId); }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList reward(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t nurseryId = 0;
};

// The monster leaves its egg for a spot on the hatchery's island.
struct GameHatcherCollect : Command<1221, "hatch_collect", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId, gridId, x, y, flip, index); }
  void ownKeys(JsonKeys& json) override;
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t gridId = 0;
  std::int32_t x = 0;
  std::int32_t y = 0;
  bool flip = false;
  std::int32_t index = 0;  // of the egg
};

// For testers: all monsters on the core island get one level. Only the server sends it.
struct ServerCheatMonsterLevel : Command<3582, "cheat_monster_level"> {
  auto fields() { return std::tie(level); }
  void ownKeys(JsonKeys& json) override { json.key("player_level", level); }
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t level = 0;
};

}  // namespace quav
