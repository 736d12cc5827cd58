#include "client/local/reliable_login_info.h"

#include "localization/vyk_localization.h"
#include "model/player/player_info.h"

namespace quav {

void ReliableLoginInfo::update(const std::string& signedIn, const PlayerInfo* player, const Saved& saved) {
  const bool isOther = signedIn != signedIn_;
  if (isOther) {
    signedIn_ = signedIn;
    userGameId.clear();
    displayName.reset();
    level = -1;
    isComplete_ = false;
  }
  if (isComplete_) return;
  if (player && !player->userGameId.empty()) {
    take(*player);
  } else if (isOther && !signedIn.empty()) {
    const std::optional<PlayerInfo> info = saved(signedIn);
    if (info && !info->userGameId.empty()) {
      take(*info);
    } else {
      userGameId = signedIn;
      loginUpdate(*this);
    }
  }
}

void ReliableLoginInfo::take(const PlayerInfo& player) {
  userGameId = player.userGameId;
  displayName = player.displayName.empty() ? Localize_Get("DEFAULT_PLAYER_NAME") : player.displayName;
  level = player.level;
  isComplete_ = true;
  loginUpdate(*this);
}

}  // namespace quav
