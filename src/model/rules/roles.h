#pragma once

#include <cstdint>

namespace quav {

class Entity;
class InventoryEntity;
class IslandStatic;
class PlayerStateStatic;

// The numbers that hold for everybody, and the definitions that play fixed roles in the rules: this is the
// cave, these are coins. Without a catalogue nothing plays any role.

const PlayerStateStatic& tuning();

// --- items
std::int32_t CoinsID();
std::int32_t DiamondsID();
std::int32_t AdCoinID();
std::int32_t XPID();
std::int32_t SpinnerStepID();
std::int32_t SpinnerSpinID();
bool isCoins(const InventoryEntity& item);
bool isDiamonds(const InventoryEntity& item);
bool isXP(const InventoryEntity& item);
bool isAdCoin(const InventoryEntity& item);
bool isGene(const InventoryEntity& item);

// --- islands
const IslandStatic* coreIsland();
std::int32_t coreIslandId();
const IslandStatic* limboIsland();  // where stored and travelling entities are
const IslandStatic* zodiacIsland();

// --- structures
bool isBoat(const Entity& entity);
bool isCastle(const Entity& entity);
bool isCave(const Entity& entity);
bool isWishingWell(const Entity& entity);
bool isRift(const Entity& entity);
bool isDeconstructor(const Entity& entity);
bool isTeleporter(const Entity& entity);
bool isWhirlPool(const Entity& entity);
bool isBreedingGround(const Entity& entity);
bool isHatchery(const Entity& entity);
bool isCrystalSpawner(const Entity& entity);

}  // namespace quav
