#include "client/time_utils.h"

#include <algorithm>
#include <chrono>

#include "base/numbers.h"

namespace quav {
namespace {

using namespace std::chrono;

constexpr std::int64_t millisPerHour = 3'600'000;

std::int64_t addHours(std::int64_t time, std::int32_t hours) {
  return wrappingAdd<std::int64_t>(time, hours * millisPerHour);
}

std::int32_t yearOf(std::int64_t time) {
  // Further than any calendar goes.
  constexpr std::int64_t farOff = std::int64_t{400} * 366 * 24 * millisPerHour;
  const auto day = floor<days>(sys_time<milliseconds>(milliseconds(std::clamp(time, -farOff, farOff))));
  return static_cast<std::int32_t>(year_month_day(day).year());
}

struct Offsets {
  std::int32_t standard, daylight;
};

constexpr Offsets offsetsOf(TimeZone zone) {
  return zone == TimeZone::TZ_PACIFIC_STANDARD_TIME ? Offsets{-8, -7} : Offsets{0, 0};
}

// What the zone's clocks are ahead of UTC when they show this time.
std::int32_t offsetAt(std::int64_t local, TimeZone zone) {
  const DSTEntry summer = GetDSTEntry(yearOf(local));
  const Offsets offsets = offsetsOf(zone);
  return summer.startTime <= local && local < summer.endTime ? offsets.daylight : offsets.standard;
}

}  // namespace

DSTEntry GetDSTEntry(std::int32_t inYear) {
  const auto atNight = [](sys_days day) {
    return duration_cast<milliseconds>((day + 2h + 1s).time_since_epoch()).count();
  };
  return {atNight(year(inYear) / March / Sunday[2]), atNight(year(inYear) / November / Sunday[1])};
}

UnixTimeTZ utcToTZ(std::int64_t utc, TimeZone zone) {
  const std::int32_t offset = offsetAt(addHours(utc, offsetsOf(zone).standard), zone);
  return {addHours(utc, offset), offset};
}

UnixTimeTZ tzToUTC(UnixTimeTZ local) { return {addHours(local.time, -local.offset), 0}; }

std::int64_t tzToUTC(std::int64_t local, TimeZone zone) { return addHours(local, -offsetAt(local, zone)); }

}  // namespace quav
