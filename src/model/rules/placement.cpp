#include <algorithm>

#include "client/game_server_state.h"
#include "commands/framework/validation_code.h"
#include "model/catalogue/grid_static.h"
#include "model/catalogue/island_static.h"
#include "model/catalogue/monster_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/island.h"
#include "model/player/player_state.h"

namespace quav {
namespace {

constexpr int islandRulesVersion = 14751;  // since then, definitions say on which islands they may stand

std::shared_ptr<Game::Grid> gridOf(const PlayerState& player, std::int32_t islandId, std::int32_t gridId) {
  const std::shared_ptr<Island> island = player.getIslandByID(islandId);
  return island ? island->getGridByID(gridId) : nullptr;
}

}  // namespace

bool GameServerStateBase::IsGridUnlocked(std::int32_t islandId, std::int32_t gridId) const {
  return uiPlayer && IsGridUnlocked(*uiPlayer, islandId, gridId);
}

bool GameServerStateBase::IsGridUnlocked(const PlayerState& player, std::int32_t islandId,
                                         std::int32_t gridId) {
  if (!player.hasGrid(islandId, gridId)) return false;
  return player.getLevel() >= gridOf(player, islandId, gridId)->getStaticData().UnlockAtLevel;
}

bool GameServerStateBase::isRiftUnlocked() const {
  const EntityStatic* rift = tuning()->getRift();
  return rift && getPlayerLevel() >= rift->getLevel();
}

ValidationCode GameServerStateBase::HasEnoughInventorySpace(const PlayerState& player,
                                                            const InventoryEntityList& items) const {
  const std::int32_t need = player.getInventory().calculateSpaceRequired(items);
  if (need < 1 || need + getPlayerInventoryUsed() <= getPlayerInventoryLimit(player))
    return ValidationCode::SUCCESS;
  return ValidationCode::INSUFFICIENT_INVENTORY_SPACE;
}

ValidationCode GameServerStateBase::HasEnoughBed(const EntityStatic* entry, std::int32_t islandId) const {
  const auto* monster = dynamic_cast<const MonsterStatic*>(entry);
  if (!monster || islandId != coreIslandId()) return ValidationCode::SUCCESS;
  const std::int32_t free = bedCount(islandId) - usedBeds(islandId);
  return free < monster->beds ? ValidationCode::INSUFFICIENT_BEDS : ValidationCode::SUCCESS;
}

// While the player visits a friend, the friend's level and grids decide as well, so either may lack the grid.
ValidationCode GameServerStateBase::canMoveItem(std::int32_t instanceId, std::int32_t islandId,
                                                std::int32_t gridId, std::int32_t x, std::int32_t y,
                                                std::int32_t width, std::int32_t height, bool flip) const {
  if (islandId == 0 || (x == -1 && y == -1)) return ValidationCode::INVALID_LOCATION;
  const std::shared_ptr<Game::Grid> grid = gridOf(*activePlayer, islandId, gridId);
  if (!grid || !IsGridUnlocked(islandId, gridId)) return ValidationCode::REQUIREMENTS_NOT_MET;
  return grid->isOpen(x, y, width, height, flip, instanceId) ? ValidationCode::SUCCESS
                                                             : ValidationCode::INVALID_GRID_SPACE;
}

ValidationCode GameServerStateBase::canMoveItem(const WorldEntity* entity, std::int32_t islandId,
                                                std::int32_t gridId, std::int32_t x, std::int32_t y,
                                                bool flip) const {
  if (!entity) return ValidationCode::INCORRECT_OBJECT_TYPE;
  return canMoveItem(entity->getInstanceId(), islandId, gridId, x, y, entity->getStaticWidth(),
                     entity->getStaticHeight(), flip);
}

ValidationCode GameServerStateBase::IsEntityValidOnIsland(const EntityStatic* entry,
                                                          std::int32_t islandId) const {
  if (!dynamic_cast<const WorldEntityStatic*>(entry)) return ValidationCode::PLACING_INVALID_ITEM_TYPE;
  if (getStaticDataVersion() < islandRulesVersion) return ValidationCode::SUCCESS;
  const IslandStatic* place = island(islandId);
  if (!place || place == limboIsland()) return ValidationCode::INVALID_ISLAND;
  const auto isListed = [](const auto& list, const auto& wanted) {
    return std::ranges::find(list, wanted) != list.end();
  };
  const bool isRestricted =
      entry->getIslandRestricted() && !isListed(entry->getRestrictedToIslands(), islandId);
  const auto* monster = dynamic_cast<const MonsterStatic*>(entry);
  if (isRestricted || (monster && !monster->isValidIsland(islandId))) return ValidationCode::INVALID_ISLAND;
  const bool isWelcome = isListed(place->placableTypes, entry->getType()) ||
                         isListed(place->placeableEntities, EntityStaticDbRef(entry->getDatabaseID()));
  return isWelcome ? ValidationCode::SUCCESS : ValidationCode::INVALID_ISLAND;
}

ValidationCode GameServerStateBase::canPlaceItem(const EntityStatic* entry, std::int32_t islandId,
                                                 std::int32_t gridId, std::int32_t x, std::int32_t y,
                                                 bool flip) const {
  const auto* placeable = dynamic_cast<const WorldEntityStatic*>(entry);
  if (!placeable) return ValidationCode::PLACING_INVALID_ITEM_TYPE;
  const ValidationCode space = canMoveItem(0, islandId, gridId, x, y, placeable->getWidth(islandId),
                                           placeable->getHeight(islandId), flip);
  const ValidationCode beds = HasEnoughBed(entry, islandId);
  const ValidationCode place = IsEntityValidOnIsland(entry, islandId);
  const bool isSpaceFirst = getStaticDataVersion() >= islandRulesVersion;
  for (const ValidationCode code : {isSpaceFirst ? space : place, beds, isSpaceFirst ? place : space}) {
    if (code != ValidationCode::SUCCESS) return code;
  }
  return ValidationCode::SUCCESS;
}

}  // namespace quav
