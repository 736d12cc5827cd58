#include "model/player/leaderboard_data.h"

#include "model/player/player_info.h"

namespace quav {
namespace {

// Players stand in these lists with what their profile shows.
std::shared_ptr<PlayerInfo> playerOf(const JsonObject& json, int dataFormat) {
  return std::make_shared<PlayerInfo>(dataFormat, json);
}

}  // namespace

void LeaderboardData::Entry::jsonKeys(JsonKeys& json) {
  json.key("user", userId);
  json.key("meta", meta);
  json.key("score", score);
  constexpr const char* playerKey = "player";
  if (json.reading()) {
    player = playerOf(json.reading()->getJsonObject(playerKey), json.dataFormat());
  } else if (player) {
    json.writing()->add(playerKey, player->toBasicJson());
  } else {
    throw NullAccessError("the leaderboard's entry of " + userId + " has no player");
  }
}

std::string LeaderboardData::Entry::ToString() const { return fmt::format("{}({}-{})", score, userId, meta); }

void LeaderboardData::jsonKeys(JsonKeys& json) {
  json.key("name", name);
  json.key("limit", limit);
  json.key("entries", entries);
  json.key("playerRank", playerRank);
  json.key("playerSore", playerScore);
}

void LeaderboardInstance::jsonKeys(JsonKeys& json) {
  json.key("playerRank", playerRank);
  json.key("playerScore", playerScore);
  constexpr const char* itemsKey = "leaderboardItems";
  if (json.reading()) {
    for (const JsonObject& player : json.reading()->getJsonArray(itemsKey).objects()) {
      leaderboardItems.push_back(playerOf(player, json.dataFormat()));
    }
  } else {
    JsonArrayBuilder players;
    for (const std::shared_ptr<PlayerInfo>& player : leaderboardItems) players.add(player->toBasicJson());
    json.writing()->add(itemsKey, players);
  }
  json.keyUnless("leaderboardItemsGlobalRanks", leaderboardItemsGlobalRanks, {});
}

}  // namespace quav
