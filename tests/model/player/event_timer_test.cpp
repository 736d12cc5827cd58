#include "model/player/entities/event_timer.h"

#include "localization/texts.h"
#include "model/player/entities/limited_collection_timer.h"
#include "model/test_catalogue.h"

namespace quav {
namespace {

TEST(EventTimer, IsAWindow) {
  struct Case {
    std::int64_t start, end, when;
    std::int32_t grace;
    bool active, expired;
  };
  const Case cases[] = {
      {0, 0, 50, 0, true, false},        {0, 0, 0, 0, false, false},        {100, 200, 99, 0, false, false},
      {100, 200, 100, 0, true, false},   {100, 200, 200, 0, true, false},   {100, 200, 201, 0, false, true},
      {100, 200, 500, 300, true, false}, {100, 200, 501, 300, false, true}, {100, 0, 9999, 0, true, false},
  };
  for (const Case& one : cases) {
    const EventTimer timer{ServerTime(one.start), ServerTime(one.end)};
    EXPECT_EQ(timer.isActiveAt(ServerTime(one.when), one.grace), one.active) << one.when;
    EXPECT_EQ(timer.hasExpired(ServerTime(one.when), one.grace), one.expired) << one.when;
    EXPECT_EQ(createFromJson<EventTimer>(0, timer.toJson())->toJson().ToString(), timer.toJson().ToString());
  }
  EXPECT_EQ(EventTimer().toJson().ToString(), "{}");
  EXPECT_FALSE(EventTimer().isValid());
}

TEST(EventTimer, TellsTheTimeLeft) {
  setTexts({{"LABEL_SALE_TIME_REMAINING_DAYS", "{DAYS}d {HOURS}h {MINUTES}m, {DAYS}!"},
            {"LABEL_SALE_TIME_REMAINING_HOURS", "{HOURS}h {MINUTES}m {SECONDS}s"}});
  GameServerState::Instance().updateFrameTime(ServerTime(1'000'000'000));
  const auto text = [](std::int64_t seconds) {
    return EventTimer(ServerTime(), ServerTime(1'000'000'000 + seconds * 1000)).TimespanToExpiry();
  };
  EXPECT_EQ(text(86399), "23:59:59");
  EXPECT_EQ(text(5 * 3600 + 3 * 60 + 9), "05:03:09");
  EXPECT_EQ(text(-5), "-00:00:05");
  EXPECT_EQ(text(-90061), "-1.01:01:01");
  EXPECT_EQ(text(26 * 3600), "1d 2h 0m, 1!");
  EXPECT_EQ(EventTimer().TimespanToExpiry(), "");

  const auto left = [](std::int64_t seconds) {
    return EventTimer(ServerTime(), ServerTime(1'000'000'000 + seconds * 1000)).TimeLeft();
  };
  EXPECT_EQ(left(5 * 3600 + 9), "5h 0m 9s");
  EXPECT_EQ(left(26 * 3600), "1d 2h 0m, 1!");
  EXPECT_EQ(left(-5), "0h 0m 0s");
  setTexts({});
  GameServerState::Initialize();
}

TEST(LimitedCollectionTimer, BanksNoTimeBeyondItsLimit) {
  const ServerTime start(1'000'000);
  const auto after = [&](std::int64_t seconds) { return ServerTime(start.getLong() + seconds * 1000); };

  LimitedCollectionTimer some(4, 200, 400, start);
  EXPECT_EQ(some.currentCount(after(1000)), 3);
  EXPECT_EQ(some.secondsToNextSpawn(after(1000)), 200);
  EXPECT_TRUE(some.collectOne(after(1000)));
  EXPECT_EQ(some.currentCount(after(1000)), 2);
  some.forceSpawn();
  EXPECT_EQ(some.currentCount(after(1000)), 3);

  LimitedCollectionTimer full(4, 200, 400, start);
  EXPECT_EQ(full.currentCount(after(5000)), 4);
  EXPECT_EQ(full.secondsToNextSpawn(after(5000)), -1);
  EXPECT_TRUE(full.collectOne(after(5000)));
  EXPECT_EQ(full.currentCount(after(5000)), 3);
  EXPECT_EQ(full.secondsToNextSpawn(after(5000)), 300);

  LimitedCollectionTimer never(4, 0, 0, start);
  EXPECT_EQ(never.currentCount(after(5000)), 0);
  EXPECT_FALSE(never.collectOne(after(5000)));
}

}  // namespace
}  // namespace quav
