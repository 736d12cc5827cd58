#pragma once

#include "model/game/server_command.h"

namespace quav {

// A monster gets items from the inventory, and XP for them.
struct GameMonsterGift : Command<1412, "_monster_gift"> {
  auto fields() { return std::tie(monsterId, itemId, count); }
  void ownKeys(JsonKeys& json) override {
    json.key("monster", monsterId);
    json.key("gift", itemId);
    json.key("count", count);
  }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList reward(PlayerState& player) override;  // of the monster, not of the player
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  static std::int64_t maxXPReward(std::int32_t itemId, std::int32_t count);

  std::int32_t monsterId = 0;
  std::int32_t itemId = 0;
  std::int32_t count = 0;
};

}  // namespace quav
