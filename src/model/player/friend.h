#pragma once

#include <string>

#include "model/player/server_time.h"

namespace quav {

class PlayerState;

// Another player whom this one has as a friend.
class Friend {
 public:
  Friend() = default;
  explicit Friend(const JsonObject& json) { readRecord(*this, 0, json); }
  static std::shared_ptr<Friend> makeFake(const PlayerState& player);  // company for a game without a server
  void jsonKeys(JsonKeys& json);
  JsonObject toJson() const { return recordBuilder(*this).build(); }

  std::string userId;
  std::string friendCode;
  std::string facebookId;
  std::string gamecenterId;
  std::string displayName;
  std::string displayImage;
  std::string displayMessage;
  std::int32_t level = 1;
  bool isFavorite = false;
  ServerTime dateCreated, lastLogin;
  bool isBanned = false;
};

}  // namespace quav
