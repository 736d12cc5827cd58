#pragma once

#include "model/game/server_command.h"

namespace quav {

class RecipeStatic;
class Structure;

// How finished work leaves a structure: crafting, hatching, exploring and travelling all end this way. The
// time and the offer are those of the command that asks.

// --- which item of the queue: an index, but before structures had separate timers always the first
std::int32_t itemToTake(std::int32_t index);
// What it is made by; none when there is no such item, or its recipe is gone.
const RecipeStatic* queuedRecipe(const Structure& structure, std::int32_t index = 0);

// --- may it come out
ValidationCode canCollect(const ServerCommand& command, const Structure& structure, const PlayerState& player,
                          std::int32_t index = 0);
// The same for something that is put on a spot of an island.
ValidationCode canPlaceReward(const ServerCommand& command, const Structure& structure,
                              const PlayerState& player, std::int32_t islandId, std::int32_t gridId,
                              std::int32_t x, std::int32_t y, bool flip, std::int32_t index = 0);

// --- what comes out. This draws from a copy of the queue's generator, and so comes true.
InventoryEntityList craftingRewardList(const ServerCommand& command, const Structure& structure,
                                       const PlayerState& player, std::int32_t index = 0);
// More than one of a monster is not several, but one that is out of its egg, of a level one lower.
bool isHatchedMonster(const InventoryEntity& reward);
bool hatches(const RecipeStatic* recipe);  // whether one comes of it
// Hands out one of them.
void processReward(const ServerCommand& command, const InventoryEntity& reward, PlayerState& player,
                   const std::shared_ptr<Structure>& crafter);

// The player takes what a structure has finished.
struct GameCraftQueueCollect : Command<1601, "craft_collect", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId, queueIndex); }
  void ownKeys(JsonKeys& json) override { json.key("slot", queueIndex, 0); }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList reward(PlayerState& player) override;
  std::int32_t diamondCost(PlayerState& player) override;  // of having it finished now
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t queueIndex = 0;
};

}  // namespace quav
