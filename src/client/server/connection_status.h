#pragma once

#include <cstdint>

#include "base/event.h"
#include "model/player/server_time.h"

namespace quav {

// How the link to the game server is doing, and how long to leave it alone after requests that nobody
// answered. All times are the calendar's, as the device has it.
class ConnectionStatus {
 public:
  static constexpr std::int32_t RETRIES_BEFORE_PROMPT = 3;
  static constexpr std::int32_t RETRIES_BEFORE_RESTART = 5;

  bool timeToSend(ServerTime now);
  // The same request once more: an answer that answers nothing must not make the game ask in every frame.
  bool timeToRepeat(ServerTime now);
  std::int32_t timeToWait() const;  // in seconds, after a request
  bool isLoggedIn(ServerTime now);  // and has heard of the server lately
  bool isConnected(ServerTime now);

  void packetSent(ServerTime now);
  void packetReceived(ServerTime now);
  void loginAttempted() { ++loginAttempts; }
  void loginSuccessful(ServerTime now);

  Event<> ConnectionStatusChanged;
  void tellChanges();  // raises it when there was a login, or the wait is another one than before

  ServerTime lastLogin, lastSend, lastResponse;
  std::int32_t retryCount = -1;  // requests since the last answer, but for the first
  std::int32_t loginAttempts = -1;

 private:
  ServerTime toldLogin_;
  std::int32_t toldWait_ = 0;
};

}  // namespace quav
