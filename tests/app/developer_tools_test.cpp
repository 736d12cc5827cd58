#ifdef QUAV_DEVELOPER_TOOLS
#include "app/game_fixture.h"
#include "engine/graphics/renderers/renderer.h"
#include "engine/platform/device.h"
#include "engine/platform/login_overlay.h"
#include "engine/platform/platform.h"
#include "engine/platform/temporary_folder.h"
#include "foundation/files/vfs.h"
#include "island/entities/ui_monster.h"
#include "menus/context/contextbar_functions.h"
#include "model/rules/mail/mailbox.h"
#include "tools/developer/cheats.h"
#include "tools/developer/developer_view.h"
#include "tools/developer/device_trials.h"
#include "tools/native/vyk_native.h"

namespace quav {
namespace {

class DeveloperToolsTest : public MenuFixture {};

TEST_F(DeveloperToolsTest, ADeveloperFindsWhatUsesAPictureAndSwitchesItOff) {
  openMenu("menu_options");
  run(1);
  const auto users = [&](Subject subject, const char* filter) {
    const auto found = searchScene(engine.scene(), subject, filter);
    return found.empty() ? -1 : static_cast<int>(found.front().users.size());
  };
  EXPECT_GT(users(Subject::pictures, "UI/ribbon"), 0) << "upper and lower case are alike";
  EXPECT_GT(users(Subject::sounds, "sounds/tap"), 3);
  EXPECT_EQ(users(Subject::classes, "OptionsMenuScript"), 1);
  EXPECT_EQ(users(Subject::classes, "NoSuchClass"), -1);
  EXPECT_NE(listTextures(engine.scene()).find("texture,0,"), std::string::npos);

  DeveloperView::toggle(engine);
  play(R"(
expect "Developer view/Rate" "*objects"
click "Developer view/Offers"
expect "Developer view/Row[1]" "*Status: *")");
  shoot("developer_offers");
  play(R"(
click "Developer view/Classes"
click "Developer view/Filter"
text OptionsMenu
click "Developer view/Row[1  OptionsMenuScript]"
expect "menu_options")");
  shoot("developer_view");
  SceneObject& menu = *find("menu_options");
  play(R"(click "Developer view/Row[2]")");
  EXPECT_FALSE(menu.activeSelf());
  play(R"(click "Developer view/Row[2]")");
  EXPECT_TRUE(menu.activeSelf());

  const auto before = engine.clock().calendarMillis();
  play(R"(click "Developer view/Hour")");
  EXPECT_GE(engine.clock().calendarMillis() - before, 3'600'000);
  DeveloperView::toggle(engine);
  run(0.1);
  EXPECT_EQ(find("Developer view"), nullptr);
}

class CheatTest : public IslandFixture {};

TEST_F(CheatTest, WhoHasMadeAMonsterCanHaveItAtOnce) {
  const EntityStatic& bombu = findThing("bombu");
  const auto bombus = countEntities(player(), bombu);
  const auto mangoes = count(50), coins = count(CoinsID());
  play(R"(
give "Bombu" 2
give "MANGO" 5
give "50"
expect no "Nobody")");
  run(2.5);
  EXPECT_EQ(countEntities(player(), bombu), bombus + 2);
  EXPECT_EQ(countEntities(*game().lastSaveSnapshot, bombu), bombus + 2) << "also for the next start";
  EXPECT_EQ(count(50), mangoes + 6);
  expectOneViewEach();
  EXPECT_EQ(Play(engine, R"(give "Nobody")", "p").finish(0.5),
            fmt::format(R"(p:1: give "Nobody": nothing is called "Nobody" in version {} of the data)",
                        game().getStaticDataVersion()));

  openMenu("menu_options");
  play(R"(
wait "menu_options/Credits"
expect no "Cheat button"
click "menu_options/Close"
wait no "menu_options")");
  DeveloperView::toggle(engine);
  play(R"(click "Developer view/Close")");
  openMenu("menu_options");
  play(R"(
click "menu_options/Cheat button"
click "Developer view/Row[10000 Shells  (4)]"
click "Developer view/Row[The next level]")");
  shoot("developer_cheats");
  EXPECT_EQ(count(CoinsID()), coins + 10'000);
  EXPECT_EQ(player().info.level, 2);
  play(R"(
click "Developer view/Filter"
text Mango 3
click "Developer view/Row[1]"
expect "Developer view/Message" "3 Sunny Mango"
click "Developer view/Close"
expect no "Developer view")");
  EXPECT_EQ(count(50), mangoes + 9);

  DeveloperView::toggle(engine);
  play(R"(
click "Developer view/Sets"
click "Developer view/Row[Frames around what can be touched: off]"
click "Developer view/Row[Monsters: on]"
wait 0.5
expect no "menu_popup_notification_new")");
  shoot("developer_sets");
  const auto* monster = grid().first<UIMonster>()->object().getInChildren<Renderer>(Inactive::include);
  ASSERT_TRUE(monster);
  EXPECT_FALSE(monster->enabled());
  play(R"(
click "Developer view/Rifts"
expect "Developer view/Row[8]" "*Pipfrond *Start: 2025-07-01 *Open *")");
  shoot("developer_rifts");
  play(R"(
click "Developer view/Tests"
expect "Developer view/Row[Ask for a rating]"
click "Developer view/Row[Five test letters]")");
  shoot("developer_tests");
  EXPECT_TRUE(player().mailbox->containsMailWithID("4"));
  play(R"(
click "Developer view/Filter"
text 3
click "Developer view/Row[1]"
expect "menu_faq/Question"
expect 1 "menu_faq/Question")");
  shoot("developer_question");
  UIManager::Instance()->PopAll();
  play(R"(
click "Developer view/Filter"
key backspace
click "Developer view/Row[Link: store?id=monster]"
wait "menu_blade")");
  UIManager::Instance()->PopAll();
  DeveloperView::toggle(engine);
  run(0.5);
  EXPECT_TRUE(monster->enabled()) << "everything is as before";

  GameServerState::disableServer = false;
  EXPECT_THROW(give(bombu), Error) << "a server would take it back";
  GameServerState::disableServer = true;
  EXPECT_THROW(give(bombu, 10'000), Error);
  EXPECT_EQ(countEntities(player(), bombu), bombus + 2) << "all or none";
  EXPECT_EQ(player().deepCopy()->generateInstanceId(),
            game().lastSaveSnapshot->deepCopy()->generateInstanceId())
      << "the save calls the next thing by the same id";
}

TEST_F(DeveloperToolsTest, SomeObjectsAreOnlyForSomeSystems) {
  for (const auto& [system, stays] :
       {std::pair("Linux", true), std::pair("Android", false), std::pair("Windows", false)}) {
    engine.platform().device().system = system;
    SceneObject& object = engine.scene().create(system);
    object.add<QualityControl>();
    run(frame);
    EXPECT_EQ(find(system) != nullptr, stays) << system;
  }
  engine.scene().create("Native test").add<VykNativeTest>();
  run(frame);
  EXPECT_NEAR(GetTestValue(), engine.scene().age(), 1);
}

TEST(SignInScene, TriesTheLoginOverlay) {
  const TemporaryFolder folder;
  struct Fixture : GameFixture {
    using GameFixture::GameFixture;
    void TestBody() override {}
  } game(folder.path);
  game.engine.scene().open(*game.engine.assets().find<Template>("sign_in/scene"));
  game.play(R"(
expect disabled "Bind button"
click "SilentLogin"
expect "Message" "OnLoginCancelled"
click "HasSaveData"
expect "Message" "HasSaveData? False"
click "Login"
expect "Message" "OnLoginSuccess:*"
expect "Last login user game id text" "Last login:*")");
  game.shoot("sign_in");
  EXPECT_EQ(game.engine.platform().loginOverlay().attached().size(), 2u);
  game.play(R"(
click "Test"
expect "Message" "Test Game OnFinished login test complete"
click "SetRandomUserGameDataToLastLogin"
expect "Message" "UserGameData:*"
click "ClearCloudSaveData"
expect "Last login user game id text" "Last login:*"
click "ClearSaveData"
expect "Last login user game id text" ""
click "OldAccounts"
expect "Message" "Older versions have left no accounts")");

  VFS::SaveStringToFile("accounts", "", "account", R"({"selectedLoginMethod": 0, "loginMethods": [
    {"id": 0, "type": "ANONYMOUS", "username": "x"}, {"id": 1, "type": "EMAIL", "username": "ada"}],
    "userGameIds": [{"userGameId": "u6", "loginIds": [0]}, {"userGameId": "u7", "loginIds": [1]}]})");
  game.play(R"(
click "OldAccounts"
expect "Message" "2 of 2: EMAIL ada plays u7"
click "Login"
expect "Message" "OnLoginSuccess:  userGameId: u7")");

  game.run(1);
  AuthClientPlugin& plugin = *AuthClientPlugin::Instance();
  for (const bool turnsCircle : {false, true}) {
    plugin.SilentLoginLoadingScreenEnabled = turnsCircle;
    plugin.SilentLogin();
    EXPECT_EQ(game.find("Login loading") != nullptr, turnsCircle);
    game.run(1);
  }
}

}  // namespace
}  // namespace quav
#endif
