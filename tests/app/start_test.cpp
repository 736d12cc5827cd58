#include "app/game_fixture.h"
#include "client/saves/save_files.h"
#include "client/server/server_addresses.h"
#include "client/sign_in/vyk_auth.h"
#include "engine/platform/links.h"
#include "engine/platform/login_overlay.h"
#include "engine/platform/metrics.h"
#include "engine/platform/platform.h"
#include "engine/platform/storage.h"
#include "engine/platform/temporary_folder.h"
#include "foundation/singletons/reset_helper.h"
#include "island/camera_scroller.h"
#include "island/travelling.h"
#include "menus/start/game_start_load_screen.h"
#include "menus/start/loading_screen.h"
#include "model/catalogue/islands/island_static.h"
#include "model/player/entities/decoration.h"
#include "model/ports/interface_port.h"
#include "ui/core/input_lock.h"

namespace quav {
namespace {

// The whole game, as a player starts it.
class StartTest : public GameFixture {
 public:
  using GameFixture::GameFixture;

  void begin(bool hasServer) {
    GameServerState::disableServer = !hasServer;
    if (hasServer) overrideServerAddress("http://127.0.0.1:1/");  // where nobody answers
    VykAuth::install();
    InputManager::Initialize();
    engine.scene().open(*engine.assets().find<Template>("MainGame/scene"));
  }
  GameStartLoadScreen& start() { return *engine.scene().first<GameStartLoadScreen>(); }
  std::string status() { return textOf(*find("Loading screen")->find("Front/Status/Text")); }
  long events(std::string_view name) {
    const auto& all = engine.platform().metrics().entries();
    return std::ranges::count(all, name, &Metrics::Entry::name);
  }
};

TEST_F(StartTest, TheLoadScreenGivesWayToTheIsland) {
  begin(false);
  bool isComplete = false;
  GameStartLoadScreen::onGameStartLoadComplete().subscribe(&engine, [&](bool) { isComplete = true; });
  run(0.2);
  shoot("start");
  play(R"(
expect "Loading screen/Title" "Quav"
wait no "Loading screen")");
  EXPECT_TRUE(InputLock::isHeld());
  run(0.8);
  shoot("start_arriving");
  run(2.2);
  EXPECT_FALSE(InputLock::isHeld());
  EXPECT_TRUE(isComplete);
  for (const char* status : {"LOADING_INITIALIZE_SERVER_STATE", "LOADING_INITIALIZE_GAME_STATE_MANAGER",
                             "LOADING_INITIALIZE_RUN_SERVER"}) {
    const auto isToldBy = [&](const Metrics::Entry& entry) {
      return entry.name == "loadScreen_event" && entry.data.at("value") == status;
    };
    EXPECT_TRUE(std::ranges::any_of(engine.platform().metrics().entries(), isToldBy)) << status;
  }
  EXPECT_EQ(events("game_loaded"), 1);
  EXPECT_FALSE(CameraScroller::main(engine.scene())->IsMoving());
  play(R"(
click "Popup next button"
wait no "Popup window")");  // somebody shows newcomers around

  game().resetState();
  run(1);
  play(R"(expect "Loading screen/Title" "Quav")");
  shoot("start_again");
}

TEST_F(StartTest, WhatTheLoginHasCostCanBeRead) {
  begin(false);
  game().StateLoaded.subscribe(&engine,
                               [] { InterfacePort::current().DisplayNotification("NOTIFICATION_SET_BACK"); });
  play(R"(wait "menu_login_notification")");
  run(2);
  play(R"(
expect "menu_login_notification/Text" "The sea has swallowed*"
click "menu_login_notification/OK"
wait no "Loading screen")");
}

// A server may send the player away at any time.
TEST_F(StartTest, AJourneyEndsWithTheGameThatItBeganIn) {
  begin(false);
  play(R"(wait no "Loading screen")");
  run(4);
  for (const auto& leave : std::vector<std::function<void()>>{
           [] { travelTo(coreIslandId()); }, [] { GameStateManager::Instance().LoadZodiacCharts(); }}) {
    leave();
    run(0.2);
    game().resetState();
    run(1);
    play(R"(wait no "Loading screen")");
    run(4);
    EXPECT_EQ(engine.scene().all<Grid>().size(), 1u);
    EXPECT_FALSE(InputLock::isHeld());
  }
}

TEST_F(StartTest, AFreeThrowIsTheFirstThingToSee) {
  begin(false);
  for (int i = 0; i < 100 && !game().activePlayer; ++i) run(frame);
  player().info.tutorialComplete = true;
  player().info.level = zodiacIsland()->level;
  // The link that started the game waits until nobody is taught any more.
  engine.platform().links().arrive("vyk://game/store?id=monster");
  play(R"(wait "Popup next button")");
  run(4);
  shoot("start_star_chart");
  play(R"(
expect no "Loading screen"
click "Popup next button"
click "Banner next button"
click "Banner next button"
click "Roll button"
wait "Banner next button" for 20
click "Banner next button"
expect "Banner" "*The map*"
click "Banner next button"
wait "Pointer/Arrow"
wait 1
click "ContextButton_Map"
wait "Pointer/Arrow"
click "menu_map/ISLAND_TUMBLE/Island button"
wait "menu_blade")");
  run(2);
  shoot("start_star_chart_left");
  EXPECT_EQ(GameStateManager::Instance().GetCurrentIslandId(), coreIslandId());
  EXPECT_FALSE(InputLock::isHeld());
}

TEST_F(StartTest, WhoGoesOnFromTheStarsFindsAllButtons) {
  constexpr std::int32_t hushAtoll = 2;
  begin(false);
  for (int i = 0; i < 100 && !game().activePlayer; ++i) run(frame);
  player().info.tutorialComplete = true;
  player().info.level = zodiacIsland()->level;
  player().addIslandPopulated(hushAtoll, game().getTime());
  for (const std::int32_t lesson : {297, 299, 313}) {
    std::erase_if(player().activeQuests, [&](const auto& quest) { return quest->getDatabaseID() == lesson; });
    player().collectedQuests.push_back(lesson);
  }
  play(R"(wait "Roll button")");
  run(2);
  travelTo(hushAtoll);
  run(6);
  EXPECT_EQ(GameStateManager::Instance().GetCurrentIslandId(), hushAtoll);
  play(R"(
expect "menu_popup_notification/Text" "There is mail*"
click "menu_popup_notification/OK"
wait no "menu_popup_notification"
wait 1
expect "View mode button"
expect "Left menu bar/goals")");
}

TEST_F(StartTest, AFreeThrowWaitsUntilThePlayerKnowsTheStars) {
  begin(false);
  for (int i = 0; i < 100 && !game().activePlayer; ++i) run(frame);
  player().info.tutorialComplete = true;
  play(R"(
wait no "Loading screen" for 20)");
  run(3);
  EXPECT_FALSE(find("Roll button"));
  EXPECT_EQ(GameStateManager::Instance().GetCurrentIslandId(), coreIslandId());
}

TEST_F(StartTest, WhoHasSignedOutIsAskedToSignInAgain) {
  LoginOverlay& overlay = engine.platform().loginOverlay();
  begin(true);
  run(1);
  EXPECT_EQ(status(), "Looking for news");  // signed in already
  play(R"(click "Loading screen/Cancel login button")");
  run(1);
  shoot("start_signed_out");
  play(R"(
click "Loading screen/Account info button"
wait 0.5
expect "menu_login_account_info/Sub title" "Nobody*")");
  shoot("start_account");
  play(R"(
click "menu_login_account_info/Close"
wait no "menu_login_account_info")");
  overlay.answers.next({"OnError", "4,no network"});
  play(R"(
expect "Loading screen/Account info button"
expect no "Loading screen/Status"
click "Loading screen/Login"
expect "menu_login_notification/Text" "You are offline*"
wait 0.5)");
  shoot("start_offline");
  overlay.answers.next({"OnLoginCancel"});
  play(R"(
click "menu_login_notification/OK"
wait no "menu_login_notification"
click "Loading screen/Login"
expect "Loading screen/Login"
click "Loading screen/Login"
expect "Loading screen/Cancel login button"
expect no "Loading screen/Login")");

  overlay.answers.next({"OnError", "1,damaged"});
  play(R"(
click "Loading screen/Cancel login button"
click "Loading screen/Login"
expect "menu_login_account_damaged/Text" "Your account cannot be read*"
wait 0.5)");
  shoot("start_account_damaged");
  play(R"(
click "menu_login_account_damaged/Retry"
wait no "menu_login_account_damaged"
expect "Loading screen/Cancel login button"
expect no "Loading screen/Login")");

  auto& screen = find("Loading screen")->require<LoadingScreen>();
  screen.startRoutine(screen.DoTransitionOut());
  play(R"(
wait 0.3
expect "Loading screen"
wait no "Loading screen")");
  EXPECT_FALSE(UIManager::Instance()->HasMenu("menu_login_notification"));
}

TEST_F(StartTest, ContentThatCannotBeLoadedCanBeTriedAgain) {
  begin(true);
  run(0.5);
  for (const auto& [part, whole, expected] : {std::tuple(1, 3, "Hoisting the sail: 33.3%"),
                                              {1, 16, "Hoisting the sail: 6.2%"},
                                              {3, 16, "Hoisting the sail: 18.8%"},
                                              {3, 0, "Hoisting the sail"}}) {
    start().DoStatusUpdate({"LOADING_PREPARING", static_cast<float>(part), static_cast<float>(whole)});
    EXPECT_EQ(status(), expected);
  }
  const long before = events("loadScreen_event");
  const auto content = GlobalLookupManager::Instance();
  content->setError(GlobalLookupManager::DLCError::RemoteBundle3, "", "");
  EXPECT_EQ(events("loadScreen_event"), before + 1);
  play(R"(
expect "menu_dlc_errorchoice/Dlc error text" "Error Code : 8"
wait 0.5)");
  shoot("start_error");
  const Ref<GameStartLoadScreen> first = start();
  play(R"(click "menu_dlc_errorchoice/Retry")");
  run(1);
  EXPECT_FALSE(first);
  EXPECT_FALSE(ResetHelper::IsResetting());
  EXPECT_EQ(GlobalLookupManager::Instance()->error, GlobalLookupManager::DLCError::None);
  EXPECT_EQ(status(), "Looking for news");
}

TEST_F(StartTest, WhateverGoesWrongOnTheWayCanBeTriedAgain) {
  begin(false);
  game().StateLoaded.subscribe(&engine, [] { throw Error("nobody has thought of this"); });
  play(R"(
wait "menu_dlc_errorchoice"
wait 0.5
click "menu_dlc_errorchoice/Retry"
wait no "menu_dlc_errorchoice"
wait "Loading screen"
wait no "Loading screen")");
}

// Time goes on under an open menu, and with it saving and sending.
TEST_F(StartTest, AMenuIsFinishedBeforeAContentErrorIsTold) {
  begin(false);
  play(R"(
wait no "Loading screen"
wait "Popup next button")");
  UIManager::Instance()->DisplayNotification("hello");
  GlobalLookupManager::Instance()->setError(GlobalLookupManager::DLCError::RemoteBundle1, "", "");
  const ServerTime before = game().getTime();
  run(1);
  EXPECT_GT(game().getTime().getLong(), before.getLong());
  play(R"(
expect "menu_popup_notification/Text" "hello"
wait 0.5
click "menu_popup_notification/OK"
expect "menu_popup_notification/Text" "Something on the islands*"
wait 0.5)");
  shoot("start_late_error");
  play(R"(
click "menu_popup_notification/OK"
wait "Loading screen")");
}

// An update may take something out of the catalogue that stands on a player's island.
TEST(StartAgainTest, WhatHasLeftTheCatalogueKeepsNobodyOut) {
  struct Start : StartTest {
    explicit Start(const std::filesystem::path& data) : StartTest(data) {
      begin(false);
      play(R"(wait no "Loading screen")");
    }
    void TestBody() override {}
  };
  constexpr std::int32_t gone = 99002;
  const TemporaryFolder data;
  {
    const Start first(data.path);
    const auto retired = std::make_shared<Decoration>(gone, Start::player().generateInstanceId());
    retired->internalSetPosition(coreIslandId(), 0, 0, 0, false);
    Start::player().addInstanceItem(retired);
    Start::game().lastSaveSnapshot = Start::player().deepCopy();
    Start::game().saves->recordPlayer();
  }
  Start second(data.path);
  EXPECT_TRUE(Start::player().findEntity(coreIslandId(), gone));

  // The player hears of a full device while what they do is still kept, and before all that explains the
  // game.
  second.play(R"(wait "Popup next button")");
  Start::game().saves->finish();  // while a save is written, the next one waits and nobody looks for room
  second.engine.platform().storage().pretendFreeBytes(5 << 20);
  Start::game().saves->setDirtySnapshot();
  second.play(R"(
expect "menu_popup_notification/Text" "This device is full*"
wait 0.5)");
  second.shoot("start_full");
  second.play(R"(click "menu_popup_notification/OK")");
  second.run(0.5);
  EXPECT_TRUE(second.engine.isQuitting());
}

}  // namespace
}  // namespace quav
