#pragma once

#include "model/game/server_command.h"

namespace quav {

class ChromaticFragmentStatic;
class LootTableStatic;
class MonsterStatic;
class RecipeStatic;
class RiftScheduleInstance;

// The chromatic rift changes the colour of a monster, with luck. What comes of it is drawn when the monster
// sets out, and kept beside the rift's queue until it is collected.

// Fragments of a colour raise the chance for just that colour, and crystals of the island raise it more.
struct GameRiftExplorePrep : Command<1215, "rift_explore_prep", ServerEntityCommand> {
  auto fields() {
    return std::tie(instanceId, monsterInstanceId, islandId, fragmentId, fragmentNum, crystalId, crystalNum,
                    riftId);
  }
  void ownKeys(JsonKeys& json) override;
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList reward(PlayerState& player) override;  // fragments and crystals that will be found
  InventoryEntityList cost(PlayerState& player) override;    // before the offer
  std::int32_t diamondCost(PlayerState& player) override;    // of what is missing
  InventoryEntityList missingItems(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  // Whether the rift takes the monster, and can give it the colour of the fragment if there is one.
  static bool IsCombinationValid(const WorldEntity& rift, const WorldEntity& monster,
                                 const ChromaticFragmentStatic* fragment);
  InventoryEntityList CostRiftPrep(PlayerState& player);  // what it really costs

  std::int32_t monsterInstanceId = 0;
  std::int32_t islandId = 0;     // where the rift is
  std::int32_t fragmentId = -1;  // -1, or a quantity of 0, stands for none
  std::int64_t fragmentNum = 0;
  std::int32_t crystalId = -1;
  std::int64_t crystalNum = 0;
  std::string riftId;  // of its schedule

 private:
  struct Outcome {
    const MonsterStatic* monster = nullptr;
    const RecipeStatic* recipe = nullptr;
    InventoryEntityList finds;
  };
  Outcome explore(const WorldEntity& rift, const WorldEntity& monster, RNG& rng) const;
  const RecipeStatic* drawRecipe(const LootTableStatic& monsters, RNG& rng) const;
  const ChromaticFragmentStatic* fragment() const;
  std::shared_ptr<RiftScheduleInstance> schedule() const;  // none when it is over
};

// The monster comes back to a spot on an island.
struct GameRiftExploreCollect : Command<1216, "rift_explore_collect", ServerLocationCommand> {
  auto fields() { return std::tie(instanceId, islandId, gridId, x, y, flip); }
  void ownKeys(JsonKeys& json) override {
    json.key("entity", instanceId);
    json.key("flip", flip);
  }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList reward(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t instanceId = 0;
  bool flip = false;
};

}  // namespace quav
