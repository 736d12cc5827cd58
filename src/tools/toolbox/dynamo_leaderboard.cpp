#include "tools/toolbox/dynamo_leaderboard.h"

#include "base/log.h"
#include "engine/engine.h"
#include "engine/http/http.h"
#include "json/json_array.h"
#include "json/json_serializer.h"
#include "tools/toolbox/tool_setting.h"

namespace quav {
namespace {

DynamoLeaderboard::Response readResponse(const Value& value) {
  const JsonObject object(value);
  DynamoLeaderboard::Response response{.error = object.get("error"), .isAccepted = {}, .leaderboard = {}};
  const Value result = object.get("result");
  if (result.kind() == Value::Kind::boolean) {
    response.isAccepted = result.boolean();
  } else if (!result.isNull()) {
    response.leaderboard = fromJson<DynamoLeaderboard::LeaderboardData>(result);
  }
  return response;
}

std::optional<std::vector<DynamoLeaderboard::Response>> readResponses(const std::string& body) {
  const Value list = JsonSerializer::Decode(body);
  if (!list.isList()) return {};
  std::vector<DynamoLeaderboard::Response> responses;
  try {
    for (const Value& element : list.list()) responses.push_back(readResponse(element));
  } catch (const Error& error) {
    Log::error("The leaderboards' answer cannot be read: {}", error.what());
    return {};
  }
  return responses;
}

}  // namespace

std::string DynamoLeaderboard::url(Environment environment) {
  return toolSetting("QUAV_LEADERBOARDS") +
         (environment == Environment::Production ? "/production/db" : "/dev/db");
}

// --- what is asked

void DynamoLeaderboard::Board::jsonKeys(JsonKeys& json) {
  json.key("table", table);
  json.key("leaderboard", leaderboard);
  json.key("meta", meta);
  json.key("userId", userId);
  json.key("info", info);
}

DynamoLeaderboard& DynamoLeaderboard::postScore(const Board& board, std::int64_t score) {
  return add(recordBuilder(board).add("score", score));
}
DynamoLeaderboard& DynamoLeaderboard::requestTop(const Board& board, std::int32_t count) {
  return add(recordBuilder(board).add("request", count));
}
DynamoLeaderboard& DynamoLeaderboard::add(JsonObjectBuilder request) {
  if (isSent_) {
    Log::error("RequestCollection already sent!");
  } else {
    requests_.push_back(request);
  }
  return *this;
}

Routine<DynamoLeaderboard::Answer> DynamoLeaderboard::send(std::string url) {
  isSent_ = true;
  HttpRequest request("POST", std::move(url),
                      JsonObjectBuilder().add("requests", requests_).build().ToString());
  request.headers = {{"Content-Type", "application/json"}};
  const HttpAnswer answer = co_await Engine::current().http().send(std::move(request));
  constexpr int ok = 200;
  if (answer.status == 0) co_return Answer{};
  if (answer.status != ok) co_return Answer{answer.status, std::vector<Response>()};
  co_return Answer{answer.status, readResponses(answer.body)};
}

// --- what is answered

void DynamoLeaderboard::Entry::jsonKeys(JsonKeys& json) {
  json.key("userId", userId);
  json.key("meta", meta);
  json.key("score", score);
  json.key("gameData", gameData);
}

void DynamoLeaderboard::LeaderboardData::jsonKeys(JsonKeys& json) {
  json.key("name", name);
  json.key("limit", limit);
  json.key("entries", entries, {});
  json.key("playerRank", playerRank, -1);
  json.key("playerSore", playerScore, -1);  // the service's own spelling
}

}  // namespace quav
