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

  const std::string& getUserId() const { return userId; }
  const std::string& getFriendCode() const { return friendCode; }
  const std::string& getFacebookId() const { return facebookId; }
  const std::string& getGameCenterId() const { return gamecenterId; }
  const std::string& getDisplayName() const { return displayName; }
  const std::string& getDisplayImage() const { return displayImage; }
  const std::string& getDisplayMessage() const { return displayMessage; }
  std::int32_t getLevel() const { return level; }
  bool getIsFavorite() const { return isFavorite; }
  void setIsFavorite(bool favorite) { isFavorite = favorite; }
  ServerTime getDateCreated() const { return dateCreated; }
  ServerTime getLastLogin() const { return lastLogin; }
  bool getIsBanned() const { return isBanned; }

 private:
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
