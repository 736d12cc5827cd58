#pragma once

#include "model/game/server_command.h"

namespace quav {

// What goes into the queues of structures. Upgrades and the clearing of obstacles are recipes too.

struct GameCraftQueueAdd : Command<1600, "craft_start", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId, recipeId); }
  void ownKeys(JsonKeys& json) override { json.key("recipe", recipeId); }
  std::vector<std::int32_t> getTargetEntityIDs() const override;
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList reward(PlayerState& player) override;  // loot tables as such
  InventoryEntityList cost(PlayerState& player) override;
  std::int32_t diamondCost(PlayerState& player) override;  // of what is missing
  InventoryEntityList missingItems(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  // How many seconds it takes the active player's structure.
  std::int32_t getCraftTime() const;
  std::int32_t getCraftTimeWithoutCoupon() const;

  std::int32_t recipeId = 0;
};

// Two items, `ent1` and `ent2`, become something new; or come back, when no recipe mixes them.
struct GameCraftQueueAddPair : Command<1603, "craft_start_pair", ServerEntityCommandPair> {
  auto fields() { return std::tie(instanceId, ent1, ent2); }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList cost(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
};

// Nothing is paid back.
struct GameCraftQueueCancel : Command<1606, "craft_cancel", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId, slotId); }
  void ownKeys(JsonKeys& json) override { json.key("slot", slotId); }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t slotId = 0;
};

// What the player lacks for a recipe, which stands in place of the entity.
struct GameCraftBuyMissing : Command<1604, "craft_buy_missing", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId); }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList cost(PlayerState& player) override;
  std::int32_t diamondCost(PlayerState& player) override;
  InventoryEntityList missingItems(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
};

}  // namespace quav
