#include "commands/account/sessions.h"

#include "model/game/game_server_state_base.h"
#include "model/player/player_state.h"
#include "model/ports/interface_port.h"
#include "model/ports/login_port.h"

namespace quav {

void AccountDelete::internalProcess(PlayerState& player, MetricsData&) {
  if (GameServerStateBase::isForFrontEnd) player.accountDeleted = true;
}

void GameLogout::internalProcess(PlayerState&, MetricsData&) {
  if (GameServerStateBase::isForFrontEnd) InterfacePort::current().showInFront("menu_popup_logging_out");
}

void ResponseGameLogout::internalProcess(PlayerState& player, MetricsData&) {
  if (!GameServerStateBase::isForFrontEnd) return;
  if (player.accountDeleted) LoginPort::current().ClearSaveData();
  GameServerStateBase::Instance().logOut(player.accountDeleted);
}

}  // namespace quav
