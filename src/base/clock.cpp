#include "base/clock.h"

#include <ctime>

namespace quav {
namespace {

std::int64_t millis(clockid_t clock) {
  timespec now{};
  clock_gettime(clock, &now);
  return std::int64_t{now.tv_sec} * 1000 + now.tv_nsec / 1'000'000;
}

}  // namespace

std::int64_t SystemClock::calendarMillis() const { return millis(CLOCK_REALTIME); }
std::int64_t SystemClock::bootMillis() const { return millis(CLOCK_BOOTTIME); }

}  // namespace quav
