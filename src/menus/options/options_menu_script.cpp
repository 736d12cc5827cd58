#include "menus/options/options_menu_script.h"

#include "client/game_server_state.h"
#include "client/local/player_options.h"
#include "client/sign_in/vyk_auth.h"
#include "commands/account/sessions.h"
#include "engine/assets/assets.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "engine/ui/layout/layout.h"
#include "localization/vyk_localization.h"
#include "ui/core/ui_manager.h"
#include "ui/popups/confirmation_script.h"

namespace quav {

void OptionsMenuScript::describe(TypeBuilder<OptionsMenuScript>& type) {
  type.base<OptionPageScript>();
  type.needs<&OptionsMenuScript::doors_, &OptionsMenuScript::cheatButton_, &OptionsMenuScript::bindButton_,
             &OptionsMenuScript::logOutButton_>();
  type.operation("Open", &OptionsMenuScript::Open);
  type.operation("showAuth", &OptionsMenuScript::showAuth);
  type.operation("ShowCheats", &OptionsMenuScript::ShowCheats);
  type.operation("Logout", &OptionsMenuScript::Logout);
}

void OptionsMenuScript::OnStarted() {
  OptionPageScript::OnStarted();
  const bool isOnline = !GameServerState::disableServer;  // otherwise nobody has signed in
  bindButton_->setActive(isOnline && VykAuth::Instance() && VykAuth::Instance()->isBindable);
  logOutButton_->setActive(isOnline);
  cheatButton_->setActive(playerOptions().offersCheats);
  doors_->reposition();
}

void OptionsMenuScript::Open(const std::string& menuName) {
  UIManager::Instance()->QueueMenu(menuName);
  CloseMenu();
}

// What the game knows of the account. The sign-in's own pages lie over that, where it has any.
void OptionsMenuScript::showAuth() {
  if (!GameServerState::disableServer && VykAuth::Exists()) VykAuth::Instance()->show();
  Open("menu_account_info");
}

void OptionsMenuScript::ShowCheats() {
  CloseMenu();
  if (const auto cheats = engine().assets().find<Template>("developer/cheats")) cheats->copy(scene());
}

void OptionsMenuScript::Logout() { ask(Localize_Get("CONFIRMATION_LOGOUT"), this, signOut); }

void signOut() {
  GameServerState& game = GameServerState::Instance();
  game.tryCommand(game.command<GameLogout>());
}

}  // namespace quav
