#include "client/local/local_data.h"

#include "client/served_game.h"
#include "model/ports/metrics_port.h"

namespace quav {
namespace {

struct LocalDataTest : ServedTest, ServedGame {
  static LocalData& local() { return *game().local; }
};

TEST_F(LocalDataTest, ComesBackAfterARestart) {
  local().playerOptions.SetFieldOfView(14);
  local().socialLinks.addSeenNewsId("a");
  local().localAdData.CacheNativeAd({}, game().now());
  local().UpdateChromaticsSeen(otherIsland, monsterKind);
  restart();
  EXPECT_EQ(local().playerOptions.fieldOfView, 14);
  EXPECT_TRUE(local().socialLinks.hasNewsBeenViewed("a"));
  EXPECT_TRUE(local().IsChromaticsSeen(otherIsland, monsterKind));
  EXPECT_FALSE(local().IsChromaticsSeen(homeIsland, monsterKind));
}

struct RecordedMetrics : MetricsPort {
  using Data = std::map<std::string, std::string>;
  void LogEvent(const std::string& name, const Data& data) override {
    if (name == "session_finished") sessions.push_back(data);
    if (name.starts_with("login_")) milestones.push_back(name);
    last = data;
  }
  std::vector<Data> sessions;
  std::vector<std::string> milestones;
  Data last;
};

TEST_F(LocalDataTest, ASessionEndsWithAPauseOrARestart) {
  const auto metrics = std::make_shared<RecordedMetrics>();
  MetricsPort::install(metrics);
  startPlaying();
  for (const int pause : {30'000, 30'000}) frame(pause);
  EXPECT_TRUE(metrics->sessions.empty());
  frame(30'001);
  ASSERT_EQ(metrics->sessions.size(), 1);
  EXPECT_EQ(metrics->sessions[0].at("between_sessions_length"), "30001");
  frame(5000);
  game().OnAppPause();
  restart();
  clock.advance(3'600'000);
  startPlaying();
  frame();
  ASSERT_EQ(metrics->sessions.size(), 2);
  EXPECT_EQ(metrics->sessions[1].at("session_length"), "5000");
  EXPECT_EQ(metrics->sessions[1].at("user_game_id"), "player1");
  MetricsPort::install(nullptr);
}

TEST_F(LocalDataTest, MilestonesAreToldOnceInALife) {
  const auto metrics = std::make_shared<RecordedMetrics>();
  MetricsPort::install(metrics);
  const auto first = std::make_shared<PlayerState>(game().getClientVersion(), readJson(serverPlayer));
  first->info.dateCreated = game().now();
  serverPlayer = text(first);
  startPlaying();
  for (const int login : {9, 10, 11, 30, 31, 100}) {
    sessions = login - 1;
    if (login == 31) clock.advance(7LL * 24 * 60 * 60 * 1000);
    restart();
    startPlaying();
    game().saves->finish();
  }
  EXPECT_EQ(metrics->milestones,
            (std::vector<std::string>{"login_10", "login_30", "login_day_7", "login_100"}));
  MetricsPort::install(nullptr);
}

TEST_F(LocalDataTest, EventsTellWhosePlayerTheyAreAbout) {
  const auto metrics = std::make_shared<RecordedMetrics>();
  MetricsPort::install(metrics);
  startPlaying();
  player().info.level = 4;
  game().SendMetricEvent("a", {});
  EXPECT_EQ(metrics->last.at("level"), "4");
  game().SendMetricEvent("a", {{"level", "5"}});
  EXPECT_EQ(metrics->last.at("level"), "5");
  GameServerState::Initialize();  // only the login overlay knows anybody now
  game().SendMetricEvent("a", {});
  EXPECT_EQ(metrics->last, (RecordedMetrics::Data{{"user_game_id", "player1"}, {"vyk_id", "player1"}}));
  MetricsPort::install(nullptr);
}

TEST_F(LocalDataTest, KnowsWhoIsSignedInBeforeThePlayerIsThere) {
  startPlaying();
  game().lastSaveSnapshot->info.level = 4;
  game().saves->setDirtySnapshot();
  game().saves->finish();
  GameServerState::Initialize();
  frame();
  EXPECT_EQ(local().loginInfo.userGameId, "player1");
  EXPECT_EQ(local().loginInfo.level, 4);
}

}  // namespace
}  // namespace quav
