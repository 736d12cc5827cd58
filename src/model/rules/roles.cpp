#include "model/rules/roles.h"

#include "client/game_server_state.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/structure_static.h"
#include "model/player/entity.h"
#include "model/player/inventory_entity.h"

namespace quav {
namespace {

std::int32_t idOf(const EntityStatic* entry) { return entry ? entry->getDatabaseID() : 0; }

bool plays(const Entity& entity, const EntityStatic* role) {
  return role && role->getDatabaseID() == entity.getEntityDatabaseID();
}

}  // namespace

const PlayerStateStatic& tuning() {
  static const PlayerStateStatic none;
  const GameStaticState* catalogue = GameServerState::Instance().getStaticData();
  const PlayerStateStatic* current = catalogue ? catalogue->getPlayerStaticState() : nullptr;
  return current ? *current : none;
}

// --- items

std::int32_t CoinsID() { return tuning().getCoinsId(); }
std::int32_t DiamondsID() { return tuning().getDiamondsId(); }
std::int32_t AdCoinID() { return idOf(tuning().getAdcoins()); }
std::int32_t XPID() { return idOf(tuning().getXp()); }
std::int32_t SpinnerStepID() { return idOf(tuning().getSpinnerStep()); }
std::int32_t SpinnerSpinID() { return idOf(tuning().getSpinnerSpin()); }

bool isCoins(const InventoryEntity& item) { return item.getDatabaseID() == CoinsID(); }
bool isDiamonds(const InventoryEntity& item) { return item.getDatabaseID() == DiamondsID(); }
bool isXP(const InventoryEntity& item) { return item.getDatabaseID() == XPID(); }
bool isAdCoin(const InventoryEntity& item) { return item.getDatabaseID() == AdCoinID(); }
bool isGene(const InventoryEntity& item) {
  const GameStaticState* catalogue = GameServerState::Instance().getStaticData();
  return catalogue && catalogue->gene(item.getDatabaseID());
}

// --- islands

const IslandStatic* coreIsland() { return tuning().getCoreIsland(); }
const IslandStatic* limboIsland() { return tuning().getLimboIsland(); }
const IslandStatic* zodiacIsland() { return tuning().getZodiacIsland(); }
std::int32_t coreIslandId() { return tuning().getCoreIslandId(); }

// --- structures

bool isBoat(const Entity& entity) { return plays(entity, tuning().getBoat()); }
bool isCastle(const Entity& entity) { return plays(entity, tuning().getCastle()); }
bool isCave(const Entity& entity) { return plays(entity, tuning().getCave()); }
bool isWishingWell(const Entity& entity) { return plays(entity, tuning().getWishingWell()); }
bool isRift(const Entity& entity) { return plays(entity, tuning().getRift()); }
bool isDeconstructor(const Entity& entity) { return plays(entity, tuning().getDeconstructor()); }
bool isTeleporter(const Entity& entity) { return plays(entity, tuning().getTeleporter()); }
bool isWhirlPool(const Entity& entity) { return plays(entity, tuning().getWhirlPool()); }
bool isHatchery(const Entity& entity) { return plays(entity, tuning().getHatchery()); }
bool isCrystalSpawner(const Entity& entity) { return plays(entity, tuning().getCrystalSpawner()); }

}  // namespace quav
