#include "island/landmarks/ui_bullitin_board.h"

#include "client/local/permission_manager.h"
#include "engine/scene/scene_object.h"
#include "services/ads/newsflash_manager.h"
#include "ui/core/menu_script.h"
#include "ui/core/permissions.h"

namespace quav {

void UIBullitinBoard::OnStarted() {
  UIStructure::OnStarted();
  NewsflashManager::Instance()->LoadNewsflash();  // its icon tells of what is new
}

void UIBullitinBoard::DisplayMenu() {
  whenPermitted(PermissionManager::messagesKey, "PERMISSION_MORE_GAMES", [self = Ref(this)] {
    MenuScript* board = self ? self->openMenu("menu_bulletinboard") : nullptr;
    if (board) board->PopEvent.subscribe(self.get(), &UIBullitinBoard::DestroyNotification);
  });
}

}  // namespace quav
