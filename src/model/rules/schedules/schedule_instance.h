#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "model/player/entities/event_timer.h"

namespace quav {

enum class ScheduleType : std::int32_t { SCHEDULE = 0, RIFT = 0, CURRENCY_SALE = 1 };

// One round of a schedule: the windows in which something is open. Each question is about the current frame,
// and the first window in the list that fits answers it, be it the earliest or not.
class ScheduleInstance {
 public:
  ScheduleInstance() = default;
  virtual ~ScheduleInstance() = default;
  virtual void jsonKeys(JsonKeys& json);
  JsonObject toJson() const { return recordBuilder(*this).build(); }

  bool isActive() const;
  bool isActiveAt(ServerTime when) const;
  std::int64_t timeRemaining() const;  // in seconds; 0 while closed, negative in a window without an end
  std::int64_t TimeUntilOpen() const;  // in seconds; 0 when nothing comes any more
  ServerTime NextStartTime() const;    // not valid without a next or current window
  ServerTime CurrentStartTime() const;
  std::string timeToExpiry() const;  // for the player to read

  std::string id;
  std::string schedule_id;
  std::int32_t client_version = 0;  // the lowest static-data version for which it holds
  std::int64_t start_time = 0;
  std::string name;
  ScheduleType type = ScheduleType::SCHEDULE;
  std::vector<EventTimer> eventStartTimes;

 private:
  const EventTimer* openWindow() const;
};

}  // namespace quav
