#include "model/rules/mail/token_box.h"

namespace quav {

TokenBox::TokenBox(int dataFormat, const JsonObject& json) {
  if (Value(json).isNull()) return;
  const JsonArray array = json.getJsonArray("token");
  for (std::int32_t i = 0, count = array.size(); i < count; ++i) {
    addToken(*createFromJson<TokenReward>(dataFormat, array.getJsonObject(i)));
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
