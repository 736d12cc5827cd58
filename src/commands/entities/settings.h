#pragma once

#include "model/game/server_command.h"

namespace quav {

// How the player likes a single entity to be: its sound, its name, its costume.

struct GameEntityMute : Command<1103, "entity_mute", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId, mute, settingVolume); }
  void ownKeys(JsonKeys& json) override {
    json.key("mute", mute);
    json.key("volume", settingVolume, false);
  }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t mute = 0;       // silent when above 0; or the volume; below 0 it is a volume in its old form
  bool settingVolume = false;  // whether it is the volume
};

struct GameEntityRename : Command<1106, "entity_rename", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId, name); }
  void ownKeys(JsonKeys& json) override { json.keyUnless("monster_name", name, {}); }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::optional<std::string> name;  // none draws one
};

struct GameEntityCostumeChange : Command<1116, "entity_costume", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId, equipped); }
  void ownKeys(JsonKeys& json) override { json.key("monster_costume", equipped); }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  bool equipped = false;
};

// Costs one item, whichever the player chooses.
struct GameEntityUnlockCostume : Command<1117, "entity_unlock_costume", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId, itemId, unlock); }
  void ownKeys(JsonKeys& json) override {
    json.key("monster_unlock_costume", unlock);
    json.key("gift", itemId);
  }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t itemId = 0;
  bool unlock = false;  // for the server
};

}  // namespace quav
