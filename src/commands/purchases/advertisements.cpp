#include "commands/purchases/advertisements.h"

#include "client/game_server_state.h"
#include "model/player/player_state.h"

namespace quav {

void ResponseAdSegmentData::internalProcess(PlayerState& player, MetricsData&) {
  player.adData = segmentData;
  if (GameServerState::isForFrontEnd) GameServerState::Instance().AdSegmentDataUpdated();
}

}  // namespace quav
