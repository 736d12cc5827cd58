#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/platform/service_desk.h"

namespace quav {

class Clock;

// Tells the player something while the game is away. They are listed here; while the player is away, the
// desktop shows them if it has timers for that.
class Notifications {
 public:
  enum class Permission { unknown, pending, granted, denied };
  struct Channel {
    std::string id, name, description{};
    int importance = 3;
  };
  struct Notification {
    std::string title, text{};
    std::int64_t due = 0;  // milliseconds since 1970 in UTC
    std::string channel{}, icon{};
    bool isHiddenInGame = false;
    int id = 0;  // given by `schedule`
  };

  Notifications(ServiceDesk& desk, const Clock& clock, bool hasDesktop)
      : desk_(desk), clock_(clock), hasDesktop_(hasDesktop) {}

  // The window is minimised or closes, and the desktop takes over; and the player is back.
  void playerLeaves() const;
  void playerReturns() const;

  void requestPermission();
  Permission permission() const { return permission_; }

  void addChannel(Channel channel);  // in place of the one of that id
  const std::vector<Channel>& channels() const { return channels_; }
  int schedule(Notification notification);
  void cancel(int id);  // whether it is still to come or already shown
  void cancelScheduled() { scheduled_.clear(); }
  void clearShown() { shown_.clear(); }
  const std::vector<Notification>& scheduled() const { return scheduled_; }
  const std::vector<Notification>& shown() const { return shown_; }

  // From the game's servers. The token by which they reach this device comes a while after registering.
  void registerRemote();
  void unregisterRemote();
  const std::string& remoteToken() const { return remoteToken_; }

  Script<bool> permissions;  // granted?
  Script<std::string> tokens;

  void step();

 private:
  ServiceDesk& desk_;
  const Clock& clock_;
  bool hasDesktop_;
  Permission permission_ = Permission::unknown;
  std::vector<Channel> channels_;
  std::vector<Notification> scheduled_, shown_;
  int lastId_ = 0;
  std::string remoteToken_;
  int registration_ = 0;  // a token that comes after its registration ended counts no more
};

}  // namespace quav
