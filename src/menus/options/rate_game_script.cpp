#include "menus/options/rate_game_script.h"

#include "client/game_server_state.h"
#include "client/local/player_options.h"
#include "engine/scene/template.h"
#include "menus/context/contextbar_functions.h"
#include "model/player/player_state.h"
#include "model/ports/interface_port.h"
#include "services/support_desk.h"
#include "ui/core/ui_manager.h"

namespace quav {

void RateGameScript::describe(TypeBuilder<RateGameScript>& type) {
  type.base<MenuScript>();
  type.operation("GotoPositive", &RateGameScript::GotoPositive);
  type.operation("GotoNegative", &RateGameScript::GotoNegative);
  type.operation("Rate", &RateGameScript::Rate);
  type.operation("ContactSupport", &RateGameScript::ContactSupport);
}

void RateGameScript::Init() {
  ScaleToScreen();
  MenuScript::Init();
}

void RateGameScript::goOn(const char* menuName) {
  CloseMenu();
  openMenu(menuName, UIManager::Instance()->frontPopupRoot.get());
}

void RateGameScript::Rate() {
  CloseMenu();
  const GameServerState& game = GameServerState::Instance();
  PlayerOptions& options = playerOptions();
  options.rateGame = {game.clientVersion, game.activePlayer->info.level};
  options.Save();
  InterfacePort::current().openStorePage();
}

void RateGameScript::ContactSupport() {
  CloseMenu();
  writeToSupport();
}

}  // namespace quav
