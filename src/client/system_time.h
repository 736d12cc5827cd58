#pragma once

#include "base/clock.h"

namespace quav {

// For devices that stop counting the time since boot while they sleep: the calendar fills the gaps, and time
// never goes back. Linux counts on, so here the game uses the engine's clock as it is.
class SystemTime final : public Clock {
 public:
  explicit SystemTime(const Clock& device) : device_(device) {}

  std::int64_t GetTimeInMs() const { return device_.calendarMillis(); }
  std::int64_t GetTimeSinceBoot() const;

  std::int64_t calendarMillis() const override { return GetTimeInMs(); }
  std::int64_t bootMillis() const override { return GetTimeSinceBoot(); }

 private:
  // How far the two clocks may drift apart before the calendar is no longer believed.
  static constexpr std::int64_t upTimeAccuracy = 1000;
  static constexpr std::int64_t mostDrift = 2 * upTimeAccuracy + 5000;

  const Clock& device_;
  mutable bool isSynced_ = false;
  mutable std::int64_t lastSyncedBoot_ = 0, lastSyncedClock_ = 0;
  mutable std::int64_t lastClock_ = 0;  // the last time that was given out
  mutable std::int64_t skipTime_ = 0;   // added so far so that time never goes back
};

}  // namespace quav
