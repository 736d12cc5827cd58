#pragma once

#include <cstdint>

namespace quav {

// The time zones that the game's calendar knows.
enum class TimeZone {
  TZ_UNIVERSAL_TIME,
  TZ_PACIFIC_STANDARD_TIME,
};

// Milliseconds since 1970 on a clock that is so many hours ahead of UTC.
struct UnixTimeTZ {
  std::int64_t time = 0;
  std::int32_t offset = 0;
};

// Summer time in North America: from the second Sunday in March to the first one in November, at two.
struct DSTEntry {
  std::int64_t startTime = 0;  // as the clocks show it in winter
  std::int64_t endTime = 0;
};
DSTEntry GetDSTEntry(std::int32_t year);

UnixTimeTZ utcToTZ(std::int64_t utc, TimeZone zone);
inline UnixTimeTZ utcToTZ(UnixTimeTZ utc, TimeZone zone) { return utcToTZ(utc.time, zone); }
UnixTimeTZ tzToUTC(UnixTimeTZ local);
std::int64_t tzToUTC(std::int64_t local, TimeZone zone);

}  // namespace quav
