#include <sys/wait.h>

#include <cstdlib>

#include "app/desktop_entry.h"
#include "app/game_fixture.h"
#include "app/practice_program.h"
#include "base/text.h"
#include "client/server/server_session.h"
#include "commands/breeding/breeding.h"
#include "engine/assets/files.h"
#include "engine/platform/game_services.h"
#include "engine/platform/links.h"
#include "engine/platform/metrics.h"
#include "engine/platform/notifications.h"
#include "engine/platform/platform.h"
#include "engine/platform/service_desk.h"
#include "engine/platform/store.h"
#include "engine/platform/temporary_folder.h"
#include "menus/store/blade_menu_script.h"
#include "model/catalogue/game_static_state.h"
#include "model/player/entities/monster.h"
#include "model/rules/quests/quest_manager.h"
#include "services/achievement_manager.h"

namespace quav {
namespace {

// --- links and notifications

// As the desktop does when somebody clicks a link. The user keeps data in that folder.
int startGame(const std::filesystem::path& data, const std::string& word, const char* before = "") {
  const auto program = std::filesystem::path(QUAV_CONTENT).parent_path() / "quav";
  return std::system(
      fmt::format("{}XDG_DATA_HOME='{}' '{}' '{}'", before, data.string(), program.string(), word).c_str());
}

class OutsideTest : public TemporaryFolder, public IslandFixture {
 public:
  OutsideTest() : IslandFixture("", path / "quav") {}

  void follow(const char* address) {
    engine.platform().links().arrive(address);
    run(1.5);
  }
  static std::int32_t here() { return GameStateManager::Instance().GetCurrentIslandId(); }
  static constexpr std::int32_t hushAtoll = 2;
};

TEST_F(OutsideTest, ALinkLeadsToItsPlaceAndAHostileOneNowhere) {
  engine.platform().store().takesPatience = true;  // as on any desktop
  run(2);
  std::string done;
  game().CommandExecuted.subscribe(
      &engine, [&](const ServerCommand& command) { done += fmt::format("{} ", command.commandType()); });
  for (const char* address :
       {"https://evil.example/store?id=monster", "vyk://game/island?islandid=99999",
        "vyk://game/island?islandid=0", "vyk://game/island?islandid=2;drop", "vyk://game/store?id=../monster",
        "vyk://game/purchase?id=com.vellumfen.quav2.coins.0", "vyk://game/ad?placement=%s%n",
        "vyk://game/appsettings?category=Privacy", "vyk://game/delete?id=1", "vyk://game/store"}) {
    follow(address);
    EXPECT_EQ(UIManager::Instance()->ActiveMenus(), 0) << address;
    EXPECT_EQ(here(), coreIslandId()) << address;
  }
  EXPECT_EQ(done, "");

  follow("vyk://game/store?id=com.vellumfen.quav2.coins.499");
  play(R"(expect "menu_currency")");
  shoot("link_store");
  // Nobody buys by a link alone.
  follow("vyk://game/purchase?id=com.vellumfen.quav2.coins.499");
  play(R"(
expect "menu_popup_notification/Text" "*patient*"
click "menu_popup_notification/OK"
wait no "menu_popup_notification")");
  EXPECT_EQ(done, "");
  EXPECT_EQ(startGame(path, "vyk://game/appsettings?category=privacy"), 0);
  play(R"(expect "menu_options")");
  follow("vyk://game/island?islandid=1&tab=hats");  // there is no such page
  play(R"(expect "menu_blade")");

  player().addIslandPopulated(hushAtoll, game().getTime());
  follow("https://link.quav.example/island?islandid=2&tab=decoration");
  play(R"(wait "menu_blade")");
  EXPECT_EQ(here(), hushAtoll);
  EXPECT_EQ(UIManager::Instance()->FindActiveMenuOfType<BladeMenuScript>()->ActiveCategory(),
            EntityType::DECORATION);
  run(1);
  shoot("link_island");
}

TEST(DesktopEntry, StartsTheGameFromWhereverItStands) {
  const TemporaryFolder folder;
  const DesktopEntry entry(folder.path);
  const auto file = folder.path / "applications/quav.desktop";
  const std::string programs = std::getenv("PATH");
  setenv("PATH", folder.path.c_str(), 1);
  EXPECT_THROW(entry.write("/games"), Error) << "nobody tells the desktop about links";
  std::filesystem::create_symlink("/bin/true", folder.path / "update-desktop-database");
  for (const auto& [place, command] :
       {std::pair{"/games/100% \"fun\"/$x", R"(Exec="/games/100%% \\"fun\\"/\\$x/quav" %u)"},
        std::pair{"/games/100%", "Exec=/games/100%%/quav %u\n"}}) {
    entry.write(place);
    const std::string text = decodeUtf8(readFile(file));
    EXPECT_NE(text.find(command), text.npos) << text;
    EXPECT_NE(text.find("MimeType=x-scheme-handler/vyk;\n"), text.npos) << text;
  }
  setenv("PATH", programs.c_str(), 1);
  entry.remove();
  EXPECT_FALSE(std::filesystem::exists(file));
  EXPECT_NO_THROW(entry.remove());
}

TEST(Program, SaysThatAFileMayNotGrowInsteadOfEnding) {
  const TemporaryFolder folder;
  const int status = startGame(folder.path, "--register", "ulimit -f 0; ");
  EXPECT_TRUE(WIFEXITED(status) && WEXITSTATUS(status) == EXIT_FAILURE) << status;
}

TEST(Program, WritesTheCatalogueForSpreadsheets) {
  const TemporaryFolder folder;
  const auto toolbox = std::filesystem::path(QUAV_CONTENT).parent_path() / "toolbox";
  EXPECT_EQ(std::system(fmt::format("'{}' tables '{}'", toolbox.string(), folder.path.string()).c_str()), 0);
  const std::string items = decodeUtf8(readFile(folder.path / "items.csv"));
  EXPECT_NE(items.find("\nMANGO,50,1,"), items.npos) << items;
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.path), {}), 5);
}

TEST_F(OutsideTest, AnEggIsToldOfWhileThePlayerIsAway) {
  const auto monsters = getPlayerMonsters(player(), coreIslandId());
  for (const MonsterPtr& monster : monsters) monster->setLevel(2);
  const std::int32_t nest = first(301).InstanceId(), hatchery = first(302).InstanceId();
  Notifications& device = engine.platform().notifications();
  const auto told = [&] {
    std::string titles;
    for (const auto& one : device.scheduled()) titles += one.title + "|";
    return titles;
  };
  ASSERT_EQ(game().tryCommand(game().command<GameBreederBreed>(nest, monsters.at(0)->instanceId,
                                                               monsters.at(1)->instanceId)),
            ValidationCode::SUCCESS);
  EXPECT_TRUE(told().starts_with("An egg lies in the Duet Grove: ")) << told();
  engine.passTime(millisPerDay);
  run(0.5);
  EXPECT_EQ(told(), "");
  ASSERT_EQ(game().tryCommand(game().command<GameBreederCollect>(nest, hatchery)), ValidationCode::SUCCESS);
  EXPECT_TRUE(told().ends_with(" wants to hatch!|")) << told();
  play(R"(
click "ContextButton_Options"
click "menu_options/Push notifications"
wait 0.2)");
  EXPECT_EQ(told(), "");
}

// --- achievements

using AchievementsTest = MenuFixture;

TEST_F(AchievementsTest, ReachTheDeviceOnce) {
  const auto count = [this](const char* id) {
    return std::ranges::count(engine.platform().desk().requests(),
                              std::string("games.reportAchievement ") + id);
  };
  for (const auto& achievement : game().getStaticData()->achievements.GetList()) {
    QuestManager::Instance().addQuest(player(), Quest::Create(*achievement), true);
  }
  constexpr std::int32_t lunaria = 212, pipfrond = 200, palm = 52;
  const auto happens = [](QuestEventName event, std::int64_t value, int times) {
    QuestManager::Instance().triggerEvent(player(), game().getTime(), {{event, value, times}});
  };
  happens(QuestEventName::CRAFT_ITEM, palm, 25);  // before anybody has signed in there
  AchievementManager::Instance()->touch();
  EXPECT_EQ(count("gardener"), 0);
  run(4);
  EXPECT_EQ(count("gardener"), 1);
  happens(QuestEventName::MONSTER_HATCH, pipfrond, 9);
  EXPECT_EQ(count("choir"), 0);
  for (int i = 0; i < 3; ++i) happens(QuestEventName::MONSTER_HATCH, lunaria, 1);
  for (const char* id : {"gardener", "choir", "lunaria"}) {
    EXPECT_EQ(count(id), 1) << id;
    EXPECT_EQ(engine.platform().gameServices().achievements().at(id), 100) << id;
  }
  play(R"(
click "Games button"
expect "menu_goals"
wait 0.5)");
  shoot("games");
}

// --- metrics

struct MetricsTest : PracticeProgram, GameFixture {};

TEST_F(MetricsTest, ASessionIsReportedOnceThePlayerHasSignedIn) {
  GameServerState::disableServer = false;
  overrideServerAddress(address);
  VykAuth::install();
  InputManager::Initialize();
  engine.scene().open(*engine.assets().find<Template>("MainGame/scene"));
  const Metrics& metrics = engine.platform().metrics();
  const auto last = [&](std::string_view name) {
    const Metrics::Entry* found = nullptr;
    for (const auto& entry : metrics.entries()) {
      if (entry.name == name) found = &entry;
    }
    return found;
  };
  for (int i = 0; i < 2000 && !last("game_loaded"); ++i) step(frame);
  ASSERT_TRUE(last("game_loaded"));
  EXPECT_FALSE(last("audio_settings")->data.contains("user_game_id")) << "nobody had signed in";
  EXPECT_EQ(last("game_loaded")->data.at("user_game_id"), game().session->userGameID());
  EXPECT_FALSE(last("session_finished"));
  run(1);
  engine.scene().tellPaused(true);
  engine.passTime(millisPerHour);
  engine.scene().tellPaused(false);
  run(1);
  ASSERT_TRUE(last("session_finished"));
  const Metrics::Data& session = last("session_finished")->data;
  EXPECT_EQ(session.at("user_game_id"), player().info.userGameId);
  EXPECT_GE(std::stoll(session.at("between_sessions_length")), millisPerHour);
  EXPECT_LT(std::stoll(session.at("session_length")), millisPerHour);
}

}  // namespace
}  // namespace quav
