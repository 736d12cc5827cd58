#include "client/game_server_state.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/player_state_static.h"

namespace quav {
namespace {

const PlayerStateStatic* tuning() {
  const GameStaticState* catalogue = GameServerState::Instance().getStaticData();
  return catalogue ? catalogue->getPlayerStaticState() : nullptr;
}

}  // namespace

std::int32_t GameServerStateBase::CoinsID() { return tuning() ? tuning()->getCoinsId() : 0; }
std::int32_t GameServerStateBase::DiamondsID() { return tuning() ? tuning()->getDiamondsId() : 0; }
const IslandStatic* GameServerStateBase::coreIsland() {
  return tuning() ? tuning()->getCoreIsland() : nullptr;
}
const IslandStatic* GameServerStateBase::limboIsland() {
  return tuning() ? tuning()->getLimboIsland() : nullptr;
}
const IslandStatic* GameServerStateBase::island(std::int32_t islandId) {
  return findDefinition<IslandStatic>(islandId);
}

}  // namespace quav
