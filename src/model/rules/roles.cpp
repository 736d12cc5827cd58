#include "model/rules/roles.h"

#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/game_server_state_base.h"
#include "model/player/entities/entity.h"
#include "model/player/entities/inventory_entity.h"

namespace quav {
namespace {

std::int32_t idOf(const EntityStatic* entry) { return entry ? entry->getDatabaseID() : 0; }

bool plays(const Entity& entity, const EntityStatic* role) {
  return role && role->getDatabaseID() == entity.staticData.Id();
}

}  // namespace

const PlayerStateStatic& tuning() {
  static const PlayerStateStatic none;
  const GameStaticState* catalogue = GameServerStateBase::Instance().getStaticData();
  const PlayerStateStatic* current = catalogue ? catalogue->playerStaticState.get() : nullptr;
  return current ? *current : none;
}

// --- items

std::int32_t CoinsID() { return tuning().coins.Id(); }
std::int32_t DiamondsID() { return tuning().diamonds.Id(); }
std::int32_t AdCoinID() { return idOf(tuning().adcoins); }
std::int32_t XPID() { return idOf(tuning().xp); }
std::int32_t SpinnerStepID() { return idOf(tuning().spinnerStep); }
std::int32_t SpinnerSpinID() { return idOf(tuning().spinnerSpin); }

bool isCoins(const InventoryEntity& item) { return item.getDatabaseID() == CoinsID(); }
bool isDiamonds(const InventoryEntity& item) { return item.getDatabaseID() == DiamondsID(); }
bool isXP(const InventoryEntity& item) { return item.getDatabaseID() == XPID(); }
bool isAdCoin(const InventoryEntity& item) { return item.getDatabaseID() == AdCoinID(); }
bool isGene(const InventoryEntity& item) {
  const GameStaticState* catalogue = GameServerStateBase::Instance().getStaticData();
  return catalogue && catalogue->gene(item.getDatabaseID());
}

// --- islands

const IslandStatic* coreIsland() { return tuning().coreIsland; }
const IslandStatic* limboIsland() { return tuning().limboIsland; }
const IslandStatic* zodiacIsland() { return tuning().zodiacIsland; }
std::int32_t coreIslandId() { return tuning().coreIsland.Id(); }

// --- structures

bool isBoat(const Entity& entity) { return plays(entity, tuning().boat); }
bool isCastle(const Entity& entity) { return plays(entity, tuning().castle); }
bool isCave(const Entity& entity) { return plays(entity, tuning().cave); }
bool isWishingWell(const Entity& entity) { return plays(entity, tuning().wishingWell); }
bool isRift(const Entity& entity) { return plays(entity, tuning().rift); }
bool isDeconstructor(const Entity& entity) { return plays(entity, tuning().deconstructor); }
bool isTeleporter(const Entity& entity) { return plays(entity, tuning().teleporter); }
bool isWhirlPool(const Entity& entity) { return plays(entity, tuning().whirlPool); }
bool isBreedingGround(const Entity& entity) { return plays(entity, tuning().breedingGround); }
// Also while the catalogue lacks it: it grows with the land.
bool isHatchery(const Entity& entity) { return entity.staticData.Id() == tuning().hatchery.Id(); }
bool isCrystalSpawner(const Entity& entity) { return plays(entity, tuning().crystalSpawner); }

}  // namespace quav
