#pragma once

#include "model/player/server_time.h"

namespace quav {

// A window between two times, either of which may be open. It starts and ends inclusively; grace extends its
// end.
class EventTimer {
 public:
  EventTimer() = default;
  EventTimer(ServerTime start, ServerTime end) : start(start), end(end) {}
  void jsonKeys(JsonKeys& json) {
    json.keyUnless("start", start, {});
    json.keyUnless("end", end, {});
  }
  JsonObject toJson() const { return recordBuilder(*this).build(); }

  // Both are false before the start. Grace is in milliseconds.
  bool isActiveAt(ServerTime when, std::int32_t grace = 0) const;
  bool hasExpired(ServerTime when, std::int32_t grace = 0) const;
  bool isValid() const { return start.isValid() || end.isValid(); }

  std::int64_t secondsRemaining() const;  // negative once it is over
  std::string TimespanToExpiry() const;   // what the player reads; empty without an end
  std::string TimeLeft() const;           // the same as sales and goals say it, which never fall below 0

  ServerTime start, end;

 private:
  bool hasStartedBy(ServerTime when) const;
};

}  // namespace quav
