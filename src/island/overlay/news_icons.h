#pragma once

#include <memory>

#include "island/overlay/notification_icon.h"

namespace quav {

class ServerCommand;

// Icons over what only the server knows about. They ask it for news when they appear; the view sees in the
// player's data whether there is something to tell.
class ServerNewsIcon : public NotificationIcon {
 public:
  static void describe(TypeBuilder<ServerNewsIcon>& type) { type.base<NotificationIcon>(); }
  void Init(UIGameEntity& view) override;
  void UpdateStatus() override;
  void set(bool hasNews) { setVisible(hasNews && ToggleEnabled()); }

 protected:
  virtual std::shared_ptr<ServerCommand> request() const = 0;
};

class MailboxNotificationIcon final : public ServerNewsIcon {
 public:
  static void describe(TypeBuilder<MailboxNotificationIcon>& type) { type.base<ServerNewsIcon>(); }
  void Init(UIGameEntity& view) override;  // also asks when the server says that there is new mail

 protected:
  std::shared_ptr<ServerCommand> request() const override;
};

class MarketNotificationIcon final : public ServerNewsIcon {
 public:
  static void describe(TypeBuilder<MarketNotificationIcon>& type) { type.base<ServerNewsIcon>(); }

 protected:
  std::shared_ptr<ServerCommand> request() const override;
};

// There is something on the bulletin board that the player has not seen.
class BulletinBoardNotificationIcon final : public NotificationIcon {
 public:
  static void describe(TypeBuilder<BulletinBoardNotificationIcon>& type) { type.base<NotificationIcon>(); }
  void Init(UIGameEntity& view) override;
  void UpdateStatus() override;
};

}  // namespace quav
