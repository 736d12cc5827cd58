#include "client/system_time.h"

namespace quav {

std::int64_t SystemTime::GetTimeSinceBoot() const {
  const std::int64_t calendar = device_.calendarMillis();
  const std::int64_t upTime = device_.bootMillis();

  std::int64_t passed = calendar - lastSyncedClock_;
  const std::int64_t drift = lastSyncedBoot_ + passed - upTime;
  if (!isSynced_ || drift > mostDrift || drift < -mostDrift) {
    lastSyncedBoot_ = upTime;
    lastSyncedClock_ = calendar;
    passed = 0;
  }
  std::int64_t now = lastSyncedBoot_ + passed + skipTime_;
  if (isSynced_ && now < lastClock_) {
    skipTime_ += lastClock_ - now;
    now = lastClock_;
  }
  isSynced_ = true;
  return lastClock_ = now;
}

}  // namespace quav
