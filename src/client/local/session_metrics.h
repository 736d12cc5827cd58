#pragma once

#include <cstdint>

#include "base/event.h"
#include "model/player/server_time.h"

namespace quav {

class PlayerState;

// How long and how often the player plays. A session ends when the game was away for more than half a minute,
// and is reported when it comes back: after a restart too, because the device keeps what this knows.
class SessionMetrics {
 public:
  explicit SessionMetrics(ServerTime now) : sessionStart(now) {}
  void fromJson(const JsonObject& json);  // what is missing stays as it is
  JsonObject toJson(ServerTime now) const;

  void tick(const PlayerState& player, ServerTime now);  // every frame in which the game can be played
  // Tells once in a player's life of their tenth login and the like.
  void tellMilestones(std::int32_t logins, ServerTime dateCreated, ServerTime now);
  Event<> Changed;  // the device is to keep it

  std::int64_t timeBetweenSessions = -1;  // between the last two, in milliseconds

 private:
  void sendSessionEvent(const PlayerState& player, ServerTime now) const;

  ServerTime sessionStart;
  struct Milestones {  // that are still to come
    bool logins10 = true, logins30 = true, logins100 = true, day7 = true;
  } ahead_;
  ServerTime sessionEnd;  // the last frame in which somebody played; 0 while there was none
};

}  // namespace quav
