#include "commands/account/account_sync.h"

#include "client/game_server_state.h"
#include "client/ports/login_port.h"
#include "client/saves/save_files.h"
#include "client/server/player_sync.h"
#include "model/player/player_state.h"
#include "model/rules/versions.h"

namespace quav {

void ResponseAccountSyncState::ownKeys(JsonKeys& json) {
  if (json.writing() && newSelf) json.writing()->add("player_state", newSelf->toJson());
  if (json.reading() && json.reading()->containsKey("player_state")) {
    newSelf =
        std::make_shared<PlayerState>(getClientVersion(), json.reading()->getJsonObject("player_state"));
  }
}

// Once is enough: in a replay the player is there already.
void ResponseAccountSyncState::internalProcess(PlayerState&, MetricsData&) {
  GameServerState& game = GameServerState::Instance();
  if (GameServerState::isForFrontEnd) game.playerSync->internalHandleSyncState(newSelf);
}

void ResponseGameLogout::internalProcess(PlayerState& player, MetricsData&) {
  GameServerState& game = GameServerState::Instance();
  game.requiresLogout = true;
  if (!player.accountDeleted) return;
  LoginPort::current().ClearSaveData();
  game.saves->clearState();
}

}  // namespace quav
