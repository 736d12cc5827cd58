#include "island/landmarks/ui_mailbox.h"

#include "client/game_server_state.h"
#include "engine/scene/scene_object.h"
#include "island/overlay/news_icons.h"
#include "model/player/player_state.h"
#include "model/rules/mail/mailbox.h"
#include "ui/core/menu_script.h"

namespace quav {

void UIMailbox::OnStarted() {
  UIStructure::OnStarted();
  GameServerState::Instance().mailboxUIUpdated.subscribe(this, [this] {
    if (!HasMenu()) play("done");
  });
}

void UIMailbox::DisplayMenu(const std::string& deepLinkedMail) {
  MenuScript* menu = openMenu("menu_mailbox");
  if (menu) menu->object().send("ShowGifts", deepLinkedMail);
}

void UIMailbox::UpdateCraftingProgress() {
  const GameServerState& game = GameServerState::Instance();
  if (game.isVisiting()) return;
  const Mailbox* mailbox = game.uiPlayer->mailbox.get();
  const bool hasMail = mailbox && mailbox->hasNews();
  play(hasMail ? "done" : "idle");
  if (notificationIcon() && !looksLocked())
    notificationIcon()->require<MailboxNotificationIcon>().set(hasMail);
}

}  // namespace quav
