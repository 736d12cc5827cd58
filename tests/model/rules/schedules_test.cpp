#include "model/rules/schedules/schedules.h"
#include "model/content_ids.h"

#include <fmt/chrono.h>

#include "base/log.h"
#include "model/content_game.h"
#include "model/game/server_command_queue.h"
#include "model/test_catalogue.h"

namespace quav {
namespace {

constexpr std::int32_t monster = 200;

struct ScheduleTest : testing::Test, ContentGame {
  // Windows in seconds from now.
  static std::string rift(const std::string& id, std::vector<std::pair<int, int>> windows,
                          const std::string& more = "") {
    std::string times;
    for (const auto& [from, to] : windows) {
      times += fmt::format(R"({}{{"start":{}, "end":{}}})", times.empty() ? "" : ", ", start + from * 1000,
                           start + to * 1000);
    }
    return fmt::format(R"({{"id":"{}", "event_start_times":[{}], "monsters":[{}, {}], "islands":[{}]{}}})",
                       id, times, monster, redMonster, homeIsland, more);
  }
  static std::shared_ptr<RiftScheduleInstance> read(const std::string& text) {
    return createFromJson<RiftScheduleInstance>(-1, readJson(text));
  }
  static JsonObject reply(const std::string& rifts) { return readJson("{\"rs\": [" + rifts + "]}"); }

  Ref<Schedules> schedules = Schedules::Instance();
};

TEST_F(ScheduleTest, TheFirstWindowThatFitsAnswers) {
  const auto one = read(rift("a", {{-10, 5}, {500, 900}, {100, 200}}));
  EXPECT_EQ(one->timeRemaining(), 5);
  EXPECT_EQ(one->TimeUntilOpen(), 500);
  EXPECT_EQ(one->CurrentStartTime().getLong(), start - 10'000);
  pass(5000);  // both ends belong to it
  EXPECT_TRUE(one->isActive());
  EXPECT_EQ(one->timeRemaining(), 0);
  pass(1);
  EXPECT_FALSE(one->isActive());
  EXPECT_EQ(one->timeToExpiry(), "EXPIRED");
  EXPECT_EQ(read(R"({"event_start_times":[], "monsters":[], "islands":[]})")->NextStartTime().isValid(),
            false);
  EXPECT_THROW(read(R"({"monsters":[], "islands":[]})"), Error);
}

TEST_F(ScheduleTest, StatusIsToldWhenItChanges) {
  const auto one = read(rift("a", {{0, 10}, {100, 200}}, R"(, "openSoonSecond":50)"));
  std::vector<std::pair<RiftStatus, RiftStatus>> changes;
  const Tracked listener;
  one->OnRiftStatusChange.subscribe(&listener, [&](RiftScheduleInstance&, RiftStatus now, RiftStatus before) {
    changes.emplace_back(now, before);
  });
  for (int second = 0; second < 120; ++second) {
    one->UpdateRiftStatus();
    pass(1000);
  }
  using enum RiftStatus;
  const std::vector<std::pair<RiftStatus, RiftStatus>> expected = {
      {Closed, Open}, {OpenSoon, Closed}, {Open, OpenSoon}};
  EXPECT_EQ(changes, expected);
}

TEST_F(ScheduleTest, BonusesHoldWhereTheirListsDo) {
  const auto amountOn = [&](const std::string& lists, std::int32_t island) {
    const auto one = read(rift("a", {},
                               R"(, "fragment_amount_bonus_v2":[{)" + lists +
                                   R"("modifiers":[{"modifier":{"integer":3}, "operator":0}]}])"));
    return one->GetFragmentAmountWithBonuses(10, monster, redMonster, island).IntegralPart() != 10;
  };
  EXPECT_TRUE(amountOn("", 2));
  EXPECT_TRUE(amountOn(R"("islands":[2], )", 2));
  EXPECT_FALSE(amountOn(R"("islands":[1], )", 2));
  EXPECT_FALSE(amountOn(R"("islands":[], )", 2));
  EXPECT_TRUE(amountOn(R"("islands":[], )", -1));
  game().staticDataVersion = 14864;
  EXPECT_FALSE(amountOn("", 2));
}

TEST_F(ScheduleTest, OfSeveralTheOneThatClosesFirstShows) {
  schedules->Init({}, {},
                  reply(rift("a", {{0, 300}}) + "," + rift("b", {{0, 120}}) + "," + rift("c", {{9, 99}})));
  EXPECT_EQ(schedules->GetShortestRiftTimeOnIsland(homeIsland), 120);
  EXPECT_EQ(schedules->GetShortestRiftTime(), 120);
  EXPECT_EQ(schedules->getRiftScheduleInstance(homeIsland, monster)->id, "b");
  EXPECT_EQ(schedules->getRiftScheduleInstance(homeIsland, redMonster), nullptr);
  pass(119'001);  // less than a second is no time
  schedules->UpdateRiftStatus();
  EXPECT_EQ(schedules->getRiftScheduleInstance(homeIsland, monster)->id, "a");
  pass(180'000);
  schedules->UpdateRiftStatus();
  EXPECT_FALSE(schedules->IsAnyRiftOpen());
  EXPECT_EQ(schedules->GetShortestRiftTime(), -1);
}

TEST_F(ScheduleTest, TheLogCanListThem) {
  const Tracked listener;
  std::string told;
  Log::onLog().subscribe(&listener, [&](const LogRecord& record) { told += record.text; });
  schedules->Init({}, {}, reply(rift("a", {{0, 300}}, R"(, "schedule_id":"s")")));
  pass(1000);
  schedules->printRiftSchedules();
  const std::string end = schedules->getRiftScheduleInstanceById("a")->timeToExpiry();
  const std::string times = fmt::format("Start Time: {:%Y-%m-%d, %H:%M:%S} End Time: {}\n\n",
                                        fmt::gmtime(std::time_t{start / 1000}), end);
  EXPECT_EQ(told, fmt::format("Id: a Schedule Id: s\n{}Monster Id: {}\nMonster Id: {}\n", times, monster,
                              redMonster));
}

TEST_F(ScheduleTest, RepliesAreAddedWhileCommandsAreOut) {
  schedules->Init(ServerTime(7), ServerTime(8), reply(rift("a", {{0, 300}})));
  game().currentQueue = std::make_shared<ServerCommandQueue>(readJson(R"({"commands": [{}]})"));
  schedules->Init(ServerTime(9), ServerTime(10), reply(rift("b", {{0, 300}})));
  EXPECT_TRUE(schedules->getRiftScheduleInstanceById("a") && schedules->getRiftScheduleInstanceById("b"));
  EXPECT_EQ(schedules->nextScheduleRefresh.getLong(), 7);

  game().currentQueue = nullptr;
  EXPECT_THROW(schedules->Init(ServerTime(9), ServerTime(10), reply(rift("c", {}) + R"(, {"id": "broken"})")),
               Error);
  EXPECT_TRUE(schedules->getRiftScheduleInstanceById("a"));
  EXPECT_EQ(schedules->lastScheduleUpdated.getLong(), 8);

  schedules->Init(ServerTime(9), ServerTime(10), reply(rift("c", {})));
  EXPECT_FALSE(schedules->getRiftScheduleInstanceById("a"));
  EXPECT_EQ(schedules->nextScheduleRefresh.getLong(), 9);
}

TEST_F(ScheduleTest, SavedOnesComeBack) {
  schedules->Init(ServerTime(7), ServerTime(8), reply(rift("a", {{0, 300}})));
  EXPECT_TRUE(schedules->SetRiftSeen(homeIsland));
  EXPECT_FALSE(schedules->SetRiftSeen(homeIsland));
  const JsonObject saved = readJson(schedules->toJson().ToString());
  schedules->Init({}, {}, reply(""));
  schedules->LoadSchedulesFromFile(saved, false);
  EXPECT_EQ(schedules->toJson().ToString(), saved.ToString());
  EXPECT_FALSE(schedules->SetRiftSeen(homeIsland));
  schedules->LoadSchedulesFromFile(saved, true);
  EXPECT_FALSE(schedules->nextScheduleRefresh.isValid());
  schedules->LoadSchedulesFromFile(readJson(R"({"next_refresh_timestamp": 9, "rift_schedules": 1})"), false);
  EXPECT_FALSE(schedules->nextScheduleRefresh.isValid());  // the server sends them again
}

}  // namespace
}  // namespace quav
