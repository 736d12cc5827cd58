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
  const PlayerInfo& info = player.getInfo();
  auto made = std::make_shared<Friend>();
  made->userId = info.getUserId();
  made->friendCode = info.getFriendCode();
  made->facebookId = info.getFacebookId();
  made->displayName = "Pelko_" + info.getFriendCode();
  made->displayImage = info.getDisplayImage();
  made->displayMessage = info.getDisplayMessage();
  made->level = info.getLevel();
  return made;
}

}  // namespace quav
