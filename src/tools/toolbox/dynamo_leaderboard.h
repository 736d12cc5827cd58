#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/routine.h"
#include "model/json_keys.h"

namespace quav {

// The leaderboards in the cloud, apart from those that the game shows: scores and questions for the best,
// many in one request.
//
//   DynamoLeaderboard requests;
//   requests.postScore({"scores", "weekly", "", "ada"}, 1234).requestTop({"scores", "weekly"}, 10);
//   const auto answer = co_await
//   requests.send(DynamoLeaderboard::url(DynamoLeaderboard::Environment::Production));
class DynamoLeaderboard {
 public:
  enum class Environment { Development, Production };
  static std::string url(Environment environment);

  struct Board {
    void jsonKeys(JsonKeys& json);
    std::string table, leaderboard, meta{}, userId{};
    std::map<std::string, std::string> info{};
  };
  // Both only log an error once the requests are sent.
  DynamoLeaderboard& postScore(const Board& board, std::int64_t score);
  DynamoLeaderboard& requestTop(const Board& board, std::int32_t count);

  struct Entry {
    void jsonKeys(JsonKeys& json);
    std::string userId, meta;
    std::int64_t score = 0;
    JsonObject gameData{Table()};
  };
  struct LeaderboardData {
    void jsonKeys(JsonKeys& json);
    std::string name;
    std::int32_t limit = 0;
    std::vector<Entry> entries;
    std::int32_t playerRank = -1;
    std::int64_t playerScore = -1;
  };
  struct Response {
    Value error;
    std::optional<bool> isAccepted;              // of a score
    std::optional<LeaderboardData> leaderboard;  // of a question
  };
  struct Answer {
    int status = 0;
    // In the order of the requests; none when nobody could read them.
    std::optional<std::vector<Response>> responses;
  };
  Routine<Answer> send(std::string url);

 private:
  DynamoLeaderboard& add(JsonObjectBuilder request);

  List requests_;
  bool isSent_ = false;
};

}  // namespace quav
