#pragma once

#include <memory>
#include <string>
#include <vector>

#include "model/json_keys.h"

namespace quav {

class PlayerInfo;

// A named leaderboard with its entries, and where the player stands on it.
class LeaderboardData {
 public:
  struct Entry {
    void jsonKeys(JsonKeys& json);
    std::string ToString() const;

    std::string userId;
    std::string meta;
    std::int32_t score = 0;
    std::shared_ptr<PlayerInfo> player;  // needed for writing
  };

  LeaderboardData() = default;
  LeaderboardData(std::string name, std::int32_t limit) : name(std::move(name)), limit(limit) {}
  LeaderboardData(int dataFormat, const JsonObject& json) { readRecord(*this, dataFormat, json); }
  void jsonKeys(JsonKeys& json);
  JsonObject toJson() const { return recordBuilder(*this).build(); }

  std::string name;
  std::int32_t limit = 0;  // of entries
  std::vector<Entry> entries;
  std::int32_t playerRank = -1;  // from 0; -1 until somebody knows it
  std::int32_t playerScore = -1;
};

// A leaderboard as the player looks at it: a stretch of players with their ranks in the whole world.
struct LeaderboardInstance {
  void jsonKeys(JsonKeys& json);
  JsonObject toJson() const { return recordBuilder(*this).build(); }

  std::vector<std::shared_ptr<PlayerInfo>> leaderboardItems;
  std::vector<std::int32_t> leaderboardItemsGlobalRanks;  // may be left out
  std::int32_t playerRank = 0;
  std::int32_t playerScore = 0;
};

}  // namespace quav
