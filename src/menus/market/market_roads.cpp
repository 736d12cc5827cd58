#include "menus/market/market_roads.h"

#include "client/game_server_state.h"
#include "engine/scene/scene_object.h"
#include "island/entities/ui_game_entity.h"
#include "island/popups/notification_no_space.h"
#include "menus/context/contextbar_functions.h"
#include "ui/core/menu_script.h"
#include "ui/core/ui_manager.h"

namespace quav {

MenuScript* followWith(MenuScript& menu, std::string_view nextMenu) {
  auto* view = menu.target ? menu.target->get<UIGameEntity>() : nullptr;
  UIManager::Instance()->PopSpecificMenu(&menu.object());
  return view ? view->openMenu(nextMenu) : openMenu(nextMenu);
}

std::function<bool(ValidationCode)> tellsFullVault(SceneObject* market) {
  return [view = Ref(market)](ValidationCode code) {
    const bool isTold = code == ValidationCode::INSUFFICIENT_INVENTORY_SPACE && view &&
                        !GameServerState::Instance().isVisiting();
    if (isTold) NotificationNoSpace::DisplayVaultFull(*view);
    return isTold;
  };
}

}  // namespace quav
