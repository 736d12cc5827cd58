#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

namespace quav {

class EntityStatic;
class Monster;
class PlayerState;
class RNG;
class Structure;
class WorldEntity;

// What a player has placed, and how it is made.

// --- one entity, by its instance id; none when there is no such thing
std::shared_ptr<WorldEntity> findItemInstance(std::int32_t instanceId);          // of the active player
std::shared_ptr<WorldEntity> findItemInstanceUIPlayer(std::int32_t instanceId);  // of whom the screens show

// The same as what they are. A command that runs requires them, and throws when they are not there.
std::shared_ptr<Monster> findMonster(const PlayerState& player, std::int32_t instanceId);
std::shared_ptr<Structure> findStructure(const PlayerState& player, std::int32_t instanceId);
std::shared_ptr<WorldEntity> requireEntity(const PlayerState& player, std::int32_t instanceId);
std::shared_ptr<Monster> requireMonster(const PlayerState& player, std::int32_t instanceId);
std::shared_ptr<Structure> requireStructure(const PlayerState& player, std::int32_t instanceId);

// --- all of a kind
std::vector<std::shared_ptr<WorldEntity>> findEntities(const PlayerState& player, const EntityStatic& entry,
                                                       std::int32_t islandId);
std::vector<std::shared_ptr<WorldEntity>> findAllEntitiesByStatic(const PlayerState& player,
                                                                  const EntityStatic& entry);
std::int32_t countEntities(const PlayerState& player, const EntityStatic& entry, std::int32_t islandId);
std::int32_t countEntities(const PlayerState& player, const EntityStatic& entry);  // everywhere
// One of each kind on an island, by definition: the one that has been there the longest.
std::map<std::int32_t, std::shared_ptr<WorldEntity>> getEntityCoinCollectionLookup(const PlayerState& player,
                                                                                   std::int32_t islandId);
std::vector<std::shared_ptr<Monster>> getPlayerMonsters(const PlayerState& player, std::int32_t islandId);
std::vector<const EntityStatic*> getDecorations(const PlayerState& player, std::int32_t islandId);
// Whether a structure has it until it arrives somewhere.
bool isOnItsWay(const PlayerState& player, const WorldEntity& entity);
bool IsLastMonsterOnCoreIsland(const PlayerState& player, const WorldEntity& entity);

// --- making them. A structure draws the seed of its queue.
std::shared_ptr<WorldEntity> createEntityInstanceFromStatic(const EntityStatic& entry, RNG& rng,
                                                            std::int32_t instanceId);
// One that comes into the player's world: a monster with its order, a structure as it was.
std::shared_ptr<WorldEntity> improvedCreateEntityInstanceFromStatic(PlayerState& player,
                                                                    const EntityStatic& entry,
                                                                    std::int32_t flags, std::int32_t level,
                                                                    std::int32_t slots);

// A monster that is new to the player, with its first order. It still has to be placed.
std::shared_ptr<Monster> createMonster(PlayerState& player, const EntityStatic& entry, std::int32_t level,
                                       std::int32_t orderIslandId);

}  // namespace quav
