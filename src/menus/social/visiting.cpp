#include "menus/social/visiting.h"

#include "client/game_server_state.h"
#include "commands/friends/visiting.h"
#include "island/camera_scroller.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "menus/social/visit_banners.h"
#include "model/game/last_viewed.h"
#include "model/game/server_command_queue.h"
#include "ui/actions/player_action.h"
#include "ui/core/hud_port.h"
#include "ui/core/ui_manager.h"

namespace quav {

bool visitPlayer(const std::string& userId, std::int32_t islandId, const std::string& hostName,
                 bool showsError) {
  UIManager& menus = *UIManager::Instance();
  if (const CameraScroller* camera = CameraScroller::main(menus.scene())) camera->saveCameraSettings();
  const std::int32_t before = countOutstanding<GameVisitFriend>();
  if (!act<GameVisitFriend>({.showsError = showsError}, userId, islandId)) return false;
  GameServerState::Instance().lastViewed->visitsGivenUp = before;  // the player can be in one place only
  // Who gives up on the way is to find nothing selected whose menu has gone.
  if (const auto& grid = GameStateManager::Instance().grid) grid->DeselectEntity();
  menus.PopAll();
  if (auto* banner = menus.PushMenu<LoadingIslandMenu>("menu_loading_island")) banner->Init(hostName);
  return true;
}

}  // namespace quav
