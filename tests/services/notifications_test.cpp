#include "engine/platform/notifications.h"

#include "base/log.h"
#include "client/local/local_data.h"
#include "commands/account/profile.h"
#include "engine/platform/platform.h"
#include "engine/platform/temporary_folder.h"
#include "model/game/played_game.h"
#include "services/vyk_notifications.h"
#include "services/vyk_social.h"

namespace quav {
namespace {

struct Device {
  TemporaryFolder folder;
  ManualClock calendar;
};

struct NotificationsTest : testing::Test, Device, PlayedGame {
  NotificationsTest() : PlayedGame({.data = folder.path, .clock = &calendar}) {
    calendar.calendar = start;
    game().setClock(calendar);
    GameServerState::disableServer = true;
    begin();
  }
  ~NotificationsTest() override {
    GameServerState::disableServer = false;
    NotificationPort::install(nullptr);
  }

  void begin() {  // the game, once more
    GameServerState::finishSaving();
    VykNotifications::install();
    frames();
  }
  void frames(int count = 255) {
    while (count-- > 0) {
      engine.frame(0.01);
      NotificationPort::current().update();
    }
  }
  WorkNotification work(std::int32_t subject, const Structure& where, std::int64_t millis) {
    return {InventoryEntity(subject, 1), nullptr, &where, ServerTime(calendar.calendar + millis)};
  }
  void plan(std::int32_t subject, const Structure& where, std::int64_t millis) {
    NotificationPort::current().scheduleLocalNotification(work(subject, where, millis));
  }
  // In how many milliseconds each is due.
  std::vector<std::int64_t> due() {
    std::vector<std::int64_t> times;
    for (const auto& one : device.scheduled()) times.push_back(one.due - calendar.calendar);
    return times;
  }
  using Times = std::vector<std::int64_t>;

  Notifications& device = engine.platform().notifications();
  Structure nest{breedingGround, 1, 0}, workshop{castle, 2, 0};
};

TEST_F(NotificationsTest, EachEggIsToldOnceAndOfOtherWorkTheLast) {
  plan(pipfrond, nest, 2400);
  EXPECT_EQ(due(), Times{});
  std::string log;
  const Tracked reader;
  Log::onLog().subscribe(&reader, [&](const LogRecord& line) { log += line.text.substr(0, 24) + "|"; });
  for (const int millis : {10'000, 12'000, 12'600}) plan(pipfrond, nest, millis);
  EXPECT_EQ(due(), (Times{10'000, 12'600}));
  EXPECT_EQ(log,
            "VykNotifications: Start:|"
            "Found matching notificat|VykNotifications: Duplic|"
            "Found matching notificat|VykNotifications: Start:|");
  NotificationPort::current().cancelFutureLocalNotification(work(pipfrond, nest, 9'000));
  EXPECT_EQ(due(), Times{12'600});

  for (const int minutes : {10, 5, 20}) plan(castle, workshop, minutes * millisPerMinute);
  EXPECT_EQ(due(), (Times{12'600, 20 * millisPerMinute}));
  // Work that was hurried is told of, though it was to take longer.
  NotificationPort::current().cancelFutureLocalNotification(work(castle, workshop, 20 * millisPerMinute));
  plan(castle, workshop, 5 * millisPerMinute);
  EXPECT_EQ(due(), (Times{12'600, 5 * millisPerMinute}));

  auto& notifications = dynamic_cast<VykNotifications&>(NotificationPort::current());
  for (const std::int32_t seconds : {20, 10, 30})
    notifications.scheduleLocalNotification(seconds, VykNotifications::Kind::COME_BACK, "NAME");
  EXPECT_EQ(due(), (Times{12'600, 5 * millisPerMinute, 30'000}));
}

TEST_F(NotificationsTest, TellWhereAMonsterIsDone) {
  std::string told;
  for (const std::int32_t place : {breedingGround, rift, teleporter, castle}) {
    const Structure structure(place, 3, 0);
    const WorkNotification done = work(pipfrond, structure, millisPerHour);
    NotificationPort::current().scheduleLocalNotification(done);
    told += device.scheduled().back().title + "|";
    NotificationPort::current().cancelFutureLocalNotification(done);
  }
  EXPECT_EQ(told,
            "NOTIFICATION_EGG_DONE|NOTIFICATION_CHROMATIC_RIFT|NOTIFICATION_TELEPORT|"
            "NOTIFICATION_GENERIC_DONE|");
}

TEST_F(NotificationsTest, WhatIsShownGoesAfterAWhile) {
  device.schedule({.title = "Hello", .due = calendar.calendar});
  frames(100);
  EXPECT_EQ(device.shown().size(), 1u);
  frames(200);
  EXPECT_TRUE(device.shown().empty());
}

TEST_F(NotificationsTest, AreKeptForTheNextRunUnlessThePlayerWantsNone) {
  plan(pipfrond, nest, millisPerMinute);
  plan(pipfrond, nest, millisPerHour);
  calendar.advance(2 * millisPerMinute);
  begin();
  EXPECT_EQ(due(), Times{millisPerHour - 2 * millisPerMinute});

  PlayerOptions& options = game().local->playerOptions;
  options.SetPushNotificationsEnabled(false);
  frames();
  plan(pipfrond, nest, millisPerHour);
  EXPECT_EQ(due(), Times{});
  options.SetPushNotificationsEnabled(true);
  begin();
  EXPECT_EQ(due(), Times{});
  plan(pipfrond, nest, millisPerHour);
  EXPECT_EQ(due(), Times{millisPerHour});
}

TEST_F(NotificationsTest, OneOfANewerVersionCostsNoOther) {
  plan(pipfrond, nest, millisPerMinute);
  plan(pipfrond, nest, millisPerHour);
  GameServerState::finishSaving();
  constexpr const char* file = "queued_notifications";
  std::string text = VykSocial::LoadFile(VykSocial::PACK_NAME, file);
  const std::string egg = "\"c\":2,";
  ASSERT_NE(text.find(egg), text.npos) << text;
  text.replace(text.find(egg), egg.size(), "\"c\":13,");
  VykSocial::SaveFile(VykSocial::PACK_NAME, file, text);
  begin();
  EXPECT_EQ(due(), Times{millisPerHour});
}

TEST_F(NotificationsTest, TheServerKnowsWhereToSendThem) {
  GameServerState::disableServer = false;
  std::vector<std::string> tokens;
  const Tracked hearer;
  game().CommandExecuted.subscribe(&hearer, [&](const ServerCommand& command) {
    if (const auto* told = dynamic_cast<const GameNotificationToken*>(&command))
      tokens.push_back(*told->token);
  });
  frames();
  begin();  // and needs not be told at each start
  for (const bool isWanted : {false, true}) {
    game().local->playerOptions.SetPushNotificationsEnabled(isWanted);
    frames();
  }
  EXPECT_EQ(tokens, (std::vector<std::string>{"local", "", "local"}));
}

}  // namespace
}  // namespace quav
