#include <gtest/gtest.h>

#include <map>

#include "client/local/permission_manager.h"
#include "engine/assets/assets.h"
#include "engine/assets/bundle_writer.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/widget.h"
#include "json/json_serializer.h"
#include "menus/menu_types.h"
#include "model/content_game.h"
#include "model/player/player_state.h"
#include "model/ports/metrics_port.h"
#include "ui/core/permissions.h"
#include "ui/core/ui_manager.h"
#include "ui/popups/confirmation_script.h"
#include "ui/popups/notification_script.h"

namespace quav {
namespace {

std::string story;  // what happened, in order
void tell(std::string_view what) { story += fmt::format("{}{}", story.empty() ? "" : " ", what); }
std::string told() { return std::exchange(story, ""); }

class Diary : public MenuScript {
 public:
  static void describe(TypeBuilder<Diary>& type) { type.base<MenuScript>(); }
  void Init() override { tell(object().name() + ":init"); }
  void Show() override { tell(object().name() + ":show"); }
  void OnDestroyed() override { tell(object().name() + ":gone"); }
};

struct Diarist : MetricsPort {
  void LogEvent(const std::string& name, const std::map<std::string, std::string>& values) override {
    tell(name + "=" + values.at("result"));
  }
};

class MenuTest : public testing::Test, public ContentGame {
 public:
  MenuTest() {
    registerMenuTypes(engine.assets().componentTypes());
    engine.assets().componentTypes().add<Diary>();
    BundleWriter bundle("menus");
    const auto add = [&](std::string_view name, std::string_view json) {
      const auto bytes = std::as_bytes(std::span(json));
      bundle.add(fmt::format("menus/{}", name), "template", {bytes.begin(), bytes.end()});
    };
    for (const char* name : {"menu_a", "menu_b", "menu_c"})
      add(name, R"({"components": {"Diary": {}, "Widget": {"size": [1000, 500]}}})");
    add("menu_astray", R"({"components": {"MenuScript": {}, "Animator": {}}})");
    add("menu_popup_confirmation",
        R"({"components": {"ConfirmationScript": {}},
            "children": [{"name": "Confirmation text", "components": {"Label": {}}}]})");
    add("menu_popup_notification",
        R"({"components": {"NotificationScript": {}},
            "children": [{"name": "Notification text", "components": {"Label": {}}}]})");
    add("manager", R"({
      "components": {
        "Widget": { "size": [800, 600] },
        "UIManager": { "preloadedMenuTemplates": ["menus/menu_a", "menus/menu_b", "menus/menu_c",
                                                  "menus/menu_popup_confirmation", "menus/menu_popup_notification",
                                                  "menus/menu_astray"] }
      },
      "children": [{ "name": "Queued menu root", "active": false }]
    })");
    engine.assets().mount(std::make_shared<Bundle>(bundle.write(), engine.assets().kinds(), engine.assets()));
    engine.assets().find<Template>("menus/manager")->copy(engine.scene());

    MetricsPort::install(std::make_shared<Diarist>());
    ui = UIManager::Instance().get();
    ui->MenuPopped.subscribe(ui, [] { tell("popped"); });
    engine.frame(0.1);
    told();
  }
  void pressBack() {
    engine.input().play(InputScript::parse("at 0 key back", "test"));
    for (int i = 0; i < 3; ++i) engine.frame(0.1);
  }

  ~MenuTest() override { MetricsPort::install(nullptr); }

  UIManager* ui = nullptr;
};

TEST_F(MenuTest, QueuedMenusComeOneByOneWhenNoOtherIsOpen) {
  auto* a = ui->PushMenu<Diary>("menu_a");
  ui->QueueMenu("menu_b");
  ui->QueueMenu("menu_c");
  engine.frame(0.1);
  EXPECT_EQ(told(), "menu_a:show menu_b:init menu_c:init menu_a:show");
  a->CloseMenu();
  EXPECT_EQ(told(), "popped");
  engine.frame(0.1);
  EXPECT_EQ(told(), "menu_b:show menu_a:gone");
  ui->PopMenu();
  engine.frame(0.1);
  EXPECT_EQ(ui->TopMenu()->name(), "menu_c");
  told();
  ui->PopMenu();
  EXPECT_EQ(told(), "popped popped") << "asked for, and nothing is left";
}

TEST_F(MenuTest, AMenuClosesOnceOrNotAtAll) {
  auto* stays = ui->PushMenu<Diary>("menu_a");
  auto* closes = ui->PushMenu<Diary>("menu_a");
  EXPECT_EQ(ui->FindActiveMenuByName("menu_a"), &closes->object());
  EXPECT_EQ(ui->FindActiveMenuOfType<Diary>(), stays);
  stays->allowPop = false;
  // Deselecting what it is about closes it again, while its exit is still shown.
  closes->waitForTransition = true;
  int closed = 0;
  closes->PopEvent.subscribe(closes, [&] { closes->CloseMenu(), ui->PopAll(); });
  closes->SetOnCloseCallback([&] { closed += 100; });
  closes->SetOnCloseCallback([&] { ++closed, closes->CloseMenu(); }, true);
  ui->PopAll();
  EXPECT_EQ(closed, 1);
  EXPECT_EQ(ui->ActiveMenus(), 2);
  closes->TransitionComplete();
  closes->TransitionComplete();
  EXPECT_EQ(ui->ActiveMenus(), 1);
  stays->allowPop = true;
  stays->sceneRequired = true;
  ui->PopAll();
  EXPECT_EQ(ui->ActiveMenus(), 1);
  EXPECT_EQ(ui->PushMenu("menu_nobody"), nullptr);
}

TEST_F(MenuTest, NoAnimatorKeepsAMenuThatHasClosed) {
  openMenu("menu_astray");
  ui->PopAll();
  for (int i = 0; i < 12; ++i) engine.frame(0.1);
  EXPECT_EQ(ui->ActiveMenus(), 0);
}

TEST_F(MenuTest, MenusFitTheScreen) {
  auto* menu = ui->PushMenu<Diary>("menu_a");
  menu->ScaleToScreen();
  EXPECT_FLOAT_EQ(menu->object().transform().scale().x, 0.8f);
  ui->object().require<Widget>().setSize({2000, 600});
  menu->ScaleToScreen();
  EXPECT_FLOAT_EQ(menu->object().transform().scale().x, 1.2f);
}

TEST_F(MenuTest, AConfirmationAnswersOnce) {
  const auto open = [&] {
    ConfirmationScript* popup = ui->DisplayConfirmation("Sure?");
    popup->ConfirmationSubmitted.subscribe(popup, [this](auto&, const ConfirmationEventArgs& args) {
      tell(args.confirmed ? "yes" : "no");
      ui->PopAll();
    });
    popup->SetCallback([](bool confirmed) { tell(confirmed ? "Yes" : "No"); });
    return popup;
  };
  open()->Confirm();
  EXPECT_EQ(told(), "buy_missing_dismiss=1 popped yes Yes popped");
  open();
  ui->PopAll();
  EXPECT_EQ(told(), "popped no No");
  EXPECT_EQ(ui->ActiveMenus(), 0);

  ui->startRoutine([]() -> Routine<> { tell(co_await confirm("Sure?") ? "sure" : "unsure"); }());
  ui->TopMenu()->require<ConfirmationScript>().Confirm();
  engine.frame(0.1);
  EXPECT_EQ(told(), "buy_missing_dismiss=1 popped popped sure");
}

TEST_F(MenuTest, TheBackKeyGoesToTheLastWhoIsThere) {
  const auto question = [&]() -> std::string {
    SceneObject* menu = ui->TopMenu();
    return menu && menu->get<ConfirmationScript>() ? menu->getInChildren<Label>()->text() : "none";
  };
  pressBack();
  EXPECT_EQ(question(), "CONFIRMATION_QUIT_GAME");
  pressBack();
  EXPECT_EQ(question(), "none") << "a second press is a no";
  EXPECT_FALSE(engine.isQuitting());
  game().uiPlayer = std::make_shared<PlayerState>();
  pressBack();
  EXPECT_EQ(question(), "CONFIRMATION_RETURN_HOME");
  ui->PopAll();

  // Closed from the bottom, the lower ones stay behind as dead handlers.
  for (const char* name : {"menu_a", "menu_b", "menu_c"}) ui->PushMenu(name);
  engine.frame(0.1);
  ui->PopAll();
  engine.frame(0.1);
  ui->PushMenu("menu_a");
  engine.frame(0.1);
  pressBack();
  EXPECT_EQ(ui->ActiveMenus(), 0);

  game().activePlayer = game().uiPlayer;
  ASSERT_FALSE(game().activePlayer->info.tutorialComplete);
  ui->PushMenu("menu_a");
  engine.frame(0.1);
  pressBack();
  EXPECT_EQ(question(), "CONFIRMATION_QUIT_GAME") << "menus of a tutorial cannot be left that way";
}

TEST_F(MenuTest, AChildReadsANoticeOnce) {
  const auto openFriends = [] { whenPermitted("friends", "PERMISSION_FRIENDS", [] { tell("friends"); }); };
  openFriends();
  EXPECT_EQ(ui->TopMenu()->getInChildren<Label>()->text(), "PERMISSION_FRIENDS");
  ui->PopAll();
  EXPECT_EQ(told(), "popped") << "a notice that something else sweeps away is no answer";
  openFriends();
  ui->FindActiveMenuOfType<NotificationScript>()->PopNotification();
  EXPECT_EQ(told(), "popped friends popped");
  openFriends();
  EXPECT_EQ(told(), "friends");
  whenPermitted("offerwall", "PERMISSION_OFFERS", [] { tell("offers"); });
  engine.frame(0.1);
  pressBack();
  EXPECT_EQ(told(), "popped offers popped");
  PermissionManager& permissions = PermissionManager::Instance();
  EXPECT_EQ(permissions.toJson().ToString(),
            R"({"currency":false, "displayName":false, "friends":true, "marketPlace":false, )"
            R"("offerwall":true, "messages":false, "skyship":false})");
  permissions.loadDataFromFile(JsonObject(JsonSerializer::Decode(R"({"friends":"yes","skyship":true})")));
  EXPECT_FALSE(permissions.hasPermission("friends"));
  EXPECT_TRUE(permissions.hasPermission("skyship"));
}

}  // namespace
}  // namespace quav
