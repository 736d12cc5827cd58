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

// How much a player can keep: monsters in beds, items in the vault.

// --- beds of an island: the castle's, and the hotel's for who is stored
std::int32_t bedCount(const PlayerState& player, std::int32_t islandId);
std::int32_t storageBedCount(const PlayerState& player, std::int32_t islandId);
std::int32_t usedBeds(const PlayerState& player, std::int32_t islandId);
std::int32_t usedStorageBeds(const PlayerState& player, std::int32_t islandId);
std::int32_t usedBedsAndStorage(const PlayerState& player, std::int32_t islandId);
// Only the core island's end.
ValidationCode HasEnoughBed(const PlayerState& player, const EntityStatic* entry, std::int32_t islandId);

// --- the vault
std::int32_t getPlayerInventoryUsed(const PlayerState& player);
std::int32_t getPlayerInventoryLimit(const PlayerState& player);
ValidationCode HasEnoughInventorySpace(const PlayerState& player, const InventoryEntityList& items);

}  // namespace quav
