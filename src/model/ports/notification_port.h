#pragma once

#include "model/player/entities/inventory_entity.h"
#include "model/player/server_time.h"
#include "model/ports/port.h"

namespace quav {

class RecipeStatic;
class Structure;

// Something that the device should tell the player while the game is closed: the subject is ready.
struct WorkNotification {
  InventoryEntity subject;
  const RecipeStatic* recipe;  // none where two things make what nobody wrote down
  const Structure* structure;
  ServerTime due;
};

// The device's notifications, as far as structures use them.
class NotificationPort : public Port<NotificationPort> {
 public:
  virtual void update() {}  // in each frame in which the game can be played
  virtual void scheduleLocalNotification(const WorkNotification& /*notification*/) {}
  virtual void cancelFutureLocalNotification(const WorkNotification& /*notification*/) {}
};

}  // namespace quav
