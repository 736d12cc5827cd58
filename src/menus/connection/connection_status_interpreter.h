#pragma once

#include "client/sign_in/connection_status_relay.h"
#include "engine/math.h"
#include "engine/scene/component.h"

namespace quav {

class SpriteWidget;

// Warns while the game server does not answer. When that goes on, the player is asked what to do.
class ConnectionStatusInterpreter : public Component {
 public:
  static void describe(TypeBuilder<ConnectionStatusInterpreter>& type);

  void ForceRestart();  // tells why, and begins again
  void OnStarted() override;

 private:
  void UpdateConnectionStatus(ConnectionStatusRelay::Status status);
  void closePopup();

  Ref<SpriteWidget> wifiBacking_;
  Color idleGoodColor_, warningColor_, errorColor_;
  Ref<SceneObject> activePopup_;
};

}  // namespace quav
