/*
 * Opens the bulletin board menu once permission is given, and has DestroyNotification() called
 * when that menu raises its PopEvent.
 */
#include "views/landmarks/ui_bullitin_board.h"

#include "client/local/permission_manager.h"
#include "engine/scene/scene_object.h"
#include "ui/core/menu_script.h"
#include "ui/core/permissions.h"

namespace quav {

void UIBullitinBoard::DisplayMenu() {
  // The callback may run after the view is gone, so it holds a Ref and tests it.
  whenPermitted(PermissionManager::messagesKey, "PERMISSION_MORE_GAMES", [self = Ref(this)] {
    MenuScript* board = self ? self->openMenu("menu_bulletinboard") : nullptr;
    if (board) board->PopEvent.subscribe(self.get(), &UIBullitinBoard::DestroyNotification);
  });
}

}  // namespace quav
