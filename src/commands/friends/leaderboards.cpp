#include "commands/friends/leaderboards.h"

#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/game_server_state_base.h"
#include "model/game/last_viewed.h"
#include "model/player/player_state.h"
#include "model/rules/roles.h"

namespace quav {

// --- who ships the most

ValidationCode GameLeaderboardView::checkValidity(PlayerState& player) {
  const EntityStatic* airship = tuning().boat;
  return airship && player.info.level < airship->level ? ValidationCode::INSUFFICIENT_LEVEL
                                                       : ValidationCode::SUCCESS;
}

void ResponseLeaderboardView_v2::internalProcess(PlayerState&, MetricsData&) {
  LastViewed& viewed = *GameServerStateBase::Instance().lastViewed;
  viewed.shippingLeaderboard = std::make_shared<LeaderboardData>(shipping);
  viewed.assistLeaderboard = std::make_shared<LeaderboardData>(assist);
  viewed.monthlyShippingLeaderboard = std::make_shared<LeaderboardData>(monthlyShipping);
  viewed.monthlyAssistLeaderboard = std::make_shared<LeaderboardData>(monthlyAssist);
  viewed.lastLeaderboardRefresh = when;
}

// --- which islands are liked the most

void ResponseIslandLeaderboardView::internalProcess(PlayerState&, MetricsData&) {
  if (GameServerStateBase::isForFrontEnd)
    GameServerStateBase::Instance().IslandLeaderboardResponseReceived(leaderboard);
}

ValidationCode GameIslandVote::checkValidity(PlayerState& player) {
  return player.voterBox.canVote(userId, islandId) ? ValidationCode::SUCCESS : ValidationCode::LIMIT_EXCEEDED;
}

void GameIslandVote::internalProcess(PlayerState& player, MetricsData&) {
  player.voterBox.addVote(userId, islandId);
}

ValidationCode GameResetVoteBox::checkValidity(PlayerState& player) {
  return player.voterBox.checkCanReset(when) ? ValidationCode::SUCCESS : ValidationCode::LIMIT_EXCEEDED;
}

void GameResetVoteBox::internalProcess(PlayerState& player, MetricsData&) { player.voterBox.reset(when); }

void ResponseResetVoteBox::internalProcess(PlayerState& player, MetricsData&) {
  player.voterBox.nextReset = day;
}

}  // namespace quav
