#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "base/event.h"

namespace quav {

class PlayerInfo;

// Who is signed in, as far as anybody knows: the load screens and the support want it before there is a
// player.
class ReliableLoginInfo {
 public:
  // Every frame: the account that the login overlay names, or "", and what the game knows of its player, or
  // none. Until it knows anything, the account's save is asked once.
  using Saved = std::function<std::optional<PlayerInfo>(const std::string& userGameId)>;
  void update(const std::string& signedIn, const PlayerInfo* player, const Saved& saved);

  Event<const ReliableLoginInfo&> loginUpdate;  // more is known; not when somebody signs out

  std::string userGameId;                  // "" when nobody is signed in
  std::optional<std::string> displayName;  // in the player's language when there is none
  std::int32_t level = -1;                 // -1 while nobody knows

 private:
  void take(const PlayerInfo& player);

  std::string signedIn_;
  bool isComplete_ = false;
};

}  // namespace quav
