#include "commands/entities/moving.h"

#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/metrics_data.h"
#include "model/player/entities/monster.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/placement.h"
#include "model/rules/roles.h"
#include "model/rules/space.h"
#include "model/rules/versions.h"

namespace quav {

// --- GameEntityMove

ValidationCode GameEntityMove::isMovable(const WorldEntity& entity) {
  if (entity.getObjectType() != EntityType::STRUCTURE || entity.staticData->storeVisible)
    return ValidationCode::SUCCESS;
  const std::int32_t kind = entity.staticData.Id();
  const bool isMovable =
      kind == tuning().breedingGround.Id() || kind == tuning().hatchery.Id() || kind == tuning().vault.Id();
  return isMovable ? ValidationCode::SUCCESS : ValidationCode::INCORRECT_OBJECT_TYPE;
}

ValidationCode GameEntityMove::checkValidity(PlayerState& player) {
  const WorldEntityPtr entity = player.findItemInstance(instanceId);
  if (!entity) return ValidationCode::INCORRECT_OBJECT_TYPE;
  if (entity->islandDatabaseId != islandId) return ValidationCode::INVALID_ISLAND;
  const ValidationCode code = isMovable(*entity);
  return code == ValidationCode::SUCCESS ? canMoveItem(player, entity.get(), islandId, gridId, x, y, flip)
                                         : code;
}

void GameEntityMove::internalProcess(PlayerState& player, MetricsData& metrics) {
  const WorldEntityPtr entity = requireEntity(player, instanceId);
  player.moveItem(entity, islandId, gridId, x, y, flip);
  metrics.add("entity", entity.get());
}

// --- GameEntityStorage

ValidationCode GameEntityStorage::isStorable(const PlayerState& player, const WorldEntity& entity) {
  if (getStaticDataVersion() < dataSince::storageNeedsHotel)
    return entity.inLimbo() ? ValidationCode::INCORRECT_OBJECT_TYPE : ValidationCode::SUCCESS;
  const ValidationCode code = GameEntityMove::isMovable(entity);  // or it would never come back
  if (code != ValidationCode::SUCCESS) return code;
  const std::int32_t home = entity.islandDatabaseId;
  const std::int32_t beds = storageBedCount(player, home);
  if (beds < 1) return ValidationCode::HOTEL_NOT_FOUND;
  const std::int32_t free = beds - usedStorageBeds(player, home);
  const auto* monster = dynamic_cast<const MonsterStatic*>(entity.staticData.Object());
  const bool hasRoom = free >= 1 && (!monster || monster->beds <= free);
  return hasRoom ? ValidationCode::SUCCESS : ValidationCode::INSUFFICIENT_STORAGE;
}

ValidationCode GameEntityStorage::checkValidity(PlayerState& player) {
  const WorldEntityPtr entity = player.findItemInstance(instanceId);
  if (!entity) return ValidationCode::UNKNOWN_FAILURE;
  switch (entity->getObjectType()) {
    case EntityType::DECORATION:
      return ValidationCode::SUCCESS;
    case EntityType::MONSTER:
    case EntityType::STRUCTURE:
      return isStorable(player, *entity);
    default:
      return ValidationCode::INCORRECT_OBJECT_TYPE;
  }
}

InventoryEntityList GameEntityStorage::reward(PlayerState& player) {
  const WorldEntityPtr entity = player.findItemInstance(instanceId);
  if (!entity || entity->getObjectType() != EntityType::DECORATION) return {};
  return {std::make_shared<InventoryEntity>(entity->staticData.Id(), 1)};
}

void GameEntityStorage::internalProcess(PlayerState& player, MetricsData& metrics) {
  const WorldEntityPtr entity = requireEntity(player, instanceId);
  const InventoryEntityList payment = reward(player);
  if (payment.empty()) {
    player.placeInStorage(entity);
  } else {
    player.addItems(PlayerState::InventoryType::Default, payment);
    player.destroyInstanceItem(entity);
  }
  metrics.add("entity", entity.get());
  metrics.add("payment", payment);
}

// --- GameEntityRestore

ValidationCode GameEntityRestore::checkValidity(PlayerState& player) {
  const WorldEntityPtr entity = player.findItemInstance(instanceId);
  const StorageMeta* stored = player.getStorageItem(instanceId);
  if (!entity || !stored || !entity->staticData) return ValidationCode::INCORRECT_OBJECT_TYPE;
  const EntityStatic& definition = *entity->staticData;
  const bool isElsewhere = islandId != stored->islandId && definition.getType() != EntityType::DECORATION;
  if (getStaticDataVersion() < dataSince::islandRules && isElsewhere && isSpot(islandId, x, y))
    return ValidationCode::INVALID_ISLAND;
  if (!isAllowedOn(definition, islandId)) return ValidationCode::INVALID_ISLAND;
  if (player.info.level < definition.level) return ValidationCode::INSUFFICIENT_LEVEL;
  const ValidationCode code = GameEntityMove::isMovable(*entity);
  return code == ValidationCode::SUCCESS ? canPlaceItem(player, &definition, islandId, gridId, x, y, flip)
                                         : code;
}

InventoryEntityList GameEntityRestore::cost(PlayerState& player) {
  const WorldEntityPtr entity = player.findItemInstance(instanceId);
  return entity ? InventoryEntityList{std::make_shared<InventoryEntity>(entity->staticData.Id(), 1)}
                : InventoryEntityList();
}

void GameEntityRestore::internalProcess(PlayerState& player, MetricsData& metrics) {
  const WorldEntityPtr entity = requireEntity(player, instanceId);
  player.removeFromStorage(entity, islandId, gridId, x, y, flip);
  auto* monster = dynamic_cast<Monster*>(entity.get());
  if (monster && getStaticDataVersion() >= dataSince::coinsByMonster) monster->ResetCoinProduction(when);
  metrics.add("entity", entity.get());
}

}  // namespace quav
