#include "base/containers.h"
#include "base/numbers.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/xp_table.h"
#include "model/game/game_server_state_base.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/island.h"
#include "model/player/player_state.h"
#include "model/rules/quests/quest_manager_base.h"
#include "model/rules/roles.h"

namespace quav {
namespace {

// The first on an island that suits, where the catalogue's order of the island's grids decides.
template <class Suits>
WorldEntityPtr firstEntity(const Island& island, Suits suits) {
  const std::vector<WorldEntityPtr> entities = island.getItemsInCatalogueOrder();
  const auto found = std::ranges::find_if(entities, suits);
  return found == entities.end() ? nullptr : *found;
}

bool hasId(const IslandStatic* island, std::int32_t islandId) {
  return island && island->getDatabaseID() == islandId;
}

}  // namespace

// --- islands

bool PlayerState::hasGrid(std::int32_t islandId, std::int32_t gridId) const {
  const auto found = islandMap.find(islandId);
  return found != islandMap.end() && found->second->getGridByID(gridId);
}

std::shared_ptr<Island> PlayerState::getIslandByID(std::int32_t islandId) const {
  const auto found = islandMap.find(islandId);
  return found == islandMap.end() ? limbo() : found->second;
}

std::shared_ptr<Island> PlayerState::limbo() const {
  const IslandStatic* definition = limboIsland();
  const auto found = definition ? islandMap.find(definition->getDatabaseID()) : islandMap.end();
  if (found == islandMap.end()) throw NotFoundError("the player has no limbo island");
  return found->second;
}

std::vector<std::shared_ptr<Island>> PlayerState::getIslands() const {
  std::vector<std::shared_ptr<Island>> islands;
  for (const auto& [id, island] : islandMap) islands.push_back(island);
  return islands;
}

void PlayerState::addIslandDirectly(std::shared_ptr<Island> island) {
  const std::int32_t id = island->islandDatabaseId;
  const Island& added = *addNew(islandMap, "islands", id, std::move(island));
  retiredIslands.erase(id);
  fillEntityMap(added);
}

std::shared_ptr<Island> PlayerState::addIslandGridless(std::int32_t islandId) {
  auto island = std::make_shared<Island>(islandId);
  addIslandDirectly(island);
  return island;
}

void PlayerState::addIslandPopulated(std::int32_t islandId, ServerTime when) {
  const std::shared_ptr<Island> island = addIslandGridless(islandId);
  island->addIslandInitial(*this, when);
  fillEntityMap(*island);
}

void PlayerState::addGridPopulated(std::int32_t islandId, std::int32_t gridId, ServerTime when) {
  if (!hasIsland(islandId)) addIslandGridless(islandId);
  const std::shared_ptr<Island> island = islandMap.at(islandId);
  island->addGridPopulated(*this, gridId, when);
  fillEntityMap(*island);
}

void PlayerState::removeGrid(std::int32_t islandId, std::int32_t gridId) {
  const std::shared_ptr<Island> island = islandMap.at(islandId);
  if (const WorldEntityMap* entities = island->getGridItems(gridId)) {
    for (const auto& [instanceId, entity] : *entities) worldEntityMap.erase(instanceId);
  }
  island->internalRemoveGrid(gridId);
}

void PlayerState::fillEntityMap(const Island& island) {
  auto last = worldEntityMap.end();  // they come by id, so that most belong right behind the one before
  for (const WorldEntityPtr& entity : island.getInstanceItems()) {
    last = std::next(worldEntityMap.insert_or_assign(last, entity->instanceId, entity));
  }
  mayLackLikes = true;
}

std::vector<const MonsterStatic*> PlayerState::getCollectedMonsters(std::int32_t islandId) const {
  const auto found = islandMap.find(islandId);
  return found == islandMap.end() ? std::vector<const MonsterStatic*>()
                                  : found->second->GetCollectedMonsters();
}

// --- placed entities

std::vector<WorldEntityPtr> PlayerState::getInstanceItems() const {
  std::vector<WorldEntityPtr> entities;
  entities.reserve(worldEntityMap.size());
  for (const auto& [id, island] : islandMap) {
    const std::vector<WorldEntityPtr> placed = island->getInstanceItems();
    entities.insert(entities.end(), placed.begin(), placed.end());
  }
  return entities;
}

std::vector<WorldEntityPtr> PlayerState::getIslandItems(std::int32_t islandId) const {
  return getIslandByID(islandId)->getInstanceItems();
}

const WorldEntityMap* PlayerState::getGridItems(std::int32_t islandId, std::int32_t gridId) const {
  return getIslandByID(islandId)->getGridItems(gridId);
}

WorldEntityPtr PlayerState::findItemInstance(std::int32_t instanceId) const {
  const auto found = worldEntityMap.find(instanceId);
  return found == worldEntityMap.end() ? nullptr : found->second;
}

WorldEntityPtr PlayerState::findGridItem(std::int32_t islandId, std::int32_t gridId, std::int32_t x,
                                         std::int32_t y) const {
  const WorldEntityMap* entities = getGridItems(islandId, gridId);
  if (!entities) return nullptr;
  for (const auto& [instanceId, entity] : *entities) {
    if (entity->x == x && entity->y == y) return entity;
  }
  return nullptr;
}

WorldEntityPtr PlayerState::findEntity(std::int32_t islandId, std::int32_t entityStaticId) const {
  return firstEntity(*islandMap.at(islandId), [entityStaticId](const WorldEntityPtr& entity) {
    return entity->staticData.Id() == entityStaticId;
  });
}

void PlayerState::addInstanceItem(const WorldEntityPtr& entity) {
  const std::shared_ptr<Island> island = getIslandByID(entity->islandDatabaseId);
  addNew(worldEntityMap, "entities", entity->instanceId, entity);
  island->addInstanceItem(entity);
  mayLackLikes = true;
}

void PlayerState::removeInstanceItem(const WorldEntityPtr& entity) {
  getIslandByID(entity->islandDatabaseId)->removeInstanceItem(*entity);
  worldEntityMap.erase(entity->instanceId);
}

void PlayerState::moveItem(const WorldEntityPtr& entity, std::int32_t islandId, std::int32_t gridId,
                           std::int32_t x, std::int32_t y, bool flip) {
  getIslandByID(islandId);  // throws before anything has changed
  removeInstanceItem(entity);
  entity->internalSetPosition(islandId, gridId, x, y, flip);
  addInstanceItem(entity);
}

void PlayerState::destroyInstanceItem(const WorldEntityPtr& entity) {
  QuestManagerBase& quests = GameServerStateBase::Instance().getQuestManager();
  const EntityType type = entity->getObjectType();
  const auto structure = std::dynamic_pointer_cast<Structure>(entity);
  if (type == EntityType::STRUCTURE && structure && isBoat(*entity)) {
    quests.removeBoatOrder(*this, *structure);
  } else if ((type == EntityType::STRUCTURE || type == EntityType::MONSTER) &&
             orderMap.contains(entity->instanceId)) {
    quests.removeOrder(*this, *entity);
  }
  removeInstanceItem(entity);
  storage.erase(entity->instanceId);
}

// --- particular structures

std::shared_ptr<Structure> PlayerState::findHatchery() const {
  const IslandStatic* core = coreIsland();
  const auto island = core ? islandMap.find(core->getDatabaseID()) : islandMap.end();
  if (island == islandMap.end()) throw NotFoundError("the player has no core island");
  return std::dynamic_pointer_cast<Structure>(
      firstEntity(*island->second, [](const WorldEntityPtr& entity) { return isHatchery(*entity); }));
}

std::shared_ptr<Structure> PlayerState::findTeleporter() const {
  for (const auto& [id, island] : islandMap) {
    const WorldEntityPtr found =
        firstEntity(*island, [](const WorldEntityPtr& entity) { return isTeleporter(*entity); });
    if (found) return std::dynamic_pointer_cast<Structure>(found);
  }
  return nullptr;
}

bool PlayerState::findRift(std::int32_t islandId, std::int32_t& riftId) const {
  riftId = -1;
  const auto island = islandMap.find(islandId);
  if (island == islandMap.end() || hasId(coreIsland(), islandId) || hasId(zodiacIsland(), islandId) ||
      hasId(limboIsland(), islandId)) {
    return false;
  }
  for (const WorldEntityPtr& entity : island->second->getInstanceItems()) {
    if (!isRift(*entity)) continue;
    riftId = entity->instanceId;
    return true;
  }
  return false;
}

std::vector<std::int32_t> PlayerState::findRifts() const {
  std::vector<std::int32_t> rifts;
  for (const std::shared_ptr<IslandStatic>& island :
       GameServerStateBase::Instance().getStaticData()->islands.GetList()) {
    std::int32_t rift;
    if (findRift(island->getDatabaseID(), rift)) rifts.push_back(rift);
  }
  return rifts;
}

std::int32_t PlayerState::getPlayerInventoryLimit(std::int32_t islandId, std::int32_t vaultId) const {
  const XPTable* limits = tuning().vaultLimit;
  std::int32_t limit = 0;
  for (const WorldEntityPtr& entity : getIslandItems(islandId)) {
    if (limits && entity->staticData.Id() == vaultId)
      limit = wrappingAdd(limit, limits->tableInt(entity->getLevel()));
  }
  return limit;
}

// --- storage

const StorageMeta* PlayerState::getStorageItem(std::int32_t instanceId) const {
  const auto found = storage.find(instanceId);
  return found == storage.end() ? nullptr : &found->second;
}

void PlayerState::placeInStorage(const WorldEntityPtr& entity) {
  const StorageMeta stored{entity->instanceId, entity->islandDatabaseId};
  if (storage.contains(stored.instanceId)) {
    throw ArgumentError(fmt::format("the entity {} is in storage already", stored.instanceId));
  }
  moveItem(entity, 0, 0, 0, 0, false);
  storage.emplace(stored.instanceId, stored);
}

void PlayerState::removeFromStorage(const WorldEntityPtr& entity, std::int32_t islandId, std::int32_t gridId,
                                    std::int32_t x, std::int32_t y, bool flip) {
  moveItem(entity, islandId, gridId, x, y, flip);
  storage.erase(entity->instanceId);
}

std::vector<WorldEntityPtr> PlayerState::getStorageItems(EntityType type,
                                                         std::int32_t originalIslandId) const {
  std::vector<WorldEntityPtr> items;
  for (const auto& [instanceId, stored] : storage) {
    const WorldEntityPtr entity =
        stored.islandId == originalIslandId ? findItemInstance(instanceId) : nullptr;
    if (entity && entity->getObjectType() == type) items.push_back(entity);
  }
  return items;
}

std::vector<std::shared_ptr<Monster>> PlayerState::getStorageMonsters(std::int32_t originalIslandId) const {
  std::vector<std::shared_ptr<Monster>> monsters;
  for (const auto& [instanceId, stored] : storage) {
    if (originalIslandId != 0 && stored.islandId != originalIslandId) continue;
    auto monster = std::dynamic_pointer_cast<Monster>(findItemInstance(instanceId));
    if (monster && monster->inLimbo()) monsters.push_back(std::move(monster));
  }
  return monsters;
}

}  // namespace quav
