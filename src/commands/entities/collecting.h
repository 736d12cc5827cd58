#pragma once

#include "model/game/server_command.h"

namespace quav {

// The player takes the coins that a monster has made.
struct GameEntityCollect : Command<1113, "entity_collect", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId); }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList reward(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
};

// Something that a monster likes comes near, or goes away. The more kinds are near, the more coins it makes.
struct GameEntityUpdateLikedItem : Command<1114, "update_liked_item", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId, likedItemInstanceId, addItem); }
  void ownKeys(JsonKeys& json) override {
    json.key("liked_entity", likedItemInstanceId);
    json.key("count", addItem);
  }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList reward(PlayerState& player) override;  // made so far
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t likedItemInstanceId = -1;
  bool addItem = false;
};

}  // namespace quav
