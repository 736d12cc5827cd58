#include "model/player/island.h"

#include <set>

#include "base/log.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_static.h"
#include "model/player/entities/decoration.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/new_player.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"

namespace quav {
namespace {

constexpr const char* idKey = "id";
constexpr const char* gridsKey = "grids";
constexpr const char* monstersKey = "monsters";
constexpr const char* structuresKey = "structures";
constexpr const char* decorationsKey = "decorations";
constexpr const char* collectionKey = "collection";

bool isIsland(const IslandStatic* role, std::int32_t islandId) {
  return role && role->getDatabaseID() == islandId;
}

}  // namespace

Island::Island(std::int32_t databaseId)
    : islandDatabaseId(databaseId), staticData(findDefinition<IslandStatic>(databaseId)) {
  checkForMissingChromaticRift();
}

Island::Island(int dataFormat, const JsonObject& json) : Island(json.getInt(idKey)) {
  if (json.containsKey(gridsKey)) {
    for (const std::int32_t id : fromJson<std::vector<std::int32_t>>(json.get(gridsKey))) {
      if (canHaveGrid(id)) {
        addGrid(id);
      } else {
        retiredGrids.insert(id);
      }
    }
  } else {
    initGrids();
  }
  readEntities<Monster>(json.getJsonArray(monstersKey), dataFormat);
  readEntities<Structure>(json.getJsonArray(structuresKey), dataFormat);
  readEntities<Decoration>(json.getJsonArray(decorationsKey), dataFormat);
  if (json.containsKey(collectionKey))
    monsterCollection = Inventory(dataFormat, json.getJsonObject(collectionKey));

  const std::vector<WorldEntityPtr> entities = getInstanceItems();
  monsters = only<Monster>(entities);
  decorations = only<Decoration>(entities);
  if (getStaticDataVersion() >= dataSince::likesAreFound) rebuildLikes();
  checkForMissingChromaticRift();
}

template <class T>
void Island::readEntities(const JsonArray& array, int dataFormat) {
  for (const JsonObject& json : array.objects()) {
    const std::shared_ptr<T> entity = createEntity<T>(dataFormat, json, islandDatabaseId);
    if (canHaveGrid(entity->gridId)) {
      addInstanceItem(entity);
    } else {
      retiredGrids.insert(entity->gridId);
      retiredItems.push_back(entity);
    }
  }
}

void EntityArrays::add(const WorldEntity& entity) {
  if (dynamic_cast<const Monster*>(&entity)) {
    monsters.add(entity.toJson());
  } else if (dynamic_cast<const Structure*>(&entity)) {
    structures.add(entity.toJson());
  } else if (dynamic_cast<const Decoration*>(&entity)) {
    decorations.add(entity.toJson());
  }
}

JsonObject Island::toJson() const {
  EntityArrays entities;
  for (const WorldEntityPtr& entity : getSavedItems()) entities.add(*entity);
  return toJson(entities);
}

JsonObject Island::toJson(const EntityArrays& entities) const {
  JsonObjectBuilder json;
  json.add(idKey, islandDatabaseId);
  // Also when it has all that there are: the catalogue may gain others.
  std::set<std::int32_t> ids = retiredGrids;
  for (const auto& [id, grid] : grids) ids.insert(id);
  json.add(gridsKey, asJson(std::vector(ids.begin(), ids.end())));
  json.add(monstersKey, entities.monsters);
  json.add(structuresKey, entities.structures);
  json.add(decorationsKey, entities.decorations);
  json.add(collectionKey, monsterCollection.toJson());
  return json.build();
}

// A monster that has no likes yet finds the decorations and the other monsters here that it likes. In limbo
// nothing is near anything.
void Island::rebuildLikes() {
  if (isIsland(limboIsland(), islandDatabaseId)) return;
  for (const std::shared_ptr<Monster>& monster : monsters) {
    const MonsterStatic* definition = monster->getMonsterStatic();
    if (!definition || definition->monsterLikes.empty() || monster->uniqueLikes() != 0) continue;
    const auto lookAt = [&](const WorldEntity& other) {
      if (monster->likes(other.staticData.Id())) monster->addLikedItem(other.staticData.Id());
    };
    for (const std::shared_ptr<Decoration>& decoration : decorations) lookAt(*decoration);
    for (const std::shared_ptr<Monster>& other : monsters) {
      if (other != monster) lookAt(*other);
    }
  }
}

// --- ground

std::shared_ptr<Game::Grid> Island::getGridByID(std::int32_t gridId) const {
  const auto found = grids.find(gridId);
  return found == grids.end() ? nullptr : found->second;
}

const WorldEntityMap* Island::getGridItems(std::int32_t gridId) const {
  const auto found = grids.find(gridId);
  return found == grids.end() ? nullptr : &found->second->getEntities();
}

// Throws without one: an island whose ground nobody knows would lose all that stands on it.
const IslandStatic& Island::definition() const {
  if (!staticData) throw NotFoundError(fmt::format("the catalogue has no island {}", islandDatabaseId));
  return *staticData;
}

bool Island::canHaveGrid(std::int32_t gridId) const {
  return gridId >= 0 && gridId <= 255 && definition().grids.contains(gridId);
}

void Island::addGrid(std::int32_t gridId) {
  if (!canHaveGrid(gridId))
    throw NotFoundError(fmt::format("island {} cannot have a grid {}", islandDatabaseId, gridId));
  if (grids.contains(gridId))
    throw ArgumentError(fmt::format("island {} has a grid {} already", islandDatabaseId, gridId));
  grids.emplace(gridId, std::make_shared<Game::Grid>(*definition().grids.at(gridId)));
}

void Island::initGrids() {
  for (const auto& [gridId, grid] : definition().grids) addGrid(gridId);
}

void Island::addGridPopulated(PlayerState& player, std::int32_t gridId, ServerTime time) {
  addGrid(gridId);
  const GridStatic& grid = grids.at(gridId)->getStaticData();
  createInitialGrid(player, *this, *staticData, grid, time);
}

void Island::addIslandInitial(PlayerState& player, ServerTime time) {
  for (const auto& [gridId, grid] : definition().grids) addGridPopulated(player, gridId, time);
}

void Island::updateExistingGrid(std::shared_ptr<Game::Grid> grid) {
  const auto found = grids.find(grid->getGridId());
  if (found != grids.end()) found->second = std::move(grid);
}

void Island::internalRemoveGrid(std::int32_t gridId) { grids.erase(gridId); }

// --- entities

std::vector<WorldEntityPtr> Island::getInstanceItems() const {
  std::vector<WorldEntityPtr> entities;
  for (const auto& [gridId, grid] : grids) {
    for (const auto& [instanceId, entity] : grid->getEntities()) entities.push_back(entity);
  }
  return entities;
}

std::vector<WorldEntityPtr> Island::getSavedItems() const {
  std::vector<WorldEntityPtr> entities = getInstanceItems();
  entities.insert(entities.end(), retiredItems.begin(), retiredItems.end());
  return entities;
}

std::vector<WorldEntityPtr> Island::getItemsInCatalogueOrder() const {
  std::vector<WorldEntityPtr> entities;
  if (!staticData) return entities;
  for (const auto& [gridId, definition] : staticData->grids) {
    const WorldEntityMap* placed = getGridItems(gridId);
    if (!placed) continue;
    for (const auto& [instanceId, entity] : *placed) entities.push_back(entity);
  }
  return entities;
}

WorldEntityPtr Island::findInstanceItem(std::int32_t instanceId) const {
  for (const auto& [gridId, grid] : grids) {
    if (WorldEntityPtr found = grid->findInstanceItem(instanceId)) return found;
  }
  return nullptr;
}

void Island::addInstanceItem(const WorldEntityPtr& entity) {
  if (const auto grid = getGridByID(entity->gridId)) {
    grid->addEntity(entity);
  } else {
    Log::warning("{} {} stands on grid {} of island {}, which is not there: it will not be saved",
                 entity->staticData.Id(), entity->instanceId, entity->gridId, islandDatabaseId);
  }
  if (entity->getObjectType() == EntityType::MONSTER && !isIsland(limboIsland(), islandDatabaseId)) {
    UpdateCollectedMonsters(entity->staticData.Id());
  }
}

void Island::addInstanceItemAtPosition(const WorldEntityPtr& entity, std::int32_t islandId,
                                       std::int32_t gridId, std::int32_t x, std::int32_t y, bool flip) {
  entity->internalSetPosition(islandId, gridId, x, y, flip);
  addInstanceItem(entity);
}

void Island::removeInstanceItem(const WorldEntity& entity) {
  const auto grid = getGridByID(entity.gridId);
  if (!grid) throw NotFoundError(fmt::format("island {} has no grid {}", islandDatabaseId, entity.gridId));
  grid->removeEntity(entity);
}

// --- monsters

void Island::UpdateCollectedMonsters(std::int32_t monsterId) {
  if (!monsterCollection.hasItem(monsterId)) monsterCollection.internalSetItem({monsterId, 1});
}

std::vector<const MonsterStatic*> Island::GetCollectedMonsters() const {
  std::vector<const MonsterStatic*> kinds;
  for (const InventoryEntityPtr& entry : monsterCollection.getItemList()) {
    kinds.push_back(dynamic_cast<const MonsterStatic*>(entry->entity.Object()));
  }
  return kinds;
}

void Island::checkForMissingChromaticRift() {
  const auto isTheRift = [](const WorldEntityPtr& entity) { return isRift(*entity); };
  missingChromaticRift = !isIsland(coreIsland(), islandDatabaseId) &&
                         !isIsland(limboIsland(), islandDatabaseId) &&
                         std::ranges::none_of(getInstanceItems(), isTheRift);
}

}  // namespace quav
