#pragma once

#include <map>
#include <memory>
#include <string>

#include "model/player/server_time.h"

namespace quav {

class Friend;
class LeaderboardData;
class Mailbox;
class NewsPaper;
class PlayerMarket;

// What the server last sent for menus to show. No rule depends on it.
struct LastViewed {
  std::shared_ptr<PlayerMarket> market;  // the player's own stall or another's
  std::shared_ptr<NewsPaper> paper;
  std::shared_ptr<Mailbox> mailList;
  std::map<std::string, std::shared_ptr<Friend>> friendsList;
  std::shared_ptr<LeaderboardData> shippingLeaderboard, assistLeaderboard, monthlyShippingLeaderboard,
      monthlyAssistLeaderboard;
  ServerTime lastLeaderboardRefresh;
};

}  // namespace quav
