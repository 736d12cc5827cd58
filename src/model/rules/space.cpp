#include "model/rules/space.h"

#include "base/numbers.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/xp_table.h"
#include "model/game/validation_code.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"

namespace quav {

// --- beds

namespace {

// What the structures of one kind on an island give together, by their levels.
std::int32_t sumByLevel(const std::vector<WorldEntityPtr>& structures, const XPTable* byLevel) {
  std::int32_t sum = 0;
  for (const WorldEntityPtr& structure : structures) {
    if (byLevel && structure->getObjectType() == EntityType::STRUCTURE) {
      sum = wrappingAdd(sum, byLevel->tableInt(structure->getLevel()));
    }
  }
  return sum;
}

std::int32_t sumOfBeds(const std::vector<WorldEntityPtr>& entities) {
  std::int32_t sum = 0;
  for (const WorldEntityPtr& entity : entities) {
    if (const auto* monster = dynamic_cast<const MonsterStatic*>(entity->staticData.Object()))
      sum += monster->beds;
  }
  return sum;
}

}  // namespace

std::int32_t bedCount(const PlayerState& player, std::int32_t islandId) {
  const EntityStatic* castle = tuning().castle;
  return castle ? sumByLevel(findEntities(player, *castle, islandId), tuning().castleBeds) : 0;
}

std::int32_t storageBedCount(const PlayerState& player, std::int32_t islandId) {
  const EntityStatic* hotel = tuning().getHotel(islandId);
  return hotel ? sumByLevel(findEntities(player, *hotel, islandId), tuning().getHotelBeds(islandId)) : 0;
}

std::int32_t usedBeds(const PlayerState& player, std::int32_t islandId) {
  return sumOfBeds(player.getIslandItems(islandId));
}

std::int32_t usedStorageBeds(const PlayerState& player, std::int32_t islandId) {
  if (getStaticDataVersion() < dataSince::hotelsEverywhere && islandId != coreIslandId()) return 0;
  return sumOfBeds(player.getStorageItems(EntityType::MONSTER, islandId));
}

std::int32_t usedBedsAndStorage(const PlayerState& player, std::int32_t islandId) {
  return usedStorageBeds(player, islandId) + usedBeds(player, islandId);
}

ValidationCode HasEnoughBed(const PlayerState& player, const EntityStatic* entry, std::int32_t islandId) {
  const auto* monster = dynamic_cast<const MonsterStatic*>(entry);
  if (!monster || islandId != coreIslandId()) return ValidationCode::SUCCESS;
  const std::int32_t free = bedCount(player, islandId) - usedBeds(player, islandId);
  return free < monster->beds ? ValidationCode::INSUFFICIENT_BEDS : ValidationCode::SUCCESS;
}

// --- the vault

std::int32_t getPlayerInventoryUsed(const PlayerState& player) {
  return player.inventory.getRequiredSpaces();
}

std::int32_t getPlayerInventoryLimit(const PlayerState& player) {
  const EntityStatic* vault = tuning().vault;
  return player.getPlayerInventoryLimit(coreIslandId(), vault ? vault->getDatabaseID() : 0);
}

ValidationCode HasEnoughInventorySpace(const PlayerState& player, const InventoryEntityList& items) {
  const std::int32_t need = player.inventory.calculateSpaceRequired(items);
  if (need < 1 || need + getPlayerInventoryUsed(player) <= getPlayerInventoryLimit(player))
    return ValidationCode::SUCCESS;
  return ValidationCode::INSUFFICIENT_INVENTORY_SPACE;
}

}  // namespace quav
