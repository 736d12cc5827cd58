#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace quav {

class EntityStatic;
class InventoryEntity;
class Monster;
class PlayerState;
class ServerTime;
using InventoryEntityList = std::vector<std::shared_ptr<InventoryEntity>>;

// What things are worth.

// --- in diamonds, for as many as are missing
std::int32_t entityDiamondCost(const EntityStatic& entry, std::int64_t missingCount);
std::int32_t entityDiamondCost(const PlayerState& player, const EntityStatic& entry,
                               std::int64_t missingCount, std::int32_t islandId);

// --- to monsters who eat them
std::int64_t GetItemBaseCostForMonster(std::int32_t id, std::int32_t islandId);
std::int32_t GetItemBaseXPForMonster(std::int64_t cost);
std::int32_t GetItemBaseCoinForMonster(std::int64_t cost);
std::int32_t GetItemBaseXPForMonster(std::int32_t id, std::int32_t count, std::int32_t islandId);
std::int32_t GetItemBaseCoinForMonster(std::int32_t id, std::int32_t count, std::int32_t islandId);

// What a monster of the active player has made: one entry of coins. None without an order, whose start is
// that of the production.
InventoryEntityList coinsEarned(const Monster& monster, ServerTime when);

}  // namespace quav
