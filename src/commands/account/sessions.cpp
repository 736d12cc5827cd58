#include "commands/account/sessions.h"

#include "client/game_server_state.h"
#include "client/ports/interface_port.h"
#include "client/ports/login_port.h"
#include "client/saves/save_files.h"
#include "model/player/player_state.h"

namespace quav {

void AccountDelete::internalProcess(PlayerState& player, MetricsData&) {
  if (GameServerState::isForFrontEnd) player.accountDeleted = true;
}

void GameLogout::internalProcess(PlayerState&, MetricsData&) {
  if (GameServerState::isForFrontEnd) InterfacePort::current().showInFront("menu_popup_logging_out");
}

void ResponseGameLogout::internalProcess(PlayerState& player, MetricsData&) {
  GameServerState& game = GameServerState::Instance();
  game.requiresLogout = true;
  if (!player.accountDeleted) return;
  LoginPort::current().ClearSaveData();
  game.saves->clearState();
}

}  // namespace quav
