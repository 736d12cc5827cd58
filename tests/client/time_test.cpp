#include "client/system_time.h"
#include "client/time_utils.h"

namespace quav {
namespace {

constexpr std::int64_t hour = 3'600'000;

TEST(SystemTime, GoesOnWhileTheDeviceSleepsAndNeverGoesBack) {
  ManualClock device;
  device.calendar = 1'700'000'000'000;
  device.boot = 50'000;
  const SystemTime time(device);
  EXPECT_EQ(time.GetTimeSinceBoot(), 50'000);

  device.advance(1000);
  EXPECT_EQ(time.GetTimeSinceBoot(), 51'000);

  device.calendar += 3000;  // a short sleep in which the device did not count
  EXPECT_EQ(time.GetTimeSinceBoot(), 54'000);

  device.calendar -= hour;  // the player set the clock back
  EXPECT_EQ(time.GetTimeSinceBoot(), 54'000);
  device.advance(500);
  EXPECT_EQ(time.GetTimeSinceBoot(), 54'500);

  device.calendar += 24 * hour;  // and far ahead, which gains nothing
  EXPECT_EQ(time.GetTimeSinceBoot(), 54'500);
}

TEST(TimeUtils, PacificTimeKnowsSummer) {
  struct Case {
    std::int64_t utc;
    std::int32_t offset;
  };
  for (const auto& [utc, offset] : {
           Case{1'673'784'000'000, -8},  // 15 January 2023, 12:00
           Case{1'689'422'400'000, -7},  // 15 July 2023, 12:00
           Case{1'678'615'200'000, -8},  // 12 March 2023, 10:00, when the clocks show 02:00:00
           Case{1'678'615'201'000, -7},  // a second later
       }) {
    const UnixTimeTZ local = utcToTZ(utc, TimeZone::TZ_PACIFIC_STANDARD_TIME);
    EXPECT_EQ(local.offset, offset) << utc;
    EXPECT_EQ(local.time, utc + local.offset * hour);
    EXPECT_EQ(tzToUTC(local).time, utc);
  }
  EXPECT_EQ(utcToTZ(1'689'422'400'000, TimeZone::TZ_UNIVERSAL_TIME).offset, 0);
  EXPECT_EQ(tzToUTC(1'689'422'400'000 - 7 * hour, TimeZone::TZ_PACIFIC_STANDARD_TIME), 1'689'422'400'000);
  // Nonsense stays harmless.
  utcToTZ(std::numeric_limits<std::int64_t>::max(), TimeZone::TZ_PACIFIC_STANDARD_TIME);
  utcToTZ(std::numeric_limits<std::int64_t>::min(), TimeZone::TZ_PACIFIC_STANDARD_TIME);
}

}  // namespace
}  // namespace quav
