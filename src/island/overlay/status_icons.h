#pragma once

#include "island/overlay/notification_icon.h"

namespace quav {

// Icons that ask once a second, as their views tick, whether there is still something to tell.
class StatusIcon : public NotificationIcon {
 public:
  static void describe(TypeBuilder<StatusIcon>& type) { type.base<NotificationIcon>(); }
  void Init(UIGameEntity& view) override;
};

// Something that the structure has made can be collected.
class CraftingNotificationIcon final : public StatusIcon {
 public:
  static void describe(TypeBuilder<CraftingNotificationIcon>& type);
  void UpdateStatus() override;

 private:
  bool hideOnInventoryFull_ = false;
};

// The monster has made coins.
class MonsterCoinCollectIcon final : public StatusIcon {
 public:
  static void describe(TypeBuilder<MonsterCoinCollectIcon>& type) { type.base<StatusIcon>(); }
  void UpdateStatus() override;
};

// The player has what the monster wishes for.
class OrderReadyNotificationIcon final : public StatusIcon {
 public:
  static void describe(TypeBuilder<OrderReadyNotificationIcon>& type) { type.base<StatusIcon>(); }
  void UpdateStatus() override;
};

// Marks a favourite, and says the same by another picture.
class MonsterBonusIcon final : public StatusIcon {
 public:
  static void describe(TypeBuilder<MonsterBonusIcon>& type);
  void UpdateStatus() override;

 private:
  AlphaSprite requirementsMetIcon_;
};

}  // namespace quav
