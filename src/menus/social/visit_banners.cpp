#include "menus/social/visit_banners.h"

#include "client/game_server_state.h"
#include "commands/friends/visiting.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "island/game_state_manager.h"
#include "menus/social/player_names.h"
#include "menus/social/player_portrait.h"
#include "model/game/last_viewed.h"
#include "model/game/server_command_queue.h"
#include "model/player/player_info.h"
#include "model/rules/profile.h"
#include "ui/core/hud_port.h"
#include "ui/core/ui_manager.h"

namespace quav {

// --- LoadingIslandMenu

void LoadingIslandMenu::describe(TypeBuilder<LoadingIslandMenu>& type) {
  type.base<MenuScript>();
  type.needs<&LoadingIslandMenu::friendName_>();
}

void LoadingIslandMenu::Init(const std::string& displayName) {
  ScaleToScreen();
  MenuScript::Init();
  friendName_->setText(playerName(displayName));
  HudPort::current().Disable();
  GameServerState::Instance().visitUpdate.subscribe(this, [this](bool) { MenuScript::CloseMenu(); });
  // The server's player has never asked.
  GameStateManager::Instance().PlayerStateSynced.subscribe(this, [this] {
    if (countOutstanding<GameVisitFriend>() == 0) MenuScript::CloseMenu();
  });
}

void LoadingIslandMenu::CloseMenu() {
  if (!isClosing())
    GameServerState::Instance().lastViewed->visitsGivenUp = countOutstanding<GameVisitFriend>();
  MenuScript::CloseMenu();
}

void LoadingIslandMenu::Pop() {
  MenuScript::Pop();
  HudPort::current().Enable();
}

// --- VisitingIslandMenuScript

void VisitingIslandMenuScript::describe(TypeBuilder<VisitingIslandMenuScript>& type) {
  type.base<MenuScript>();
  type.needs<&VisitingIslandMenuScript::title_, &VisitingIslandMenuScript::usernameLabel_,
             &VisitingIslandMenuScript::playerPortrait_>();
}

void VisitingIslandMenuScript::Init() {
  MenuScript::Init();
  usernameLabel_->setText(playerName(shownProfile().displayName));
  playerPortrait_->ShowPlayer(shownProfile().displayImage);
}

// It would peek out behind whatever else is open.
void VisitingIslandMenuScript::OnFrame() {
  const auto menus = UIManager::Instance();
  title_->setActive(!menus || menus->TopMenu() == &object());
}

void VisitingIslandMenuScript::Leave() {
  allowPop = true;
  CloseMenu();
}

}  // namespace quav
