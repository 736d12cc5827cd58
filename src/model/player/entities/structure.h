#pragma once

#include "model/player/entities/crafting_queue.h"
#include "model/player/entities/world_entity.h"

namespace quav {

class StructureStatic;

// A building that the player owns, with what it is working on.
class Structure final : public WorldEntity {
 public:
  Structure() = default;
  Structure(std::int32_t databaseId, std::int32_t instanceId, std::int32_t seed);
  void jsonKeys(JsonKeys& json) override;

  std::int32_t getLevel() const override { return level; }
  void setLevel(std::int32_t newLevel) override { level = newLevel; }

  // None when the catalogue has no such structure any more.
  const StructureStatic* getStructureStatic() const;
  bool isSeparateTimer() const;  // each of its items runs a timer of its own

  // Higher levels work faster.
  void internalQueueRecipe(const RecipeStatic& recipe, ServerTime time, double timeModifier);
  void internalQueueRecipe(const RecipeStatic& recipe, ServerTime time,
                           std::int32_t recipeTime);  // in seconds

  void reset(PlayerState& player, ServerTime time) override;

  CraftingQueue craftingQueue;
  ServerTime timestamp;

 private:
  std::int32_t level = 1;
};

}  // namespace quav
