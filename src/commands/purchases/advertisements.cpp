#include "commands/purchases/advertisements.h"

#include "model/game/game_server_state_base.h"
#include "model/player/player_state.h"

namespace quav {

void ResponseAdSegmentData::internalProcess(PlayerState& player, MetricsData&) {
  player.adData = segmentData;
  if (GameServerStateBase::isForFrontEnd) GameServerStateBase::Instance().AdSegmentDataUpdated();
}

}  // namespace quav
