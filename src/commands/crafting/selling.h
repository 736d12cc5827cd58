#pragma once

#include "model/game/server_command.h"

namespace quav {

class RecipeStatic;

// The player sells a finished egg instead of hatching it.
struct GameCraftQueueSell : Command<1602, "craft_sell", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId, index); }
  void ownKeys(JsonKeys& json) override { json.key("slot", index, 0); }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList reward(PlayerState& player) override;
  std::int32_t diamondCost(PlayerState& player) override;  // of having it finished now
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t index = 0;

 private:
  const RecipeStatic* soldRecipe(const PlayerState& player) const;  // none when there is nothing to sell
};

}  // namespace quav
