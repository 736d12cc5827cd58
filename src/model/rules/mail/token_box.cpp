#include "model/rules/mail/token_box.h"

#include "base/containers.h"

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
  addNew(tokens, "tokens", reward.timestamp.getLong(), reward);
}

}  // namespace quav
