#include "model/player/friend.h"

#include "model/player/player_state.h"

namespace quav {

void Friend::jsonKeys(JsonKeys& json) {
  json.key("user", userId);
  json.key("friend_code", friendCode);
  json.key("facebook_id", facebookId);
  json.key("gamecenter_id", gamecenterId);
  json.key("display_name", displayName);
  json.key("display_image", displayImage);
  json.key("display_message", displayMessage);
  json.key("level", level);
  json.key("is_favorite", isFavorite);
  json.key("date_created", dateCreated);
  json.key("last_login", lastLogin);
  json.key("is_banned", isBanned, false);
}

std::shared_ptr<Friend> Friend::makeFake(const PlayerState& player) {
  const PlayerInfo& info = player.info;
  auto made = std::make_shared<Friend>();
  made->userId = info.userId;
  made->friendCode = info.friendCode;
  made->facebookId = info.facebookId;
  made->displayName = "Pelko_" + info.friendCode;
  made->displayImage = info.displayImage;
  made->displayMessage = info.displayMessage;
  made->level = info.level;
  return made;
}

}  // namespace quav
