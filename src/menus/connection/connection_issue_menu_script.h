#pragma once

#include <cstdint>

#include "ui/popups/notification_script.h"

namespace quav {

class Button;

// The game server has not answered for a while. The game leaves it alone until the player wants to try again;
// when that has been in vain too often, it begins anew.
class ConnectionIssueMenuScript final : public NotificationScript {
 public:
  static void describe(TypeBuilder<ConnectionIssueMenuScript>& type);

  static constexpr int RETRIES_BEFORE_RESTART = 3;
  static constexpr int RETRY_INCREMENTS_BEFORE_REPROMPT = 2;  // requests without an answer

  void Init() override;
  void RetryConnection();
  void AndroidBackPressed() override {}

 protected:
  void Pop() override;

 private:
  void WaitForInput();
  void ConnectionStatus_ConnectionStatusUpdated();

  std::shared_ptr<void> pause_;  // of all that goes to the server
  Ref<Button> retryButton_;
  Ref<SceneObject> retryConnectionWidget_;  // shown while it tries
  std::int32_t reconnectionAttemptCount_ = 0;
  std::int32_t retriesOnReattempt_ = 0;
};

}  // namespace quav
