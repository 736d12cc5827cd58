#include "island/landmarks/ui_mailbox.h"

#include "client/game_server_state.h"
#include "engine/scene/scene_object.h"
#include "island/overlay/news_icons.h"
#include "menus/mail/mailbox_menu_script.h"
#include "model/player/player_state.h"
#include "model/rules/mail/mailbox.h"

namespace quav {

void UIMailbox::OnStarted() {
  UIStructure::OnStarted();
  GameServerState::Instance().mailboxUIUpdated.subscribe(this, [this] {
    if (!HasMenu()) play("done");
  });
}

void UIMailbox::DisplayMenu(const std::string& deepLinkedMail) {
  if (auto* menu = dynamic_cast<MailboxMenuScript*>(openMenu("menu_mailbox")))
    menu->deepLinkedMail = deepLinkedMail;
}

void UIMailbox::UpdateCraftingProgress() {
  const GameServerState& game = GameServerState::Instance();
  if (game.isVisiting()) return;
  const Mailbox* mailbox = game.uiPlayer->mailbox.get();
  const bool hasMail = mailbox && (mailbox->hasUncollectedMail() || mailbox->getNewMailCount() > 0);
  play(hasMail ? "done" : "idle");
  if (notificationIcon()) notificationIcon()->require<MailboxNotificationIcon>().set(hasMail);
}

}  // namespace quav
