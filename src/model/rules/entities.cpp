#include <algorithm>

#include "base/numbers.h"
#include "client/game_server_state.h"
#include "model/catalogue/monster_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/xp_table.h"
#include "model/player/decoration.h"
#include "model/player/island.h"
#include "model/player/monster.h"
#include "model/player/player_state.h"
#include "model/player/structure.h"
#include "model/rules/quests/quest_manager_base.h"

namespace quav {

// --- what the player has placed

std::vector<WorldEntityPtr> GameServerStateBase::findEntities(const EntityStatic& entry,
                                                              std::int32_t islandId) const {
  if (!activePlayer) return {};
  std::vector<WorldEntityPtr> found = activePlayer->getIslandItems(islandId);
  std::erase_if(found,
                [&](const auto& entity) { return entity->getEntityDatabaseID() != entry.getDatabaseID(); });
  return found;
}

std::vector<WorldEntityPtr> GameServerStateBase::findAllEntitiesByStatic(const EntityStatic& entry) const {
  std::vector<WorldEntityPtr> found = activePlayer->getInstanceItems();
  std::erase_if(found,
                [&](const auto& entity) { return entity->getEntityDatabaseID() != entry.getDatabaseID(); });
  return found;
}

std::int32_t GameServerStateBase::countEntities(const EntityStatic& entry, std::int32_t islandId) const {
  return static_cast<std::int32_t>(findEntities(entry, islandId).size());
}

std::int32_t GameServerStateBase::countEntities(const EntityStatic& entry) const {
  return static_cast<std::int32_t>(findAllEntitiesByStatic(entry).size());
}

std::vector<MonsterPtr> GameServerStateBase::getPlayerMonsters(const PlayerState& player,
                                                               std::int32_t islandId) {
  std::vector<MonsterPtr> monsters;
  for (const WorldEntityPtr& entity : player.getIslandItems(islandId)) {
    if (auto monster = std::dynamic_pointer_cast<Monster>(entity)) monsters.push_back(std::move(monster));
  }
  return monsters;
}

std::vector<const EntityStatic*> GameServerStateBase::getDecorations(const PlayerState& player,
                                                                     std::int32_t islandId) {
  std::vector<const EntityStatic*> decorations;
  for (const WorldEntityPtr& entity : player.getIslandItems(islandId)) {
    if (entity->getObjectType() == EntityType::DECORATION) decorations.push_back(entity->getStaticData());
  }
  return decorations;
}

bool GameServerStateBase::inStorage(std::int32_t instanceId) const {
  const WorldEntityPtr entity = findItemInstance(instanceId);
  return !entity || activePlayer->inStorage(*entity);
}

bool GameServerStateBase::IsLastMonsterOnCoreIsland(const PlayerState& player, const WorldEntity& entity) {
  if (entity.getObjectType() != EntityType::MONSTER) return false;
  std::vector<MonsterPtr> monsters = getPlayerMonsters(player, coreIslandId());
  std::ranges::copy(player.getStorageMonsters(coreIslandId()), std::back_inserter(monsters));
  return monsters.size() == 1 && monsters[0].get() == &entity;
}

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
    if (const auto* monster = dynamic_cast<const MonsterStatic*>(entity->getStaticData()))
      sum += monster->beds;
  }
  return sum;
}

}  // namespace

std::int32_t GameServerStateBase::bedCount(std::int32_t islandId) const {
  const EntityStatic* castle = tuning()->getCastle();
  return castle ? sumByLevel(findEntities(*castle, islandId), tuning()->getCastleBeds()) : 0;
}

std::int32_t GameServerStateBase::storageBedCount(std::int32_t islandId) const {
  const EntityStatic* hotel = tuning()->getHotel(islandId);
  return hotel ? sumByLevel(findEntities(*hotel, islandId), tuning()->getHotelBeds(islandId)) : 0;
}

std::int32_t GameServerStateBase::usedBeds(std::int32_t islandId) const {
  return sumOfBeds(activePlayer->getIslandItems(islandId));
}

std::int32_t GameServerStateBase::usedStorageBeds(std::int32_t islandId) const {
  constexpr int hotelsEverywhereVersion = 14751;
  if (getStaticDataVersion() < hotelsEverywhereVersion && islandId != coreIslandId()) return 0;
  return sumOfBeds(activePlayer->getStorageItems(EntityType::MONSTER, islandId));
}

// --- making entities

WorldEntityPtr GameServerStateBase::createEntityInstanceFromStatic(const EntityStatic& entry, RNG& rng,
                                                                   std::int32_t instanceId) {
  const std::int32_t id = entry.getDatabaseID();
  switch (entry.getType()) {
    case EntityType::DECORATION:
      return std::make_shared<Decoration>(id, instanceId);
    case EntityType::STRUCTURE:
      return std::make_shared<Structure>(id, instanceId, rng.rand());
    case EntityType::MONSTER:
      return std::make_shared<Monster>(id, instanceId);
    default:
      return std::make_shared<WorldEntity>(id, instanceId);
  }
}

WorldEntityPtr GameServerStateBase::improvedCreateEntityInstanceFromStatic(PlayerState& player,
                                                                           const EntityStatic& entry,
                                                                           std::int32_t flags,
                                                                           std::int32_t level,
                                                                           std::int32_t slots) {
  WorldEntityPtr entity =
      createEntityInstanceFromStatic(entry, player.myGlobalRNG, player.generateInstanceId());
  if (auto* structure = dynamic_cast<Structure*>(entity.get())) {
    structure->setFlags(flags);
    structure->setLevel(level);
    structure->craftingQueue.internalSetSlotCount(slots);
  } else if (auto* monster = dynamic_cast<Monster*>(entity.get())) {
    QuestManagerBase& quests = GameServerState::Instance().getQuestManager();
    registerDynamicQuests(player, quests.createQuestOrder(player, *monster, monster->getIslandDatabaseID()));
    player.updateRecipeList(monster->getEntityDatabaseID());
  }
  return entity;
}

}  // namespace quav
