#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace quav {

class InventoryEntity;
class MetricsData;
class Monster;
class PlayerState;
class ServerTime;
class WorldEntity;
enum class ValidationCode : std::int32_t;
using InventoryEntityList = std::vector<std::shared_ptr<InventoryEntity>>;

// The coins that monsters make. They run from the start of the monster's order, and without one there are
// none.

// What it has made: one entry of coins, or no entry.
InventoryEntityList coinsEarned(const Monster& monster, ServerTime when);

// --- collecting them, by the monster's instance id
ValidationCode IsCollectable(const PlayerState& player, std::int32_t instanceId, ServerTime when);
InventoryEntityList collectableCoins(const PlayerState& player, std::int32_t instanceId, ServerTime when);
std::int64_t coinsWaiting(const PlayerState& player, ServerTime when);  // with all monsters together
// Since it was last collected. Before that its coins are not worth a tap.
bool hasSungAnHour(const Monster& monster, ServerTime when);
void CollectReward(PlayerState& player, std::int32_t instanceId, ServerTime when, MetricsData& metrics);
// Before a monster leaves its island, the player gets what it has made.
void collectBeforeLeaving(PlayerState& player, std::int32_t instanceId, ServerTime when,
                          MetricsData& metrics);

// It begins anew. While kinds shared a timer, all of its kind on its island did.
void restartCoins(const PlayerState& player, Monster& monster, ServerTime when);

}  // namespace quav
