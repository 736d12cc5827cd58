#pragma once

#include "model/catalogue/entities/entity_static.h"

namespace quav {

// Turns some items into others over a time: crafting, breeding, hatching, exploring, upgrading.
class RecipeStatic : public EntityStatic {
 public:
  RecipeStatic() : EntityStatic(EntityType::RECIPE) {}
  static std::shared_ptr<RecipeStatic> Create(int dataFormat, const JsonObject& json);
  void jsonKeys(JsonKeys& json) override;

  // What it yields this time: loot tables among the rewards draw, in order. Pruning leaves out what is above
  // the player's level.
  InventoryEntityList internalFindReward(bool pruneLevelItems, RNG& rng, std::int32_t playerLevel) const;
  static void addRewardToList(bool pruneLevelItems, std::int32_t rewardID, std::int64_t count,
                              std::int32_t playerLevel, InventoryEntityList& out);

  std::int32_t baseTime = 0;    // in seconds, for a structure of speed 1
  std::int32_t sortWeight = 0;  // in menus
  InventoryEntityList requirements;
  InventoryEntityList rewards;
  bool rewardable = false;
};

// What it makes, which stands first among its rewards. None without a recipe, or when it makes nothing.
const EntityStatic* productOf(const RecipeStatic* recipe);

}  // namespace quav
