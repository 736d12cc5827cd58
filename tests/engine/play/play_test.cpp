/*
 * Builds a small shop of named widgets and lets Play work it from text scripts, as a player would
 * with a finger. The fixture sets the shop up anew for each test; play() runs a script to its end
 * and returns an empty text, or else the message of the line that failed. After that the tests
 * look at what became of the widgets, the clock or the screen. A script that cannot be read throws
 * as soon as Play is constructed.
 */
#include "engine/play/play.h"

#include <fmt/format.h>

#include "base/log.h"
#include "engine/input/input.h"
#include "engine/text/label.h"
#include "engine/ui/button.h"
#include "engine/ui/toggle.h"
#include "engine/ui/ui_root.h"
#include "engine/ui/widget_collider.h"

namespace quav {
namespace {

// Follows the finger, and tells where it was left.
class Card : public Component, public PointerListener {
 public:
  // The movement is measured on the parent, in whose space the card is placed, so the card must
  // have one.
  void OnDragged(const PointerEvent& event) override {
    object().transform().setPosition(object().transform().position() +
                                     Vec3(event.deltaOn(*object().parent()), 0));
  }
  void OnLongPressed(const PointerEvent&) override { held = true; }
  bool held = false;
};

// A shop with two rows, a card to drag, and a window that cuts off what lies below it.
class PlayTest : public testing::Test {
 public:
  PlayTest() {
    root.add<UiRoot>();
    SceneObject& shop = widget<Widget>("menu_shop", root, {0, 0}, {800, 600}).object();
    shop.add<WidgetCollider>();
    // The counter was made with the members, before there was a shop, so it is moved into it here
    // and stays at {0, 250}.
    counter.object().setParent(&shop, Keep::localPlace);
    for (const int i : {0, 1}) {
      SceneObject& row = widget<Widget>("Row", shop, {0, 100 - 100 * i}, {600, 80}).object();
      // The second name carries markup, while the scripts look for plain "Fern": they have to see
      // the text without its tags.
      widget<Label>("Name", row, {-200, 0}, {100, 40}).setText(i == 0 ? "Acorn" : "[b]Fern[/b]");
      button("Buy", row, {200, 0}).clicked.subscribe(&counter, [this, i] {
        counter.setText(i == 0 ? "acorn" : "1 fern");
      });
    }
    auto& window = widget<Panel>("Window", shop, {0, -200}, {600, 100});
    window.setClips(true);
    // Lies 200 below the middle of a window only 100 high, so clipping hides it entirely.
    button("Below", window.object(), {0, -200});
    SceneObject& object = widget<Widget>("Card", shop, {-300, 200}, {80, 80}).object();
    object.add<WidgetCollider>();
    card = &object.add<Card>();
    button("Covered", shop, {300, 200});
    // Lies at the same place as "Covered" and is larger, 120 by 120 over 120 by 60, so it catches
    // the touches meant for that button.
    widget<Widget>("Lid", root, {300, 200}, {120, 120}).object().add<WidgetCollider>();
  }

  template <class T>
  T& widget(std::string name, SceneObject& parent, Vec2 position, IVec2 size) {
    SceneObject& object = engine.scene().create(std::move(name), &parent);
    object.transform().setPosition(Vec3(position, 0));
    T& made = object.add<T>();
    made.setSize(size);
    return made;
  }
  Button& button(std::string name, SceneObject& parent, Vec2 position) {
    SceneObject& object = widget<Widget>(std::move(name), parent, position, {120, 60}).object();
    object.add<WidgetCollider>();
    return object.add<Button>();
  }
  std::string play(std::string_view script) { return Play(engine, script, "test").finish(0.1); }

  // The order matters: root is made in the engine, and the counter's initializer calls widget(),
  // which uses both.
  Engine engine;
  SceneObject& root = engine.scene().create("Interface");
  Label& counter = widget<Label>("Counter", root, {0, 250}, {200, 40});
  Card* card = nullptr;
};

TEST_F(PlayTest, FindsTouchesAndReadsByName) {
  // Rows count from 1, so "Row[1]" is the one with "Acorn", while "Row[Fern]" is picked by the
  // text it shows. "* fern" matches "1 fern", and "Below" counts as absent because it is cut off.
  EXPECT_EQ(play(R"(
# Buys both.
click "menu_shop/Row[1]/Buy"
expect "Counter" "acorn"
click "Row[Fern]/Buy"
expect "Counter" "* fern"
expect "Row[2]" "Fern*"
expect 2 "Row"
expect no "Below"
hold "Card"
drag "Card" to "Row[2]/Name"
)"),
            "");
  EXPECT_TRUE(card->held);
  // The second row is at {0, 0} and its name at {-200, 0} within it, so that is where the card has
  // to end.
  EXPECT_NEAR(card->object().transform().position().x, -200, 1);
  EXPECT_NEAR(card->object().transform().position().y, 0, 1);
}

TEST_F(PlayTest, TellsWhatCanBeTouched) {
  SceneObject& alone = button("Alone", root, {-600, 0}).object();
  widget<Label>("Label", alone, {0, 0}, {100, 40}).setText("Only one");
  testing::internal::CaptureStdout();
  EXPECT_EQ(play("wait 0.2\nlook"), "");
  // "Below" is cut off and "Covered" lies under the lid, so neither is listed. The shop and the
  // lid have colliders, but nothing on them that takes a touch.
  EXPECT_EQ(testing::internal::GetCapturedStdout(),
            "\"Buy[1]\"\n\"Buy[2]\"\n\"Card\"\n\"Alone\"  Only one\n");
}

TEST_F(PlayTest, ALineThatFailsSaysWhatIsThereInstead) {
  counter.setText("12");
  const struct {
    const char *line, *failure;
  } cases[] = {
      {"click \"menu_shop/Row[1]/Sell\"", R"(there is no "Sell" in "menu_shop/Row[1]", but "Buy", "Name")"},
      {"click \"Buy\"", "there are 2 of them"},
      {"click \"Below\"", "it is there but lies outside of what Interface/menu_shop/Window shows"},
      {"click \"Covered\"", "Interface/Lid is touched in its place"},
      {"expect \"Counter\" \"13\"", "it shows \"12\""},
      {"expect disabled \"Row[1]\"", "it is enabled"},
      {"expect no \"Card\"", "Interface/menu_shop/Card is still seen"},
      {"wait \"menu_castle\" for 1", "there is no \"menu_castle\", but \"menu_shop\""},
  };
  for (const auto& [line, failure] : cases) {
    // The line under test is the second, hence "test:2". If it passed or the play went on after
    // it, the third would fail instead and the message would begin with "test:3".
    const std::string text = play(fmt::format("wait 0.2\n{}\nexpect \"never\"", line));
    EXPECT_TRUE(text.starts_with(fmt::format("test:2: {}: {}", line, failure))) << text;
  }
}

TEST_F(PlayTest, WaitsForWhatComesLate) {
  SceneObject& menu = *root.find("menu_shop");
  menu.setActive(false);
  menu.transform().setPosition({-600, 0, 0});
  // Shows the shop after 2 seconds and slides it from -600 to 0 by 50 a frame, in 12 frames. It
  // sits on the root, since the shop itself is switched off at first.
  struct Opener : Component {
    void OnFrame() override {
      if (engine().time() < 2) return;
      menu->setActive(true);
      if (const Vec3 at = menu->transform().position(); at.x < 0)
        menu->transform().setPosition(at + Vec3(50, 0, 0));
    }
    SceneObject* menu = nullptr;
  };
  root.add<Opener>().menu = &menu;
  EXPECT_EQ(play("click \"Row[1]/Buy\"\nexpect \"Counter\" \"acorn\""), "")
      << "it slides for more than a second";
}

TEST_F(PlayTest, MovesTheClockAndTheScreen) {
  const auto before = engine.clock().calendarMillis();
  EXPECT_EQ(play("pass 1d 2h\nscreen phone\nat 0.3 click 5 5"), "");
  // One day and 2 hours are 26 hours. The clock may also advance while the script plays, so more
  // is allowed.
  EXPECT_GE(engine.clock().calendarMillis() - before, 26 * 3'600'000);
  EXPECT_EQ(engine.input().screen().size, IVec2(1600, 720));
  EXPECT_EQ(engine.input().screen().safeArea.x, 70);
  EXPECT_GE(engine.time(), 0.3) << "what is to come at a time still comes";
}

TEST_F(PlayTest, TwoFingersPinch) {
  struct Ruler : Component {
    void OnFrame() override {
      const auto& touches = engine().input().touches();
      if (touches.size() == 2) widths.push_back(glm::distance(touches[0].position, touches[1].position));
    }
    std::vector<float> widths;
  };
  const auto& ruler = root.add<Ruler>();
  EXPECT_EQ(play("pinch 2"), "");
  // The fingers must move over several frames; this also keeps front() and back() below from
  // reading an empty list.
  ASSERT_GT(ruler.widths.size(), 2u);
  EXPECT_NEAR(ruler.widths.back(), 2 * ruler.widths.front(), 1);
}

TEST_F(PlayTest, SaysAtOnceWhatDoesNotRead) {
  const struct {
    const char *text, *message;
  } cases[] = {
      {"\njump", "test:2: there is no action \"jump\""},
      {"click Buy", "test:1: x is expected, not \"Buy\""},
      {"click \"Buy", "test:1: the closing quote is missing"},
      {"pass 2 hours", "test:1: a time such as 2h or 30m is expected, not \"2\""},
      {"wait 1\nat 1 jump", "test:2: there is no action \"jump\""},
      {"key back now", "test:1: \"now\" is too much"},
  };
  for (const auto& [text, message] : cases) {
    try {
      // No finish() is called: the whole text is read before anything plays, so even a mistake
      // after "wait 1" is told at once. Empty lines count, too, as the first case shows.
      Play(engine, text, "test");
      ADD_FAILURE() << text;
    } catch (const FormatError& error) {
      EXPECT_STREQ(error.what(), message);
    }
  }
}

}  // namespace
}  // namespace quav
