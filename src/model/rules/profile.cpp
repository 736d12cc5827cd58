#include "model/rules/profile.h"

#include "model/game/game_server_state_base.h"
#include "model/player/player_state.h"

namespace quav {
namespace {

const PlayerState* shown() { return GameServerStateBase::Instance().uiPlayer.get(); }

}  // namespace

const PlayerInfo& shownProfile() {
  static const PlayerInfo nobody;
  return shown() ? shown()->info : nobody;
}

std::int64_t getPlayerItem(std::int32_t id) { return shown() ? shown()->inventory.count(id) : 0; }

std::string getPlayerUserID() { return shown() ? shown()->info.userId : "MISSING_USER_ID"; }
std::string getPlayerFriendCode() { return shown() ? shown()->info.friendCode : "MISSING_PLAYER"; }

void updatePlayerName(const std::string& name) {
  GameServerStateBase::Instance().activePlayer->info.displayName = name;
}

}  // namespace quav
