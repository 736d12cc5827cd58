#include <tuple>

#include "base/log.h"
#include "base/numbers.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/game_server_state_base.h"
#include "model/player/island.h"
#include "model/player/repair/save_repair.h"
#include "model/rules/entities.h"
#include "model/rules/roles.h"

namespace quav {
namespace {

// Where the catalogue places an entry on an island, of several places the last.
struct Place {
  const GridStatic* grid = nullptr;
  const InitialEntityPlacement* placement = nullptr;
};

// Notes the place when it is on this grid, and tells whether the entry is missing there.
bool isMissingFrom(const Island& island, const GridStatic& grid, const EntityStatic& entry, Place& place) {
  const auto isEntry = [&](const InitialEntityPlacement& placement) {
    return placement.entity.Id() == entry.getDatabaseID();
  };
  const auto found = std::find_if(grid.initialEntities.rbegin(), grid.initialEntities.rend(), isEntry);
  if (found == grid.initialEntities.rend()) return true;
  place = {&grid, &*found};
  const WorldEntityMap* entities = island.getGridItems(grid.gridId);
  return !entities || std::ranges::none_of(*entities, [&](const auto& placed) {
    return placed.second->staticData.Id() == entry.getDatabaseID();
  });
}

// Leaves it where it is when nothing is free.
void moveToFreeGround(InitialEntityPlacement& placement, const Game::Grid& grid, std::int32_t islandId) {
  const auto* entry = dynamic_cast<const WorldEntityStatic*>(placement.entity.Object());
  if (!entry) return;
  const std::int32_t width = entry->getWidth(islandId), height = entry->getHeight(islandId);
  if (grid.isOpen(placement.x, placement.y, width, height, placement.flip, Game::Grid::OBJID_INVALID)) return;
  if (const auto free = grid.findOpen(width, height, placement.flip))
    std::tie(placement.x, placement.y) = *free;
}

const IslandStatic& definitionOf(const Island& island) {
  if (const IslandStatic* definition = island.staticData) return *definition;
  throw NotFoundError(fmt::format("the catalogue has no island {}", island.islandDatabaseId));
}

}  // namespace

// All but the core island and limbo.
std::vector<std::shared_ptr<Island>> SaveRepair::outerIslands() const {
  std::vector<std::shared_ptr<Island>> islands = player.getIslands();
  std::erase_if(islands, [](const std::shared_ptr<Island>& island) {
    const IslandStatic* definition = &definitionOf(*island);
    return definition == coreIsland() || definition == limboIsland();
  });
  return islands;
}

void SaveRepair::addMissingGridsAndRifts() {
  const EntityStatic* rift = tuning().rift;
  const std::int32_t spaceIsland = tuning().spaceIsland.Id();
  for (const std::shared_ptr<Island>& island : outerIslands()) {
    Place place;
    bool isMissing = true;
    for (const auto& [gridId, grid] : definitionOf(*island).grids) {
      if (!island->getGridByID(gridId)) {
        addGrid(*island, gridId);
      } else if (rift && !isMissingFrom(*island, *grid, *rift, place)) {
        isMissing = false;
      }
      if (gridId == 0 && island->islandDatabaseId == spaceIsland) rebuildGrid(*island, *grid, true);
    }
    if (!isMissing || !place.grid) continue;
    addStructure(*rift, *island, *place.grid, *place.placement);
    Log::warning("Add Missing Rift for {} to islandId: {} riftGridId: {}", player.info.userGameId,
                 island->islandDatabaseId, place.grid->gridId);
  }
}

void SaveRepair::addMissingGrids() {
  for (const std::shared_ptr<Island>& island : outerIslands()) {
    for (const auto& [gridId, grid] : definitionOf(*island).grids) {
      if (!island->getGridByID(gridId)) addGrid(*island, gridId);
    }
  }
}

void SaveRepair::addWishingWell() {
  const EntityStatic* well = tuning().wishingWell;
  if (!well || !player.hasIsland(coreIslandId())) return;
  const std::shared_ptr<Island> island = player.getIslandByID(coreIslandId());
  Place place;
  for (const auto& [gridId, grid] : definitionOf(*island).grids) {
    if (!isMissingFrom(*island, *grid, *well, place)) return;
  }
  if (!place.grid || !island->getGridByID(place.grid->gridId)) return;
  rebuildGrid(*island, *place.grid, false);
  addStructure(*well, *island, *place.grid, *place.placement);
  Log::warning("Add Missing Wishing Well for {} to islandId: {} wishing well grid id: {}",
               player.info.userGameId, island->islandDatabaseId, place.grid->gridId);
}

void SaveRepair::addDeconstructor() {
  const EntityStatic* deconstructor = tuning().deconstructor;
  if (!player.hasIsland(coreIslandId())) return;
  const std::shared_ptr<Island> island = player.getIslandByID(coreIslandId());
  Place place;
  bool isMissing = deconstructor;
  for (const auto& [gridId, grid] : definitionOf(*island).grids) {
    const bool hasGrid = island->getGridByID(gridId) != nullptr;
    if (!hasGrid && player.info.level >= grid->UnlockAtLevel) {
      addGrid(*island, gridId);
      continue;
    }
    if (!isMissing) continue;
    isMissing = isMissingFrom(*island, *grid, *deconstructor, place);
    if (!isMissing || !place.grid) continue;
    // At once, and no further grids without its own: the server gives out the same instance ids.
    if (!hasGrid) return;
    addStructure(*deconstructor, *island, *place.grid, *place.placement);
    isMissing = false;
  }
}

// Entries are new when the save's version did not have them yet.
void SaveRepair::addNewPlacements() {
  for (const std::shared_ptr<Island>& island : player.getIslands()) {
    const std::int32_t islandId = island->islandDatabaseId;
    const auto isThere = [&](const EntityStatic& entry) {
      return std::ranges::any_of(player.getInstanceItems(), [&](const WorldEntityPtr& item) {
        return item->staticData.Id() == entry.getDatabaseID() &&
               (item->islandDatabaseId == islandId || item->inLimbo());
      });
    };
    for (const auto& [gridId, definition] : definitionOf(*island).grids) {
      const std::shared_ptr<Game::Grid> grid = island->getGridByID(gridId);
      if (!grid) continue;
      std::vector<InitialEntityPlacement> added = definition->initialEntities;
      std::erase_if(added, [&](const InitialEntityPlacement& placement) {
        const EntityStatic* entry = placement.entity;
        return !entry || entry->minVersion <= from || isThere(*entry);
      });
      for (InitialEntityPlacement& placement : added) {
        moveToFreeGround(placement, *grid, islandId);
        addStructure(*placement.entity, *island, *definition, placement);
        Log::warning("Add Missing {} for {} to islandId: {} grid: {}", placement.entity->entityName,
                     player.info.userGameId, islandId, gridId);
      }
    }
  }
}

void SaveRepair::addGrid(const Island& island, std::int32_t gridId) {
  const std::int32_t islandId = island.islandDatabaseId;
  player.addGridPopulated(islandId, gridId, GameServerStateBase::Instance().getTime());
  Log::warning("Add Missing Grid for {} to islandId: {} GridID: {}", player.info.userGameId, islandId,
               gridId);
}

// Lays a grid out as the catalogue has it now. What stands on it keeps its place, or its distance from the
// middle.
void SaveRepair::rebuildGrid(Island& island, const GridStatic& definition, bool isCentred) {
  const std::shared_ptr<Game::Grid> before = island.getGridByID(definition.gridId);
  auto after = std::make_shared<Game::Grid>(definition);
  const std::int32_t dx = isCentred ? (after->getWidth() - before->getWidth()) / 2 : 0;
  const std::int32_t dy = isCentred ? (after->getHeight() - before->getHeight()) / 2 : 0;
  for (const auto& [instanceId, entity] : before->getEntities()) {
    const std::int32_t x = wrappingAdd(entity->x, dx), y = wrappingAdd(entity->y, dy);
    if (isCentred) {
      Log::routineWarning("old x: {} old y: {}", entity->x, entity->y);
      Log::routineWarning("new x: {} new y: {}", x, y);
    }
    entity->internalSetPosition(island.islandDatabaseId, definition.gridId, x, y, entity->getFlip());
    Log::routineWarning("we x: {} we y: {}", entity->x, entity->y);
    after->addEntity(entity);
  }
  island.updateExistingGrid(std::move(after));
}

void SaveRepair::addStructure(const EntityStatic& entry, const Island& island, const GridStatic& grid,
                              const InitialEntityPlacement& placement) {
  const WorldEntityPtr entity =
      createEntityInstanceFromStatic(entry, player.myGlobalRNG, player.generateInstanceId());
  entity->scaleX = placement.scaleX;
  entity->scaleY = placement.scaleY;
  if (placement.startingLevel != 0) entity->setLevel(placement.startingLevel);
  entity->internalSetPosition(island.islandDatabaseId, grid.gridId, placement.x, placement.y, placement.flip);
  player.addInstanceItem(entity);
}

}  // namespace quav
