#include "commands/islands/land.h"

#include <algorithm>

#include "model/catalogue/islands/island_static.h"
#include "model/game/metrics_data.h"
#include "model/player/entities/structure.h"
#include "model/player/island.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/levels.h"
#include "model/rules/prices.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"

namespace quav {

// --- GameAddIsland

ValidationCode GameAddIsland::checkValidity(PlayerState& player) {
  if (player.hasIsland(islandId)) return ValidationCode::ALREADY_HAS_ISLAND;
  const IslandStatic* island = findDefinition<IslandStatic>(islandId);
  if (!island) return ValidationCode::INVALID_ISLAND;
  if (player.info.level < island->level) return ValidationCode::REQUIREMENTS_NOT_MET;
  return canPay(player, CoinsID(), island->coinCost);
}

InventoryEntityList GameAddIsland::cost(PlayerState&) {
  const IslandStatic* island = findDefinition<IslandStatic>(islandId);
  if (!island || island->coinCost <= 0) return {};
  return {std::make_shared<InventoryEntity>(CoinsID(), island->coinCost)};
}

void GameAddIsland::internalProcess(PlayerState& player, MetricsData&) {
  const std::int32_t price = requireDefinition<IslandStatic>(islandId).coinCost;
  player.removeItem(PlayerState::InventoryType::Default, {CoinsID(), price});
  player.addPiggybank(CommandXPEnum::ADD_ISLAND, price);
  player.addIslandPopulated(islandId, when);
}

// --- GameAddGrid

namespace {

// An island names its grids by a byte, of which only half is used.
bool isGridId(std::int32_t id) { return id >= 0 && id <= 127; }

ValidationCode checkGrid(const PlayerState& player, std::int32_t islandId, std::int32_t gridId) {
  const IslandStatic* island = findDefinition<IslandStatic>(islandId);
  const auto* grid = island ? island->grids.find(gridId) : nullptr;
  if (!grid) return ValidationCode::INVALID_ISLAND;
  const bool isUnlocked = player.info.level >= std::max(island->level, (*grid)->UnlockAtLevel);
  return isUnlocked ? ValidationCode::SUCCESS : ValidationCode::REQUIREMENTS_NOT_MET;
}

}  // namespace

ValidationCode GameAddGrid::checkValidity(PlayerState& player) {
  if (!isGridId(gridId) || !isGridId(islandId)) return ValidationCode::INVALID_ISLAND;
  if (player.hasGrid(islandId, gridId)) return ValidationCode::ALREADY_HAS_ISLAND;
  return checkGrid(player, islandId, gridId);
}

void GameAddGrid::internalProcess(PlayerState& player, MetricsData& metrics) {
  player.addGridPopulated(islandId, gridId, when);
  player.addPiggybank(CommandXPEnum::ADD_GRID, 0);

  const auto hatchery =
      getClientVersion() >= clientSince::gridsBringHatcherySlots ? player.findHatchery() : nullptr;
  if (!hatchery) return;
  CraftingQueue& queue = hatchery->craftingQueue;
  const std::int32_t slots = newHatcherySlotCount(queue.slotCount, player.info.level);
  if (queue.slotCount >= slots) return;
  queue.slotCount = slots;
  metrics.add("new slot count", std::int64_t{slots});
  metrics.add("structure", hatchery.get());
}

// --- GameAddMissingInitialEntityPlacement

ValidationCode GameAddMissingInitialEntityPlacement::checkValidity(PlayerState& player) {
  if (!isGridId(gridId) || !isGridId(islandId)) return ValidationCode::INVALID_ISLAND;
  if (!findDefinition<EntityStatic>(entityId)) return ValidationCode::NO_ITEMS_FOUND;
  const ValidationCode code = checkGrid(player, islandId, gridId);
  const WorldEntityMap* there = player.getGridItems(islandId, gridId);
  if (code != ValidationCode::SUCCESS || !there) return code;
  const bool isThere = std::ranges::any_of(
      *there, [&](const auto& entry) { return entry.second->staticData.Id() == entityId; });
  return isThere ? ValidationCode::PLACING_INVALID_ITEM_TYPE : ValidationCode::SUCCESS;
}

void GameAddMissingInitialEntityPlacement::internalProcess(PlayerState& player, MetricsData&) {
  const WorldEntityPtr entity = createEntityInstanceFromStatic(
      requireDefinition<EntityStatic>(entityId), player.myGlobalRNG, player.generateInstanceId());
  entity->scaleX = ent.scaleX;
  entity->scaleY = ent.scaleY;
  if (ent.startingLevel != 0) entity->setLevel(ent.startingLevel);
  entity->internalSetPosition(islandId, gridId, ent.x, ent.y, ent.flip);
  // A grid that the player does not have yet comes with all its things.
  if (player.hasGrid(islandId, gridId)) player.addInstanceItem(entity);
}

}  // namespace quav
