#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace quav {

class EntityStatic;
class InventoryEntity;
class PlayerState;
enum class ValidationCode : std::int32_t;
using InventoryEntityList = std::vector<std::shared_ptr<InventoryEntity>>;

// What things are worth.

// Whether a player has all that something costs; INSUFFICIENT_CURRENCY when not.
ValidationCode canPay(const PlayerState& player, const InventoryEntityList& price);
ValidationCode canPay(const PlayerState& player, std::int32_t itemId, std::int64_t count);

// --- in diamonds, for as many as are missing
std::int32_t entityDiamondCost(const EntityStatic& entry, std::int64_t missingCount);
std::int32_t entityDiamondCost(const PlayerState& player, const EntityStatic& entry,
                               std::int64_t missingCount, std::int32_t islandId);

// --- what a player lacks of what something takes, and what that costs in diamonds. Monsters, structures and
// decorations are not to be had for diamonds: they leave the list of what can be bought, and their price is
// one that nobody pays.
InventoryEntityList missingItems(const PlayerState& player, const InventoryEntityList& wanted);
InventoryEntityList missingItemsToBuy(const PlayerState& player, const InventoryEntityList& wanted);
std::int32_t missingDiamondCost(const InventoryEntityList& missing);
std::int32_t missingDiamondCost(const PlayerState& player, const InventoryEntityList& missing,
                                std::int32_t islandId);
// Orders are different: whatever they want is to be had, at the price of its value.
std::int32_t orderDiamondCost(const InventoryEntityList& missing);

// --- of one more of something for an island: it costs itself when the player has it in stock, and structures
// get dearer with each one
bool isInStock(const PlayerState& player, const EntityStatic& entry);
// What a structure costs when there are so many already; none where its price list says it.
std::shared_ptr<InventoryEntity> diamondsForNextCopy(const EntityStatic& entry, std::int64_t copies);
InventoryEntityList buyCost(const PlayerState& player, const EntityStatic& entry, std::int32_t islandId);

// --- to monsters who eat them
std::int64_t GetItemBaseCostForMonster(std::int32_t id, std::int32_t islandId);
std::int32_t GetItemBaseXPForMonster(std::int64_t cost);
std::int32_t GetItemBaseCoinForMonster(std::int64_t cost);
std::int32_t GetItemBaseXPForMonster(std::int32_t id, std::int32_t count, std::int32_t islandId);
std::int32_t GetItemBaseCoinForMonster(std::int32_t id, std::int32_t count, std::int32_t islandId);

// --- all together; what the catalogue no longer has is worth nothing
std::int64_t coinValue(const InventoryEntityList& items);
std::int64_t sellValue(const InventoryEntityList& items);

}  // namespace quav
