#ifdef QUAV_DEVELOPER_TOOLS
#include "app/game_fixture.h"
#include "engine/platform/login_overlay.h"
#include "engine/platform/platform.h"
#include "menus/context/contextbar_functions.h"
#include "tools/developer/developer_view.h"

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

TEST(SignInScene, TriesTheLoginOverlay) {
  struct Fixture : GameFixture {
    void TestBody() override {}
  } game;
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
expect "Message" "OnFinished login test complete"
click "SetRandomUserGameDataToLastLogin"
expect "Message" "UserGameData:*"
click "ClearSaveData"
expect "Last login user game id text" "")");
}

}  // namespace
}  // namespace quav
#endif
