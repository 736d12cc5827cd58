#pragma once

#include "base/event.h"
#include "engine/scene/component.h"
#include "model/player/server_time.h"

namespace quav {

class ConnectionStatus;

// Tells the screens how the link to the game server is doing.
class ConnectionStatusRelay : public Component {
 public:
  static void describe(TypeBuilder<ConnectionStatusRelay>& type) { type.base<Component>(); }

  enum class Status { GOOD, WARNING, ERROR };
  Event<Status, Status> ConnectionStatusChanged;  // before and now

  static Status statusOf(ConnectionStatus& connection, ServerTime now);
  void OnFrame() override;

 private:
  void update();

  Status lastStatus_ = Status::GOOD;
  bool isSubscribed_ = false;
};

// Saves what has changed when the program ends.
class SystemEvents : public Component {
 public:
  static void describe(TypeBuilder<SystemEvents>& type) { type.base<Component>(); }
  void OnAppQuitting() override;
};

}  // namespace quav
