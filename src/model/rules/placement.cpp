#include "model/rules/placement.h"

#include <algorithm>

#include "base/containers.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/islands/grid_static.h"
#include "model/catalogue/islands/island_static.h"
#include "model/game/game_server_state_base.h"
#include "model/game/validation_code.h"
#include "model/player/island.h"
#include "model/player/player_state.h"
#include "model/rules/roles.h"
#include "model/rules/space.h"
#include "model/rules/versions.h"

namespace quav {
namespace {

std::shared_ptr<Game::Grid> gridOf(const PlayerState& player, std::int32_t islandId, std::int32_t gridId) {
  const std::shared_ptr<Island> island = player.getIslandByID(islandId);
  return island ? island->getGridByID(gridId) : nullptr;
}

template <class List, class Wanted>
bool isListed(const List& list, const Wanted& wanted) {
  return contains(list, wanted);
}

}  // namespace

bool isAllowedOn(const EntityStatic& entry, std::int32_t islandId) {
  return !entry.islandRestricted || isListed(entry.restrictedToIslands, islandId);
}

bool IsGridUnlocked(std::int32_t islandId, std::int32_t gridId) {
  const auto& shown = GameServerStateBase::Instance().uiPlayer;
  return shown && IsGridUnlocked(*shown, islandId, gridId);
}

bool IsGridUnlocked(const PlayerState& player, std::int32_t islandId, std::int32_t gridId) {
  if (!player.hasGrid(islandId, gridId)) return false;
  return player.info.level >= gridOf(player, islandId, gridId)->getStaticData().UnlockAtLevel;
}

// While the player visits a friend, the friend's level and grids decide as well, so either may lack the grid.
ValidationCode canMoveItem(const PlayerState& player, std::int32_t instanceId, std::int32_t islandId,
                           std::int32_t gridId, std::int32_t x, std::int32_t y, std::int32_t width,
                           std::int32_t height, bool flip) {
  if (!isSpot(islandId, x, y)) return ValidationCode::INVALID_LOCATION;
  const std::shared_ptr<Game::Grid> grid = gridOf(player, islandId, gridId);
  if (!grid || !IsGridUnlocked(islandId, gridId)) return ValidationCode::REQUIREMENTS_NOT_MET;
  return grid->isOpen(x, y, width, height, flip, instanceId) ? ValidationCode::SUCCESS
                                                             : ValidationCode::INVALID_GRID_SPACE;
}

ValidationCode canMoveItem(const PlayerState& player, const WorldEntity* entity, std::int32_t islandId,
                           std::int32_t gridId, std::int32_t x, std::int32_t y, bool flip) {
  if (!entity) return ValidationCode::INCORRECT_OBJECT_TYPE;
  return canMoveItem(player, entity->instanceId, islandId, gridId, x, y, entity->getStaticWidth(),
                     entity->getStaticHeight(), flip);
}

bool isPlaceable(const EntityStatic* entry) {
  const EntityType type = entry ? entry->getType() : EntityType::INVALID;
  return type == EntityType::MONSTER || type == EntityType::STRUCTURE || type == EntityType::DECORATION;
}

ValidationCode IsEntityValidOnIsland(const EntityStatic* entry, std::int32_t islandId) {
  if (!dynamic_cast<const WorldEntityStatic*>(entry)) return ValidationCode::PLACING_INVALID_ITEM_TYPE;
  if (getStaticDataVersion() < dataSince::islandRules) return ValidationCode::SUCCESS;
  const IslandStatic* place = findDefinition<IslandStatic>(islandId);
  if (!place || place == limboIsland()) return ValidationCode::INVALID_ISLAND;
  const auto* monster = dynamic_cast<const MonsterStatic*>(entry);
  if (!isAllowedOn(*entry, islandId) || (monster && !monster->isValidIsland(islandId)))
    return ValidationCode::INVALID_ISLAND;
  const bool isWelcome = isListed(place->placableTypes, entry->getType()) ||
                         isListed(place->placeableEntities, EntityStaticDbRef(entry->getDatabaseID()));
  return isWelcome ? ValidationCode::SUCCESS : ValidationCode::INVALID_ISLAND;
}

ValidationCode canPlaceItem(const PlayerState& player, const EntityStatic* entry, std::int32_t islandId,
                            std::int32_t gridId, std::int32_t x, std::int32_t y, bool flip) {
  const auto* placeable = dynamic_cast<const WorldEntityStatic*>(entry);
  if (!placeable) return ValidationCode::PLACING_INVALID_ITEM_TYPE;
  if (!findDefinition<IslandStatic>(islandId))
    return ValidationCode::INVALID_ISLAND;  // where nothing has a size
  const ValidationCode space = canMoveItem(player, 0, islandId, gridId, x, y, placeable->getWidth(islandId),
                                           placeable->getHeight(islandId), flip);
  const ValidationCode beds = HasEnoughBed(player, entry, islandId);
  const ValidationCode place = IsEntityValidOnIsland(entry, islandId);
  const bool isSpaceFirst = getStaticDataVersion() >= dataSince::islandRules;
  for (const ValidationCode code : {isSpaceFirst ? space : place, beds, isSpaceFirst ? place : space}) {
    if (code != ValidationCode::SUCCESS) return code;
  }
  return ValidationCode::SUCCESS;
}

}  // namespace quav
