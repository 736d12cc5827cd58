#include "commands/exploring/hidden_objects.h"

#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/game/metrics_data.h"
#include "model/player/entities/limited_collection_timer.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/quests/quest_event.h"
#include "model/rules/roles.h"
#include "model/rules/space.h"
#include "model/rules/versions.h"
#include "model/rules/work_results.h"

namespace quav {
namespace {

// What a spawner keeps beside its queue: the time from which objects appear, in two numbers, and how many
// seasonal essences it gave since the day began.
constexpr std::size_t timerSize = 2, essences = 2;

// None for a structure that lets nothing appear. One that is at work keeps other numbers there.
std::shared_ptr<Structure> findSpawner(const PlayerState& player, std::int32_t instanceId) {
  std::shared_ptr<Structure> structure = findStructure(player, instanceId);
  const CraftingQueue* queue = structure ? &structure->craftingQueue : nullptr;
  return queue && queue->specializedData.size() >= timerSize && !queue->peek() ? structure : nullptr;
}

}  // namespace

// --- GameHiddenObjCollect

ValidationCode GameHiddenObjCollect::checkValidity(PlayerState& player) {
  const std::shared_ptr<Structure> spawner = findSpawner(player, spawningId);
  if (!spawner) return ValidationCode::INCORRECT_OBJECT_TYPE;
  const RecipeStatic* recipe = crystalRecipe(player, *spawner);
  const std::int32_t object = recipe ? recipe->rewards[0]->getDatabaseID() : hiddenObjectTypeID;
  const std::int32_t need = player.inventory.calcInventoryRequired(object, 1);
  if (getPlayerInventoryUsed(player) + need > getPlayerInventoryLimit(player))
    return ValidationCode::INSUFFICIENT_INVENTORY_SPACE;
  return resultsCrystalSpawner(*spawner, player, when).currentCount(when) == 0
             ? ValidationCode::HIDDEN_OBJECT_NOT_READY
             : ValidationCode::SUCCESS;
}

InventoryEntityList GameHiddenObjCollect::reward(PlayerState&) {
  return {std::make_shared<InventoryEntity>(hiddenObjectTypeID, 1)};
}

void GameHiddenObjCollect::internalProcess(PlayerState& player, MetricsData& metrics) {
  const bool isCounted = getClientVersion() >= clientSince::countedEssences;
  const std::shared_ptr<Structure> spawner = requireStructure(player, spawningId);
  LimitedCollectionTimer spawns = resultsCrystalSpawner(*spawner, player, when);
  player.addPiggybank(CommandXPEnum::HIDDEN_OBJECT_COLLECT, spawns.spawnSeconds);

  std::vector<std::int32_t>& data = spawner->craftingQueue.specializedData;
  if (data.size() > essences && when.isAfter(spawns.timer.nextDay())) data[essences] = 0;
  if (isCounted) data.resize(essences + 1);
  if (spawns.collectOne(when)) {
    const InventoryEntityList rewards = reward(player);
    player.addItems(PlayerState::InventoryType::Default, rewards);
    triggerEvent(player, {{QuestEventName::FIND_HIDDEN_ITEM, hiddenObjectTypeID}});
    metrics.add("rewards", rewards);
    if (isCounted && tuning().isSeasonalEssence(hiddenObjectTypeID)) ++data[essences];
  }
  spawns.write(data);
}

// --- GameHiddenObjForceSpawn

ValidationCode GameHiddenObjForceSpawn::checkValidity(PlayerState& player) {
  constexpr std::int32_t lastLevel = 2;
  const std::shared_ptr<Structure> spawner = findSpawner(player, spawningId);
  if (!spawner || !crystalRecipe(player, *spawner)) return ValidationCode::INCORRECT_OBJECT_TYPE;
  return player.info.level <= lastLevel ? ValidationCode::SUCCESS : ValidationCode::UNKNOWN_FAILURE;
}

void GameHiddenObjForceSpawn::internalProcess(PlayerState& player, MetricsData&) {
  const std::shared_ptr<Structure> spawner = requireStructure(player, spawningId);
  LimitedCollectionTimer spawns = resultsCrystalSpawner(*spawner, player, when);
  spawns.forceSpawn();
  spawns.write(spawner->craftingQueue.specializedData);
}

}  // namespace quav
