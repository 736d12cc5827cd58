#pragma once

#include <cstdint>
#include <map>

#include "model/player/server_time.h"

namespace quav {

// Something that the player was granted at one moment, to be collected later.
struct TokenReward {
  void jsonKeys(JsonKeys& json) {
    json.key("time", timestamp);
    json.key("entity", entityId);
    json.key("count", count);
  }

  ServerTime timestamp;
  std::int32_t entityId = 0;
  std::int32_t count = 0;
};

// The player's token rewards by their times, one for each.
class TokenBox {
 public:
  using Tokens = std::map<std::int64_t, TokenReward>;

  TokenBox() = default;
  TokenBox(int dataFormat, const JsonObject& json);  // empty for an object over nothing
  JsonObject toJson() const;

  const Tokens& getTokenDictionary() const { return tokens; }
  bool containsTokenWithID(std::int64_t time) const { return tokens.contains(time); }
  void addToken(const TokenReward& reward);  // throws when there is one of that time already
  void removeToken(std::int64_t time) { tokens.erase(time); }

  ServerTime lastCheckedAutoCollect;

 private:
  Tokens tokens;
};

}  // namespace quav
