#include "model/player/server_time.h"

#include <array>
#include <limits>

#include "client/game_server_state.h"

namespace quav {
namespace {

constexpr std::int64_t newYear2024 = 1704067200000;  // a Monday

TEST(ServerTime, DaysAndWeeksTurnWithTheClientVersion) {
  struct Case {
    int clientVersion;
    std::int64_t time, nextDay, startOfWeek;
  };
  constexpr std::int64_t hour = millisPerHour, day = millisPerDay;
  const Case cases[] = {
      {16072, newYear2024 + 15 * hour, newYear2024 + day + 15 * hour, newYear2024 - 9 * hour},
      {16071, newYear2024 + 15 * hour, newYear2024 + day + 12 * hour, newYear2024 - 12 * hour},
      {16072, newYear2024 + 15 * hour - 1, newYear2024 + 15 * hour, newYear2024 - 9 * hour},
      {16072, newYear2024 + 6 * day + 15 * hour, newYear2024 + 7 * day + 15 * hour,
       newYear2024 + 6 * day + 15 * hour},
  };
  auto& game = GameServerState::Instance();
  for (const Case& one : cases) {
    game.clientVersion = one.clientVersion;
    EXPECT_EQ(ServerTime(one.time).nextDay().getLong(), one.nextDay);
    EXPECT_EQ(ServerTime(one.time).startOfWeek().getLong(), one.startOfWeek);
  }
  GameServerState::Initialize();
}

TEST(ServerTime, TheEndOfTimeHasADayToo) {
  constexpr std::int64_t last = std::numeric_limits<std::int64_t>::max(),
                         first = std::numeric_limits<std::int64_t>::min();
  for (const std::int64_t time : {last, first}) {  // the sanitizers look on
    EXPECT_EQ(ServerTime(time).nextDay(), ServerTime(time).nextDay());
    EXPECT_EQ(ServerTime(time).startOfWeek(), ServerTime(time).startOfWeek());
  }
}

TEST(ServerTime, CountsWholeSecondsAndGridPoints) {
  EXPECT_EQ(ServerTime(1500).elapsedSeconds(ServerTime(0)), -1);
  EXPECT_EQ(ServerTime(0).elapsedSeconds(ServerTime(1999)), 1);
  EXPECT_EQ(ServerTime(25).nextTimeframe(10, 3).getLong(), 33);
  EXPECT_EQ(ServerTime(23).nextTimeframe(10, 3).getLong(), 33);
  EXPECT_EQ(ServerTime(25).nextTimeframe(0, 3).getLong(), 3);
  ServerTime time(5);
  time.internalSetSeconds(2);
  time.addMinutes(100'000);  // more milliseconds than 32 bits hold
  EXPECT_EQ(time.getLong(), 6'000'002'000);
}

TEST(ServerTime, PacksIntoTwoNumbers) {
  for (const std::int64_t time :
       {std::int64_t{-1}, std::int64_t{4294967296}, std::numeric_limits<std::int64_t>::min()}) {
    std::array<std::int32_t, 2> two;
    ServerTime(time).write2ints(two);
    ServerTime back;
    back.read2ints(two);
    EXPECT_EQ(back.getLong(), time);
  }
  std::array<std::int32_t, 1> one;
  EXPECT_THROW(ServerTime(1).write2ints(one), RangeError);
}

}  // namespace
}  // namespace quav
