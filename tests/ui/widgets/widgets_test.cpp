#include "base/culture.h"
#include "client/game_server_state.h"
#include "client/local/local_data.h"
#include "engine/assets/json_text.h"
#include "engine/engine.h"
#include "engine/engine_types.h"
#include "engine/platform/notifications.h"
#include "engine/platform/platform.h"
#include "engine/platform/service_desk.h"
#include "engine/scene/component_types.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/button.h"
#include "engine/ui/layout/table_layout.h"
#include "engine/ui/toggle.h"
#include "engine/ui/ui_root.h"
#include "localization/texts.h"
#include "model/catalogue/font_properties.h"
#include "ui/core/island_camera.h"
#include "ui/widgets/fading_part.h"
#include "ui/widgets/followers.h"
#include "ui/widgets/option_toggles.h"
#include "ui/widgets/small_widgets.h"
#include "ui/widgets/ui_calendar.h"
#include "ui/widgets/widget_types.h"

namespace quav {
namespace {

class FakeIslandCamera : public Component, public IslandCamera {
 public:
  Zoom zoom() const override { return {1, 5, current}; }
  void FocusOn(const SceneObject&, Vec2, float zoom, float speed) override { focused = {zoom, speed}; }
  float current = 1;
  Vec2 focused{-1};
};

class WidgetsTest : public testing::Test {
 public:
  WidgetsTest() {
    SceneObject& eye = engine.scene().create("Eye");
    eye.setTag("MainCamera");
    eye.transform().setPosition({0, 0, 10});
    Camera& world = eye.add<Camera>();
    world.orthographic = true;
    world.cullingMask = LayerMask::of({"Default"});
    island = &eye.add<FakeIslandCamera>();
    root.add<UiRoot>();
  }
  SceneObject& widget(const char* name) {
    SceneObject& object = engine.scene().create(name, &root);
    object.add<Widget>();
    return object;
  }

  Engine engine;
  FakeIslandCamera* island = nullptr;
  SceneObject& root = engine.scene().create("Root");
};

TEST_F(WidgetsTest, AnElementStaysOverItsPointAndShrinksWithTheIsland) {
  auto& follower = widget("Bar").add<UIFollowPosition>();
  follower.Init({2.5f, 1, 0});
  engine.frame(0.1);
  const Vec3 place = follower.object().transform().position();
  EXPECT_LT(glm::distance(place, Vec3(180, 72, 0)), 0.01f) << "5 units of the world are 360 of the interface";
  EXPECT_EQ(follower.object().transform().scale(), Vec3(1));
  island->current = 5;
  engine.frame(0.1);
  EXPECT_EQ(follower.object().transform().scale(), Vec3(0.25f));
  follower.SetScaleRange(0.5f, 0.3f);
  engine.frame(0.1);
  EXPECT_EQ(follower.object().transform().scale(), Vec3(0.3f));
}

TEST_F(WidgetsTest, AButtonFadesInAsOtherPartsDo) {
  SceneObject& part = widget("Cancel");
  part.add<Button>();
  auto& fading = part.add<FadingPart>();
  part.setActive(false);
  fading.Show(true);
  EXPECT_EQ(part.require<Widget>().alpha(), 0);
  for (int i = 0; i < 3; ++i) engine.frame(0.1);
  EXPECT_EQ(part.require<Widget>().alpha(), 1);
}

TEST_F(WidgetsTest, WhatFollowsATargetHidesWithIt) {
  SceneObject& target = engine.scene().create("Target");
  auto& follower = widget("Marker").add<UIFollowTarget>();
  SceneObject& child = engine.scene().create("Arrow", &follower.object());
  follower.target = target;
  engine.frame(0.1);
  engine.frame(0.1);
  EXPECT_TRUE(child.isActive());
  target.transform().setPosition({100, 0, 0});
  engine.frame(0.1);
  EXPECT_FALSE(child.isActive());
  target.transform().setPosition({1, 0, 0});
  engine.frame(0.1);
  EXPECT_TRUE(child.isActive());
  EXPECT_EQ(follower.object().transform().position(), Vec3(72, 0, 0));
}

TEST_F(WidgetsTest, TextStylesOfTheCatalogueReachLabels) {
  auto& label = widget("Name").add<Label>();
  FontProperties gradient;
  gradient.useCustom = true;
  gradient.colorType = FontProperties::ColorType::Gradient;
  gradient.gradientColorTop = {1, 0, 0, 1};
  ApplyProperties(gradient, label);
  EXPECT_TRUE(label.look().gradient);
  EXPECT_EQ(label.look().gradientTop, (Color{1, 0, 0, 1}));
  EXPECT_EQ(label.look().effect, TextLook::Effect::none);
  ApplyProperties({}, label);
  EXPECT_FALSE(label.look().gradient);
  EXPECT_EQ(label.look().effect, TextLook::Effect::outline);
}

TEST_F(WidgetsTest, OptionsAreKeptAndPushNotificationsRegistered) {
  GameServerState::Initialize();
  setTexts({{"LABEL_NOTIFICATION_PREF_CAVE_COMPLETE", "Caves"}});
  PlayerOptions& options = GameServerState::Instance().local->playerOptions;
  const auto toggle = [](Component& option) -> Toggle& { return option.object().add<Toggle>(); };
  auto& mute = widget("Mute").add<OptionsMuteAmbiance>();
  auto& push = widget("Push").add<OptionsPushNotifications>();
  auto& confirm = widget("Confirm").add<OptionsRemoveObstacleConfirm>();
  auto& caves = widget("Caves").add<NotificationPrefToggle>();
  Toggle &muteBox = toggle(mute), &pushBox = toggle(push), &confirmBox = toggle(confirm),
         &cavesBox = toggle(caves);
  caves.Init("CAVE_COMPLETE");
  engine.frame(0.1);
  EXPECT_TRUE(confirmBox.value() && pushBox.value() && cavesBox.value()) << "as the options have them";
  EXPECT_FALSE(muteBox.value());
  muteBox.setValue(true);
  pushBox.setValue(false);
  confirmBox.setValue(false);
  cavesBox.setValue(false);
  EXPECT_TRUE(options.muteAmbience);
  EXPECT_FALSE(options.pushNotificationsEnabled);
  EXPECT_FALSE(options.removeObstacleConfirmation);
  EXPECT_FALSE(options.GetPref("CAVE_COMPLETE"));
  GameServerState::Initialize();
}

TEST_F(WidgetsTest, TheCalendarShowsSixWeeksAroundTheMonth) {
  GameServerState::Initialize();
  GameServerState& game = GameServerState::Instance();
  Culture::setCurrent("en");
  constexpr std::int64_t day = 86'400'000, marchFirst = 19'783 * day;  // of 2024, a Friday
  game.updateFrameTime(ServerTime(marchFirst));
  struct Content : ContentContext {
    Content() {
      registerEngineTypes(types);
      registerWidgetTypes(types);
    }
    std::shared_ptr<Template> read(std::string_view text) {
      return std::make_shared<Template>("test", parseJson(std::as_bytes(std::span(text))), types, *this);
    }
    std::shared_ptr<Asset> asset(const std::string&, const Type&) override { return day; }
    ComponentTypes types;
    std::shared_ptr<Template> day;
  } content;
  content.day = content.read(R"({"components": {"Label": {}, "UICalendarDay": {"dateLabel": ".:Label"}}})");
  SceneObject& object = content
                            .read(R"({
    "components": {"UICalendar": {"table": "Table:TableLayout", "headerLabel": "Header:Label"}},
    "children": [
      {"name": "Header", "components": {"Label": {}}},
      {"name": "Table", "components": {"TableLayout": {"columns": 7}}}
    ]})")
                            ->copy(engine.scene(), &root);
  const SceneObject& table = *object.child("Table");
  const Label& header = object.child("Header")->require<Label>();
  auto& calendar = object.require<UICalendar>();
  const Type::Field& dayTemplate = *typeOf<UICalendar>().findField("dayTemplate");
  dayTemplate.set(dayTemplate, &calendar, "day", content);
  const auto days = [&] {
    const auto cells = table.children();
    return cells.front()->require<Label>().text() + "-" + cells.back()->require<Label>().text() + " of " +
           std::to_string(cells.size());
  };
  engine.frame(0.1);
  EXPECT_EQ(header.text(), "March 2024");
  EXPECT_EQ(days(), "25-6 of 42");
  EXPECT_EQ(table.children().front()->require<Label>().alpha(), 0.5f);
  calendar.NextMonth();
  EXPECT_EQ(header.text(), "April 2024");
  EXPECT_EQ(days(), "31-11 of 42");
  game.updateFrameTime(ServerTime(marchFirst + day));
  engine.frame(0.1);
  EXPECT_EQ(header.text(), "March 2024") << "a new day";
  Culture::setCurrent("");
}

}  // namespace
}  // namespace quav
