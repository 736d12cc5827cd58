#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "model/player/entities/inventory_entity.h"

namespace quav {

class IslandStatic;
class PlayerState;
class RecipeStatic;
class Structure;
class WorldEntityStatic;

// What a simulated player wants, and what it takes.

constexpr std::int32_t fewBeds = 3;  // from which on everything is kept for the castle
std::int32_t freeBeds(const PlayerState& player);
std::vector<std::shared_ptr<Structure>> structuresOf(const PlayerState& player);  // that stand on islands

// --- something new
struct Spot {
  std::int32_t grid = 0, x = 0, y = 0;
};
struct Wish {
  const WorldEntityStatic* entry = nullptr;
  std::int32_t island = 0;
  Spot spot;
};
std::optional<Spot> freeSpot(const PlayerState& player, const WorldEntityStatic& entry,
                             std::int32_t islandId);
Wish dearestWish(const PlayerState& player);
// Something that only pearls buy, for less than that.
Wish pearlWish(const PlayerState& player, std::int64_t lessThan);
// What all would cost that they could have at their level and do not: from the shop, to grow, and to settle.
std::int64_t priceOfWishes(const PlayerState& player);
// None while their level is too low, or they have all.
const IslandStatic* nextIsland(const PlayerState& player);
bool isSavingForIsland(const PlayerState& player);

// --- structures that grow
std::vector<std::shared_ptr<Structure>> growingStructures(const PlayerState& player);
InventoryEntityList upgradePrice(const Structure& structure);
std::int64_t coinsOf(const InventoryEntityList& cost);

// --- food and materials, by item
using ItemCounts = std::map<std::int32_t, std::int64_t>;
ItemCounts orderWishes(const PlayerState& player);
ItemCounts upgradeWishes(const PlayerState& player);
ItemCounts withParts(const PlayerState& player, ItemCounts total);
ItemCounts missingFor(const PlayerState& player, const ItemCounts& wishes);
bool canBeMade(const PlayerState& player, std::int32_t itemId);

// --- making them
bool isWorkshop(const Structure& structure);
const InventoryEntity* product(const RecipeStatic* recipe);  // the first thing that it yields
const RecipeStatic* whatToMake(const PlayerState& player, const Structure& structure,
                               const ItemCounts& wanted, bool onlyWanted);

}  // namespace quav
