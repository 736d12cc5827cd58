#include "model/rules/mail/token_box.h"

namespace quav {

TokenBox::TokenBox(int dataFormat, const JsonObject& json) {
  if (Value(json).isNull()) return;
  for (const TokenReward& reward : fromJson<std::vector<TokenReward>>(json.get("token"), dataFormat)) {
    addToken(reward);
  }
  if (json.containsKey("last_timestamp")) lastCheckedAutoCollect = ServerTime("last_timestamp", json);
}

JsonObject TokenBox::toJson() const {
  JsonArrayBuilder array;
  for (const auto& [time, reward] : tokens) array.add(recordBuilder(reward));
  JsonObjectBuilder json;
  json.add("token", array);
  return lastCheckedAutoCollect.SaveToJson("last_timestamp", json).build();
}

void TokenBox::addToken(const TokenReward& reward) {
  const std::int64_t time = reward.timestamp.getLong();
  if (!tokens.emplace(time, reward).second)
    throw ArgumentError(fmt::format("two tokens have the time {}", time));
}

}  // namespace quav
