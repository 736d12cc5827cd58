#include <algorithm>

#include "client/game_server_state.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/island_static.h"
#include "model/catalogue/monster_gene.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/structure_static.h"
#include "model/player/entity.h"

namespace quav {
namespace {

std::int32_t idOf(const EntityStatic* entry) { return entry ? entry->getDatabaseID() : 0; }

// What plays a role, by the operation that names it.
template <class T>
const T* role(const T* (PlayerStateStatic::*name)() const) {
  const PlayerStateStatic* tuning = GameServerStateBase::tuning();
  return tuning ? (tuning->*name)() : nullptr;
}

template <class T>
bool plays(const Entity& entity, const T* (PlayerStateStatic::*name)() const) {
  const T* wanted = role(name);
  return wanted && wanted->getDatabaseID() == entity.getEntityDatabaseID();
}

}  // namespace

const PlayerStateStatic* GameServerStateBase::tuning() {
  const GameStaticState* catalogue = GameServerState::Instance().getStaticData();
  return catalogue ? catalogue->getPlayerStaticState() : nullptr;
}

// --- items

std::int32_t GameServerStateBase::CoinsID() { return tuning() ? tuning()->getCoinsId() : 0; }
std::int32_t GameServerStateBase::DiamondsID() { return tuning() ? tuning()->getDiamondsId() : 0; }
std::int32_t GameServerStateBase::AdCoinID() { return idOf(role(&PlayerStateStatic::getAdcoins)); }
std::int32_t GameServerStateBase::XPID() { return idOf(role(&PlayerStateStatic::getXp)); }
std::int32_t GameServerStateBase::SpinnerStepID() { return idOf(role(&PlayerStateStatic::getSpinnerStep)); }
std::int32_t GameServerStateBase::SpinnerSpinID() { return idOf(role(&PlayerStateStatic::getSpinnerSpin)); }

bool GameServerStateBase::isCoins(const InventoryEntity& item) { return item.getDatabaseID() == CoinsID(); }
bool GameServerStateBase::isDiamonds(const InventoryEntity& item) {
  return item.getDatabaseID() == DiamondsID();
}
bool GameServerStateBase::isXP(const InventoryEntity& item) { return item.getDatabaseID() == XPID(); }
bool GameServerStateBase::isAdCoin(const InventoryEntity& item) { return item.getDatabaseID() == AdCoinID(); }
bool GameServerStateBase::isGene(const InventoryEntity& item) {
  const GameStaticState* catalogue = GameServerState::Instance().getStaticData();
  return catalogue && catalogue->gene(item.getDatabaseID());
}

// --- islands

const IslandStatic* GameServerStateBase::coreIsland() { return role(&PlayerStateStatic::getCoreIsland); }
const IslandStatic* GameServerStateBase::limboIsland() { return role(&PlayerStateStatic::getLimboIsland); }
const IslandStatic* GameServerStateBase::zodiacIsland() { return role(&PlayerStateStatic::getZodiacIsland); }
const IslandStatic* GameServerStateBase::island(std::int32_t islandId) {
  return findDefinition<IslandStatic>(islandId);
}
std::int32_t GameServerStateBase::coreIslandId() { return tuning() ? tuning()->getCoreIslandId() : 0; }

// --- structures

bool GameServerStateBase::isBoat(const Entity& entity) { return plays(entity, &PlayerStateStatic::getBoat); }
bool GameServerStateBase::isCastle(const Entity& entity) {
  return plays(entity, &PlayerStateStatic::getCastle);
}
bool GameServerStateBase::isCave(const Entity& entity) { return plays(entity, &PlayerStateStatic::getCave); }
bool GameServerStateBase::isWishingWell(const Entity& entity) {
  return plays(entity, &PlayerStateStatic::getWishingWell);
}
bool GameServerStateBase::isRift(const Entity& entity) { return plays(entity, &PlayerStateStatic::getRift); }
bool GameServerStateBase::isDeconstructor(const Entity& entity) {
  return plays(entity, &PlayerStateStatic::getDeconstructor);
}
bool GameServerStateBase::isTeleporter(const Entity& entity) {
  return plays(entity, &PlayerStateStatic::getTeleporter);
}
bool GameServerStateBase::isWhirlPool(const Entity& entity) {
  return plays(entity, &PlayerStateStatic::getWhirlPool);
}
bool GameServerStateBase::isHatchery(const Entity& entity) {
  return plays(entity, &PlayerStateStatic::getHatchery);
}
bool GameServerStateBase::isCrystalSpawner(const Entity& entity) {
  return plays(entity, &PlayerStateStatic::getCrystalSpawner);
}

// --- limits

std::int32_t GameServerStateBase::startingMarketSlots() {
  return tuning() ? tuning()->marketStartingSlots : 0;
}
std::int32_t GameServerStateBase::maxMarketSlots() { return tuning() ? tuning()->marketMaxSlots : 0; }
std::int32_t GameServerStateBase::maxMonsterLevel() { return tuning() ? tuning()->maxMonsterLevel : 0; }
std::int32_t GameServerStateBase::maxPlayerLevel() { return tuning() ? tuning()->maxPlayerLevel : 0; }

}  // namespace quav
