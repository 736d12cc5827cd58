#pragma once

#include <cstdint>
#include <memory>

#include "model/player/server_time.h"

namespace quav {

class LeaderboardData;
class NewsPaper;
class PlayerMarket;

// What the server last sent for menus to show, or is to send. No rule depends on it.
struct LastViewed {
  std::shared_ptr<PlayerMarket> market;  // the player's own stall or another's
  std::shared_ptr<NewsPaper> paper;
  std::shared_ptr<LeaderboardData> shippingLeaderboard, assistLeaderboard, monthlyShippingLeaderboard,
      monthlyAssistLeaderboard;
  ServerTime lastLeaderboardRefresh;
  std::int32_t visitsGivenUp = 0;  // so many of the next answers take the player nowhere any more
};

}  // namespace quav
