/*
 * Finds, counts and makes the entities in a player's world. Lookups by instance id go through the
 * player's own findItemInstance; the find functions answer with null, and the require functions
 * turn that null into a NotFoundError. Lists of a kind are filtered from what the player reports
 * for an island or everywhere. New entities are all built by createEntityInstanceFromStatic, and
 * the two functions after it add what a player's entity needs besides.
 */
#include "model/rules/entities.h"

#include <algorithm>

#include "model/catalogue/entities/entity_static.h"
#include "model/game/game_server_state_base.h"
#include "model/player/entities/decoration.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/orders.h"
#include "model/rules/roles.h"

namespace quav {

WorldEntityPtr findItemInstance(std::int32_t instanceId) {
  const auto& player = GameServerStateBase::Instance().activePlayer;
  return player ? player->findItemInstance(instanceId) : nullptr;
}

WorldEntityPtr findItemInstanceUIPlayer(std::int32_t instanceId) {
  const auto& player = GameServerStateBase::Instance().uiPlayer;
  return player ? player->findItemInstance(instanceId) : nullptr;
}

namespace {

// Retired content is nothing any more.
template <class Kind>
std::shared_ptr<Kind> findKind(const PlayerState& player, std::int32_t instanceId, EntityType type) {
  WorldEntityPtr entity = player.findItemInstance(instanceId);
  // The type is asked as well as the class, because the cast alone would still return an object
  // whose entry no longer has that type. An entity of another kind thus gives the same null as an
  // unknown id.
  if (!entity || entity->getObjectType() != type) return nullptr;
  return std::dynamic_pointer_cast<Kind>(std::move(entity));
}

// Passes a pointer through when it is set. `kind` only serves the message, as in "the player has
// no monster 12".
template <class Pointer>
Pointer require(Pointer found, const char* kind, std::int32_t instanceId) {
  if (!found) throw NotFoundError(fmt::format("the player has no {} {}", kind, instanceId));
  return found;
}

}  // namespace

MonsterPtr findMonster(const PlayerState& player, std::int32_t instanceId) {
  return findKind<Monster>(player, instanceId, EntityType::MONSTER);
}
std::shared_ptr<Structure> findStructure(const PlayerState& player, std::int32_t instanceId) {
  return findKind<Structure>(player, instanceId, EntityType::STRUCTURE);
}
WorldEntityPtr requireEntity(const PlayerState& player, std::int32_t instanceId) {
  return require(player.findItemInstance(instanceId), "entity", instanceId);
}
MonsterPtr requireMonster(const PlayerState& player, std::int32_t instanceId) {
  return require(findMonster(player, instanceId), "monster", instanceId);
}
std::shared_ptr<Structure> requireStructure(const PlayerState& player, std::int32_t instanceId) {
  return require(findStructure(player, instanceId), "structure", instanceId);
}

// --- all of a kind

std::vector<WorldEntityPtr> findEntities(const PlayerState& player, const EntityStatic& entry,
                                         std::int32_t islandId) {
  // This vector is the function's own, so erasing from it takes nothing from the player.
  std::vector<WorldEntityPtr> found = player.getIslandItems(islandId);
  std::erase_if(found, [&](const auto& entity) { return entity->staticData.Id() != entry.getDatabaseID(); });
  return found;
}

std::vector<WorldEntityPtr> findAllEntitiesByStatic(const PlayerState& player, const EntityStatic& entry) {
  std::vector<WorldEntityPtr> found = player.getInstanceItems();
  std::erase_if(found, [&](const auto& entity) { return entity->staticData.Id() != entry.getDatabaseID(); });
  return found;
}

std::int32_t countEntities(const PlayerState& player, const EntityStatic& entry, std::int32_t islandId) {
  return static_cast<std::int32_t>(findEntities(player, entry, islandId).size());
}

std::int32_t countEntities(const PlayerState& player, const EntityStatic& entry) {
  return static_cast<std::int32_t>(findAllEntitiesByStatic(player, entry).size());
}

std::map<std::int32_t, WorldEntityPtr> getEntityCoinCollectionLookup(const PlayerState& player,
                                                                     std::int32_t islandId) {
  std::map<std::int32_t, WorldEntityPtr> oldest;
  for (const WorldEntityPtr& entity : player.getIslandItems(islandId)) {
    // The lookup puts in a null pointer for a kind not seen before, and the next line fills it at
    // once, so no null stays in the result. The lowest instance id stands for the oldest: of 12, 7
    // and 9 of one kind, 7 remains.
    WorldEntityPtr& known = oldest[entity->staticData.Id()];
    if (!known || entity->instanceId < known->instanceId) known = entity;
  }
  return oldest;
}

std::vector<MonsterPtr> getPlayerMonsters(const PlayerState& player, std::int32_t islandId) {
  return only<Monster>(player.getIslandItems(islandId));
}

std::vector<const EntityStatic*> getDecorations(const PlayerState& player, std::int32_t islandId) {
  std::vector<const EntityStatic*> decorations;
  for (const WorldEntityPtr& entity : player.getIslandItems(islandId)) {
    // Adds an entry for each one placed, so a decoration that stands there twice is listed twice.
    if (entity->getObjectType() == EntityType::DECORATION) decorations.push_back(entity->staticData);
  }
  return decorations;
}

// Limbo holds both stored and travelling entities, so those in storage have to be ruled out.
bool isOnItsWay(const PlayerState& player, const WorldEntity& entity) {
  return entity.inLimbo() && !player.inStorage(entity);
}

bool IsLastMonsterOnCoreIsland(const PlayerState& player, const WorldEntity& entity) {
  if (entity.getObjectType() != EntityType::MONSTER) return false;
  // Stored monsters of the core island count too: with one placed and one in storage, neither is
  // the last. The comparison is by address, so pass the player's own object and not a copy.
  std::vector<MonsterPtr> monsters = getPlayerMonsters(player, coreIslandId());
  std::ranges::copy(player.getStorageMonsters(coreIslandId()), std::back_inserter(monsters));
  return monsters.size() == 1 && monsters[0].get() == &entity;
}

// --- making entities

WorldEntityPtr createEntityInstanceFromStatic(const EntityStatic& entry, RNG& rng, std::int32_t instanceId) {
  const std::int32_t id = entry.getDatabaseID();
  switch (entry.getType()) {
    case EntityType::DECORATION:
      return std::make_shared<Decoration>(id, instanceId);
    case EntityType::STRUCTURE:
      // Only this case draws from `rng`. A draw in another case would shift all later results of
      // that generator.
      return std::make_shared<Structure>(id, instanceId, rng.rand());
    case EntityType::MONSTER:
      return std::make_shared<Monster>(id, instanceId);
    default:
      return std::make_shared<WorldEntity>(id, instanceId);
  }
}

WorldEntityPtr improvedCreateEntityInstanceFromStatic(PlayerState& player, const EntityStatic& entry,
                                                      std::int32_t flags, std::int32_t level,
                                                      std::int32_t slots) {
  WorldEntityPtr entity =
      createEntityInstanceFromStatic(entry, player.myGlobalRNG, player.generateInstanceId());
  // Flags, level and slots reach structures only. A monster keeps the level that it was made with,
  // and other kinds get nothing beyond their ids.
  if (auto* structure = dynamic_cast<Structure*>(entity.get())) {
    structure->internalFlags = flags;
    structure->setLevel(level);
    structure->craftingQueue.slotCount = slots;
  } else if (auto* monster = dynamic_cast<Monster*>(entity.get())) {
    // The monster has not been placed yet, so this is the island id that its constructor left.
    // createMonster lets the caller name the island instead.
    giveNextOrder(player, *monster, monster->islandDatabaseId);
    player.updateRecipeList(monster->staticData.Id());
  }
  return entity;
}

// Takes an entry for a monster; another kind throws CastError, by which time generateInstanceId
// has already run. The level is set before the order is given, so that giveNextOrder sees the
// monster at that level. Unlike the function above, this one leaves the recipe list alone.
MonsterPtr createMonster(PlayerState& player, const EntityStatic& entry, std::int32_t level,
                         std::int32_t orderIslandId) {
  auto monster = std::dynamic_pointer_cast<Monster>(
      createEntityInstanceFromStatic(entry, player.myGlobalRNG, player.generateInstanceId()));
  if (!monster) throw CastError(fmt::format("{} is no monster", entry.getDatabaseID()));
  monster->setLevel(level);
  giveNextOrder(player, *monster, orderIslandId);
  return monster;
}

}  // namespace quav
