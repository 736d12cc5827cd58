#include "engine/ui/pointer.h"

#include <fmt/format.h>

#include <cmath>

#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene.h"
#include "engine/ui/button.h"
#include "engine/ui/event_camera.h"
#include "engine/ui/panel.h"
#include "engine/ui/scrolling/drag_scroll.h"
#include "engine/ui/scrolling/scroll_bar.h"
#include "engine/ui/scrolling/scroll_view.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"

namespace quav {
namespace {

// Writes down what it hears, below its object's name.
class Witness : public Component, public PointerListener {
 public:
  void say(std::string_view what) {
    *story += fmt::format("{}{}:{}", story->empty() ? "" : " ", object().name(), what);
  }

  void OnPressed(const PointerEvent&) override {
    say("press");
    if (whenPressed) whenPressed();
  }
  void OnLongPressed(const PointerEvent&) override { say("long"); }
  void OnDragStarted(const PointerEvent&) override { say("start"); }
  void OnDragged(const PointerEvent& event) override {
    say(fmt::format("drag{}", std::lround(event.delta.x)));
  }
  void OnDragEnded(const PointerEvent&) override { say("end"); }
  void OnReleased(const PointerEvent&) override { say("release"); }
  void OnClicked(const PointerEvent&) override { say("click"); }
  void OnHovered(bool over) override { hovers += over ? '+' : '-'; }
  void OnScrolled(const PointerEvent&, float notches) override { say(fmt::format("wheel{}", notches)); }
  void OnFocused(bool focused) override { focus += focused ? '+' : '-'; }
  void OnTyped(const InputEvent& event) override { say(event.text); }

  std::string* story = nullptr;
  std::string hovers, focus;
  std::function<void()> whenPressed;
};

// A screen of 1000 by 500 pixels, each a unit, with the origin at its lower left corner.
class PointerTest : public testing::Test {
 public:
  PointerTest() {
    camera.object().transform().setPosition({500, 250, 100});
    camera.orthographic = true;
    camera.orthographicSize = 250;
  }

  SceneObject& thing(std::string name, Vec2 position, IVec2 size, SceneObject* parent = nullptr) {
    SceneObject& object = engine.scene().create(std::move(name), parent ? parent : &root);
    object.transform().setPosition(Vec3(position, 0));
    object.add<Widget>().setSize(size);
    object.add<BoxCollider>().setSize(Vec3(size, 0));
    return object;
  }
  Witness& witness(std::string name, Vec2 position, IVec2 size = {100, 100}) {
    auto& witness = thing(std::move(name), position, size).add<Witness>();
    witness.story = &story;
    return witness;
  }
  // Plays the script, usually at ten frames a second, and gives what was heard.
  std::string play(std::string_view script, double seconds = 1, double frame = 0.1) {
    story.clear();
    engine.input().play(InputScript::parse(script, "test"));
    for (int i = 0; i < std::lround(seconds / frame); ++i) engine.frame(frame);
    return story;
  }

  Engine engine{{.size = {1000, 500}}};
  SceneObject& root = engine.scene().create("root");
  Camera& camera = engine.scene().create("camera").add<Camera>();
  EventCamera& events = camera.object().add<EventCamera>();
  std::string story;
};

TEST_F(PointerTest, OrderOnOneThing) {
  witness("a", {100, 100});
  EXPECT_EQ(play("at 0.1 click 100 100"), "a:press a:release a:click");
  EXPECT_EQ(play("at 0.1 press 100 100\nat 0.3 move 105 100\nat 0.5 release"), "a:press a:release a:click")
      << "a tremble";
  EXPECT_EQ(play("at 0.1 press 100 100\nat 0.3 move 120 100\nat 0.4 move 400 100\nat 0.6 release"),
            "a:press a:start a:drag20 a:drag280 a:end a:release");
  EXPECT_EQ(play("at 0.1 drag 100 100 200 100 for 0.01"), "a:press a:start a:drag100 a:end a:release")
      << "in one frame";
  EXPECT_EQ(play("at 0.1 click 100 100 for 0.7"), "a:press a:long a:release a:click");
  EXPECT_EQ(play("at 0.1 press 100 100\nat 0.3 cancel"), "a:press a:release");
}

TEST_F(PointerTest, FingersAreIndependent) {
  witness("a", {100, 100});
  witness("b", {300, 100});
  EXPECT_EQ(play(R"(
at 0.1 finger 0 press 100 100
at 0.2 finger 1 press 300 100
at 0.3 finger 0 move 150 100
at 0.4 finger 1 release
at 0.5 finger 0 release
)"),
            "a:press b:press a:start a:drag50 b:release b:click a:end a:release");
  EXPECT_EQ(play(R"(
at 0.1 finger 0 press 100 100
at 0.1 finger 1 press 120 100
at 0.3 finger 0 release
at 0.3 finger 1 release
)"),
            "a:press a:release a:click")
      << "a broad thumb";
}

TEST_F(PointerTest, WhatIsDestroyedWhilePressedHearsNoMore) {
  Witness& a = witness("a", {100, 100});
  witness("b", {100, 100}, {200, 200}).setEnabled(true);
  a.object().get<Widget>()->setDepth(1);
  a.whenPressed = [&] { a.object().destroy(); };
  const Ref<SceneObject> gone = a.object();
  // What lay behind it does not inherit the touch.
  EXPECT_EQ(play("at 0.1 drag 100 100 200 100 for 0.5"), "a:press");
  EXPECT_FALSE(gone);
  EXPECT_EQ(play("at 0.1 click 100 100"), "b:press b:release b:click");
}

TEST_F(PointerTest, WhatIsLockedWhilePressedIsNotClicked) {
  Witness& a = witness("a", {100, 100});
  a.whenPressed = [&] { a.object().require<BoxCollider>().setEnabled(false); };
  EXPECT_EQ(play("at 0.1 click 100 100"), "a:press a:release");
}

TEST_F(PointerTest, TheSecondHalfOfADoubleClickUndoesNothing) {
  Witness& a = witness("a", {100, 100});
  const std::string once = "a:press a:release a:click", twice = once + ' ' + once;
  const std::string_view doubleClick = "at 0 click 100 100\nat 0.2 click 100 100";
  EXPECT_EQ(play(doubleClick), twice);
  a.whenPressed = [&] { engine.pointer().endClick(); };
  EXPECT_EQ(play(doubleClick), once);
  EXPECT_EQ(play(doubleClick, 2, 0.25), once) << "in slow frames";
  EXPECT_EQ(play("at 0 click 100 100\nat 0.6 click 100 100"), twice) << "those are two";
  EXPECT_EQ(play("at 0 drag 100 100 200 100 for 0.1\nat 0.3 click 100 100"),
            "a:press a:start a:drag100 a:end a:release " + once)
      << "a drag is no first half";

  a.whenPressed = {};
  a.object().setActive(false);
  play("at 0 click 100 100", 0.2);
  a.object().setActive(true);  // comes under the finger
  EXPECT_EQ(play("at 0 click 100 100\nat 0.6 click 100 100"), once);
}

TEST_F(PointerTest, AFailingListenerHarmsNobody) {
  Witness& a = witness("a", {100, 100});
  a.whenPressed = [] { throw Error("broken"); };
  auto& second = a.object().add<Witness>();
  second.story = &story;
  EXPECT_EQ(play("at 0.1 click 100 100"), "a:press a:press a:release a:release a:click a:click");
}

TEST_F(PointerTest, TheTopmostIsHit) {
  Witness& a = witness("a", {100, 100});
  Witness& b = witness("b", {100, 100});
  const auto top = [&] { return engine.pointer().objectAt({100, 100})->name(); };
  EXPECT_EQ(top(), "b") << "the later one in the tree";
  b.object().setSiblingIndex(0);
  EXPECT_EQ(top(), "a");
  b.object().get<Widget>()->setDepth(1);
  EXPECT_EQ(top(), "b");
  SceneObject& panel = engine.scene().create("panel", &root);
  panel.add<Panel>().setDepth(-1);
  b.object().setParent(&panel);
  EXPECT_EQ(top(), "b") << "above what has no panel";
  root.add<Panel>();
  EXPECT_EQ(top(), "b") << "a panel covers the widgets of the one above";
  SceneObject& later = engine.scene().create("later", &root);
  later.add<Panel>();
  a.object().setParent(&later);
  EXPECT_EQ(top(), "a");
  panel.get<Panel>()->sortingOrder = 1;
  EXPECT_EQ(top(), "b");
  panel.get<Panel>()->setClips(true);  // to the middle of the lower left corner
  EXPECT_EQ(top(), "a");

  // Things that are no widgets lie behind them, and the nearest counts.
  const auto solid = [&](std::string name, float z) {
    SceneObject& object = engine.scene().create(std::move(name));
    object.transform().setPosition({100, 100, z});
    object.add<BoxCollider>();
  };
  solid("near", 50);
  solid("far", 20);
  EXPECT_EQ(top(), "a");
  a.object().setActive(false);
  b.object().setActive(false);
  EXPECT_EQ(top(), "near");
}

TEST_F(PointerTest, TheNearestListenerAboveHears) {
  witness("outer", {500, 250}, {900, 400});
  Witness& a = witness("a", {100, 100});
  SceneObject& plain = thing("plain", {200, 0}, {50, 50}, &a.object());
  std::string pressed;
  engine.pointer().anyPressed.subscribe(&a, [&](SceneObject& object) { pressed += object.name(); });
  EXPECT_EQ(play("at 0.1 click 300 100"), "a:press a:release a:click");
  EXPECT_EQ(pressed, plain.name());
  a.setEnabled(false);
  EXPECT_EQ(play("at 0.1 click 300 100"), "") << "a disabled listener still covers those above";
}

TEST_F(PointerTest, EachSourceCanBeSwitchedOff) {
  witness("a", {100, 100});
  const std::string_view mouse = "at 0.1 click 100 100",
                         finger = "at 0.1 finger 0 press 100 100\nat 0.3 finger 0 release";
  events.useMouse = false;
  EXPECT_EQ(play(mouse), "");
  EXPECT_EQ(play(finger), "a:press a:release a:click");
  events.useMouse = true, events.useTouch = false;
  EXPECT_EQ(play(mouse), "a:press a:release a:click");
  EXPECT_EQ(play(finger), "");
  // In the middle of a drag that is its end, and no click.
  story.clear();
  engine.input().play(
      InputScript::parse("at 0.1 press 100 100\nat 0.2 move 130 100\nat 0.5 release", "test"));
  for (int i = 0; i < 10; ++i) {
    if (i == 3) events.useMouse = false;
    engine.frame(0.1);
  }
  EXPECT_EQ(story, "a:press a:start a:drag30 a:end a:release");
}

TEST_F(PointerTest, HoverWheelFocusAndKeys) {
  Witness& a = witness("a", {100, 100});
  Witness& b = witness("b", {300, 100});
  EXPECT_EQ(play(R"(
at 0.1 move 100 100
at 0.2 wheel 2
at 0.3 text lost
at 0.4 click 300 100
at 0.7 text found
)"),
            "a:wheel2 b:press b:release b:click b:found");
  EXPECT_EQ(a.hovers, "+-");
  EXPECT_EQ(b.hovers, "+");
  EXPECT_EQ(b.focus, "+");
  events.useKeyboard = false;
  EXPECT_EQ(play("at 0.1 text unheard"), "");
  events.useKeyboard = true;
  play("at 0.1 click 900 400");
  EXPECT_EQ(b.focus, "+-");
}

// --- the widgets that answer

TEST_F(PointerTest, ButtonShowsItsStateAndClicksOnlyWhenUsable) {
  SceneObject& object = thing("button", {100, 100}, {100, 100});
  auto& button = object.add<Button>();
  Widget& widget = object.require<Widget>();
  int clicks = 0;
  button.clicked.subscribe(&button, [&] { ++clicks; });

  play("at 0.1 press 100 100", 0.5);
  EXPECT_EQ(widget.color(), button.color(Button::State::pressed));
  play("at 0.1 release");
  EXPECT_EQ(clicks, 1);
  EXPECT_EQ(widget.color(), button.color(Button::State::hovered));

  button.setUsable(false);
  EXPECT_FALSE(object.require<BoxCollider>().enabled());
  EXPECT_NE(widget.color(), button.color(Button::State::disabled)) << "it fades";
  play("at 0.1 click 100 100");
  EXPECT_EQ(clicks, 1);
  EXPECT_EQ(widget.color(), button.color(Button::State::disabled));
  button.setUsable(true, Change::atOnce);
  EXPECT_EQ(widget.color(), button.color(Button::State::normal));
  object.require<BoxCollider>().setEnabled(false);
  EXPECT_FALSE(button.isUsable()) << "locked by its collider";
  Button::setAllUsable(root, true);
  EXPECT_TRUE(button.isUsable());
}

TEST_F(PointerTest, TogglesTellOfChangesUnlessSilent) {
  std::string told;
  const auto make = [&](std::string name, float x) -> Toggle& {
    auto& toggle = thing(name, {x, 100}, {100, 100}).add<Toggle>();
    toggle.changed.subscribe(&toggle, [&told, name](bool value) { told += name + (value ? "+" : "-"); });
    return toggle;
  };
  Toggle &a = make("a", 100), &b = make("b", 300);
  play("at 0.1 click 100 100\nat 0.4 click 100 100");
  EXPECT_EQ(std::exchange(told, ""), "a+a-");
  a.setValueSilently(true);
  EXPECT_EQ(told, "");
  a.group = b.group = 1;
  play("at 0.1 click 300 100\nat 0.4 click 300 100");
  EXPECT_EQ(told, "a-b+") << "the one that is on stays on";
  EXPECT_FALSE(a.value());
}

TEST_F(PointerTest, SliderFollowsTheFingerInSteps) {
  SceneObject& object = thing("slider", {500, 100}, {400, 20});
  auto& slider = object.add<Slider>();
  std::string told;
  slider.changed.subscribe(&slider, [&](float value) { told += fmt::format("{:.2f} ", value); });
  play("at 0.1 press 400 100\nat 0.3 move 500 100\nat 0.4 move 2000 100\nat 0.5 release");
  EXPECT_EQ(std::exchange(told, ""), "0.25 0.50 1.00 ");
  slider.setSteps(3);
  slider.setValue(0.3f);
  slider.setValue(0.6f);  // the same step
  slider.setValue(std::nanf(""));
  EXPECT_EQ(told, "0.50 0.00 ");
}

TEST_F(PointerTest, AForegroundCoversItsPart) {
  SceneObject& object = thing("bar", {500, 100}, {400, 20});
  auto& bar = object.add<ProgressBar>();
  Widget& foreground = thing("foreground", {0, 0}, {380, 10}, &object).require<Widget>();
  const auto covered = [&] { return foreground.boundsIn(object); };
  bar.setForeground(&foreground);
  EXPECT_EQ(covered(), (Rect{-190, -5, 0, 10}));
  bar.setValue(0.5f);
  EXPECT_EQ(covered(), (Rect{-190, -5, 190, 10}));
  bar.setDirection(ProgressBar::Direction::left);
  EXPECT_EQ(covered(), (Rect{0, -5, 190, 10}));
  object.require<Widget>().setSize({420, 40});
  EXPECT_EQ(covered(), (Rect{0, -15, 200, 30}));
  bar.setDirection(ProgressBar::Direction::up);
  EXPECT_EQ(covered(), (Rect{-200, -15, 400, 15}));
}

TEST_F(PointerTest, AScrollViewIsDraggedByItsRowsAndByItsBar) {
  SceneObject& list = engine.scene().create("list", &root);
  list.transform().setPosition({500, 250, 0});
  auto& panel = list.add<Panel>();
  panel.setSize({200, 200});
  panel.setClips(true);
  auto& view = list.add<ScrollView>();
  view.momentum = false;
  auto& row = thing("row", {0, -100}, {200, 400}, &list).add<DragScroll>();
  SceneObject& track = thing("track", {700, 250}, {20, 200});
  auto& bar = track.add<ScrollBar>();
  Widget& thumb = thing("thumb", {0, 0}, {20, 200}, &track).require<Widget>();
  bar.setForeground(&thumb);
  bar.setDirection(ProgressBar::Direction::down);
  bar.setView(&view);
  thumb.object().get<Collider>()->setEnabled(false);

  play("at 0.1 press 500 200\nat 0.3 move 500 250", 0.5);
  EXPECT_TRUE(view.isDragging());
  EXPECT_EQ(view.scrolled().y, 0.25f);
  EXPECT_EQ(bar.value(), 0.25f);
  EXPECT_EQ(thumb.boundsIn(track), (Rect{-10, -25, 20, 100}));
  row.setEnabled(false);
  EXPECT_FALSE(view.isDragging()) << "nobody else would let it go";

  play("at 0 release\nat 0.1 press 700 275\nat 0.3 move 700 250", 0.5);
  EXPECT_EQ(view.scrolled().y, 0.5f);

  row.setEnabled(true);
  auto& button = thing("buy", {0, 0}, {200, 400}, &row.object()).add<Button>();
  int clicks = 0;
  button.clicked.subscribe(&button, [&] { ++clicks; });
  play("at 0 release\nat 0.1 press 500 250\nat 0.3 move 500 300", 0.5);
  EXPECT_EQ(view.scrolled().y, 0.75f) << "a drag that begins on a button";
  EXPECT_NE(button.state(), Button::State::pressed);
  play("at 0 release\nat 0.1 click 500 250\nat 0.3 wheel 1");
  EXPECT_EQ(clicks, 1) << "only the click counts";
  EXPECT_LT(view.scrolled().y, 0.75f) << "and so does the wheel";
}

}  // namespace
}  // namespace quav
