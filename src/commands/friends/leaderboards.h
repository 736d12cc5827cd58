#pragma once

#include "model/game/server_command.h"
#include "model/player/leaderboard_data.h"

namespace quav {

// --- who ships the most, and who helps the most

struct GameLeaderboardView : Command<1701, "leaderboard_view", ServerRequestCommand> {
  bool isAwaited() const override { return true; }
  ValidationCode checkValidity(PlayerState& player) override;  // it comes with the airship
};

template <class Board>
class ShippingLeaderboards : public ServerCommandResponse {
 public:
  void kindKeys(JsonKeys& json) override {
    // These say themselves in which format they are.
    JsonKeys keys = json.reading() ? JsonKeys(*json.reading(), json.reading()->getInt("dataFormat")) : json;
    keys.key("shipping_leaderboard", shipping);
    keys.key("shipping_monthly_leaderboard", monthlyShipping);
    keys.key("assist_leaderboard", assist);
    keys.key("assist_monthly_leaderboard", monthlyAssist);
  }

  Board shipping, monthlyShipping, assist, monthlyAssist;
};

// As servers answered once, which nobody shows any more.
struct ResponseLeaderboardView
    : Command<1711, "leaderboard_view_response", ShippingLeaderboards<LeaderboardInstance>> {
  void internalProcess(PlayerState&, MetricsData&) override {}
};

struct ResponseLeaderboardView_v2
    : Command<1713, "leaderboard_view_response", ShippingLeaderboards<LeaderboardData>> {
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
};

// --- which islands are liked the most

struct GameIslandLeaderboardView : Command<1703, "island_leaderboard_view", ServerRequestCommand> {
  bool isAwaited() const override { return true; }
  bool worksOnVisits() const override { return true; }
  auto fields() { return std::tie(islandId); }
  void ownKeys(JsonKeys& json) override {
    if (json.reading() || islandId >= 0) json.key("island", islandId, -1);
  }

  std::int32_t islandId = -1;  // for all
};

struct ResponseIslandLeaderboardView
    : Command<1712, "response_island_leaderboard_view", ServerCommandResponse> {
  void ownKeys(JsonKeys& json) override { json.key("board", leaderboard); }
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  LeaderboardData leaderboard;
};

// The player likes somebody's island: once, until the server lets the votes be forgotten.
struct GameIslandVote : Command<1702, "island_vote"> {
  bool worksOnVisits() const override { return true; }
  auto fields() { return std::tie(userId, islandId); }
  void ownKeys(JsonKeys& json) override {
    json.key("user", userId);
    json.key("island", islandId);
  }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::string userId;
  std::int32_t islandId = 0;
};

struct GameResetVoteBox : Command<1704, "reset_votes"> {
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
};

struct ResponseResetVoteBox : Command<1730, "response_reset_votes", ServerCommandResponse> {
  auto fields() { return std::tie(day); }
  void ownKeys(JsonKeys& json) override { json.key("nextReset", day, when); }
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  ServerTime day;  // from which on they may
};

}  // namespace quav
