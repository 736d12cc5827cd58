#pragma once

#include "model/game/server_command.h"

namespace quav {

// Structures that are sent on an errand, one at a time. What comes of it is collected like any other work.

// A monster, `ent1`, goes into the cave, and is busy until it comes out.
struct GameExploreCave : Command<1308, "cave_explore", ServerEntityCommandPair> {
  auto fields() { return std::tie(instanceId, ent1); }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
};

// The wishing well gets what the recipe `ent1` asks for.
struct GameMakeAWish : Command<1309, "make_wish", ServerEntityCommandPair> {
  auto fields() { return std::tie(instanceId, ent1); }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList cost(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
};

// What the recipe `ent1` makes is taken apart into essences and, by chance, what it was made of.
struct GameDeconstructItem : Command<1310, "deconstruct_item", ServerEntityCommandPair> {
  auto fields() { return std::tie(instanceId, ent1); }
  ValidationCode checkValidity(PlayerState& player) override;
  // A taste of it: music essence, and the ingredients as if no other essences were drawn before them.
  InventoryEntityList reward(PlayerState& player) override;
  InventoryEntityList cost(PlayerState& player) override;
  std::int32_t diamondCost(PlayerState& player) override;  // what the item is worth
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t musicEssenceReward(PlayerState& player);
  std::int32_t elementalEssencesReward(PlayerState& player);
};

}  // namespace quav
