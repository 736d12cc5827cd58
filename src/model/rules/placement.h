#pragma once

#include <cstdint>

namespace quav {

class EntityStatic;
class PlayerState;
class WorldEntity;
enum class ValidationCode : std::int32_t;

// Where things may stand. A code other than SUCCESS says why not. While the player visits a friend, the
// friend's level and grids decide as well.

// Not limbo, and not the place that stands for none.
constexpr bool isSpot(std::int32_t islandId, std::int32_t x, std::int32_t y) {
  return islandId != 0 && !(x == -1 && y == -1);
}
bool isAllowedOn(const EntityStatic& entry, std::int32_t islandId);  // some are only for certain islands
bool IsGridUnlocked(const PlayerState& player, std::int32_t islandId, std::int32_t gridId);
bool IsGridUnlocked(std::int32_t islandId, std::int32_t gridId);  // to whom the screens show

// --- something that is there already; `instanceId` does not stand in its own way
ValidationCode canMoveItem(const PlayerState& player, std::int32_t instanceId, std::int32_t islandId,
                           std::int32_t gridId, std::int32_t x, std::int32_t y, std::int32_t width,
                           std::int32_t height, bool flip);
ValidationCode canMoveItem(const PlayerState& player, const WorldEntity* entity, std::int32_t islandId,
                           std::int32_t gridId, std::int32_t x, std::int32_t y, bool flip);

// --- something new
// Monsters, structures and decorations are; all else is for the vault.
bool isPlaceable(const EntityStatic* entry);
ValidationCode IsEntityValidOnIsland(const EntityStatic* entry, std::int32_t islandId);
ValidationCode canPlaceItem(const PlayerState& player, const EntityStatic* entry, std::int32_t islandId,
                            std::int32_t gridId, std::int32_t x, std::int32_t y, bool flip);

}  // namespace quav
