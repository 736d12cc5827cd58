#include "island/overlay/news_icons.h"

#include "client/game_server_state.h"
#include "client/local/local_data.h"
#include "commands/mail/mail.h"
#include "commands/market/views.h"
#include "model/game/validation_code.h"
#include "model/rules/profile.h"

namespace quav {

void ServerNewsIcon::Init(UIGameEntity& view) {
  NotificationIcon::Init(view);
  SetSprite(alphaSprite_);
  set(false);
  UpdateStatus();
}

void ServerNewsIcon::UpdateStatus() {
  if (GameServerState::disableServer) return;
  GameServerState& game = GameServerState::Instance();
  if (game.isVisiting() || game.tryCommand(request()) != ValidationCode::SUCCESS) set(false);
}

void MailboxNotificationIcon::Init(UIGameEntity& view) {
  ServerNewsIcon::Init(view);
  GameServerState::Instance().mailboxUIUpdated.subscribe(this, &MailboxNotificationIcon::UpdateStatus);
}

std::shared_ptr<ServerCommand> MailboxNotificationIcon::request() const {
  return GameServerState::Instance().command<GameMailRefresh>();
}

std::shared_ptr<ServerCommand> MarketNotificationIcon::request() const {
  return GameServerState::Instance().command<GameMarketView>(getPlayerUserID());
}

void BulletinBoardNotificationIcon::Init(UIGameEntity& view) {
  NotificationIcon::Init(view);
  SetSprite(alphaSprite_);
  LocalData& local = *GameServerState::Instance().local;
  for (BulletinList* list : {&local.bulletinNews, &local.socialLinks}) {
    list->Loaded.subscribe(this, &BulletinBoardNotificationIcon::UpdateStatus);
  }
  UpdateStatus();
}

void BulletinBoardNotificationIcon::UpdateStatus() {
  const LocalData& local = *GameServerState::Instance().local;
  setVisible(ToggleEnabled() && (local.bulletinNews.getUnseenNews() || local.socialLinks.getUnseenNews()));
}

}  // namespace quav
