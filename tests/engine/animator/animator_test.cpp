#include "engine/animator/animator.h"

#include "base/log.h"
#include "engine/animator/animators.h"
#include "engine/assets/json_text.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "engine/ui/widget.h"

namespace quav {
namespace {

Value json(std::string_view text) { return parseJson(std::as_bytes(std::span(text))); }

// Writes down what the animator calls.
struct Menu : Component {
  static void describe(TypeBuilder<Menu>& type) {
    type.base<Component>();
    type.operation("TransitionComplete", &Menu::transitionComplete);
    type.operation("Say", &Menu::say);
    type.operation("Again", &Menu::again);
    type.operation("Leave", &Menu::leave);
    type.operation("Fail", &Menu::fail);
    type.operation("Explode", &Menu::explode);
  }
  void transitionComplete() { heard += "complete "; }
  void say(std::string text) { heard += text + " "; }
  void again() {
    heard += "again ";
    object().require<Animator>().setTrigger("Enter");
    heard += "set ";
  }
  void leave() { object().require<Animator>().play("Hidden"); }
  void fail() { throw Error("broken on purpose"); }
  void explode() { object().destroyNow(); }

  std::string heard;
};

class AnimatorTest : public testing::Test {
 public:
  AnimatorTest() {
    Log::setPrinted(false);
    Log::onLog().subscribe(&listener, [this](const LogRecord& record) { log.push_back(record.text); });
  }
  ~AnimatorTest() override { Log::setPrinted(true); }

  Engine engine;
  SceneObject& object = engine.scene().create("card");
  Menu& menu = object.add<Menu>();
  Animator& animator = object.add<Animator>();
  Tracked listener;
  std::vector<std::string> log;

  void run(std::string_view controller) {
    animator.setController(std::make_shared<AnimatorController>("menus/card", json(controller)));
  }
  void frames(int count) {
    for (int i = 0; i < count; ++i) engine.frame(0.25);
  }
  float x() const { return object.transform().position().x; }
};

constexpr std::string_view doorway = R"({
  "parameters": { "Enter": "trigger", "Exit": "trigger" },
  "states": {
    "Hidden": {},
    "Entering": {
      "tracks": { ".position": [[0, [0, 0, 0]], [1, [8, 0, 0]]] },
      "calls": [[1, "TransitionComplete"], [0, "Say", "start"]]
    },
    "Exiting": { "calls": [[0.25, "TransitionComplete"]], "next": [{ "to": "Hidden" }] }
  },
  "always": [
    { "to": "Entering", "when": { "Enter": true } },
    { "to": "Exiting", "when": { "Exit": true } }
  ]
})";

TEST_F(AnimatorTest, ATriggerLeadsToAStateWhoseCallsComeInLaterSteps) {
  run(doorway);
  frames(2);
  EXPECT_EQ(animator.stateName(), "Hidden");
  object.transform().setPosition({5, 0, 0});
  animator.setTrigger("Enter");
  EXPECT_EQ(animator.stateName(), "Hidden");
  frames(1);
  EXPECT_EQ(animator.stateName(), "Entering");
  EXPECT_FALSE(animator.boolean("Enter")) << "the transition takes the trigger";
  EXPECT_EQ(x(), 0);
  EXPECT_EQ(menu.heard, "");
  frames(2);
  EXPECT_EQ(x(), 4);
  EXPECT_EQ(animator.normalizedTime(), 0.5);
  EXPECT_EQ(menu.heard, "start ");
  frames(2);
  EXPECT_EQ(x(), 8);
  EXPECT_EQ(menu.heard, "start complete ");
  frames(3);
  EXPECT_EQ(menu.heard, "start complete ");

  object.transform().setPosition({3, 0, 0});
  frames(1);
  EXPECT_EQ(x(), 3) << "a track that has arrived lets go";

  animator.setTrigger("Exit");
  frames(2);
  EXPECT_EQ(menu.heard, "start complete complete ");
  EXPECT_EQ(animator.stateName(), "Hidden");

  animator.setTrigger("Enter");
  animator.resetTrigger("Enter");
  frames(2);
  EXPECT_EQ(animator.stateName(), "Hidden");
}

TEST_F(AnimatorTest, ACallThatSetsATriggerIsOverBeforeTheNextCall) {
  run(R"({ "parameters": { "Enter": "trigger" },
           "states": { "Entering": { "calls": [[0, "Again"]] } },
           "always": [{ "to": "Entering", "when": { "Enter": true } }] })");
  frames(3);
  EXPECT_EQ(menu.heard, "again set again set ");
}

TEST_F(AnimatorTest, AStateKeptUpByAValueIsNotBegunAgain) {
  run(R"({ "parameters": { "Open": false },
           "states": { "Shut": {}, "Open": { "calls": [[0.5, "Say", "open"]] } },
           "always": [{ "to": "Open", "when": { "Open": true } }, { "to": "Shut", "when": { "Open": false } }] })");
  animator.setBool("Open", true);
  frames(5);
  EXPECT_EQ(menu.heard, "open ");
  animator.setBool("Open", false);
  frames(1);
  EXPECT_EQ(animator.stateName(), "Shut");
}

TEST_F(AnimatorTest, TransitionsCompareParametersAndWaitForTheirTime) {
  constexpr std::string_view machine = R"({
    "parameters": { "Roll": 0, "Speed": 0.5, "Open": false },
    "states": {
      "Start": { "duration": 0.5, "next": [
        { "to": "Six", "when": { "Roll": 6 } },
        { "to": "Fast", "when": { "Speed": { "above": 1, "below": 2 } } },
        { "to": "Open", "when": { "Open": true, "Roll": { "not": 1 } } },
        { "to": "Late", "when": { "Roll": 2 }, "after": 1 }
      ] },
      "Six": {}, "Fast": {}, "Open": {}, "Late": {}
    } })";
  const struct {
    int roll;
    double speed;
    bool open;
    const char *soon, *later;
  } cases[] = {
      {0, 0.5, false, "Start", "Start"}, {6, 0.5, false, "Six", "Six"},   {0, 1.5, false, "Fast", "Fast"},
      {0, 2, false, "Start", "Start"},   {0, 1, false, "Start", "Start"}, {1, 0, true, "Start", "Start"},
      {0, 0, true, "Open", "Open"},      {2, 0, false, "Start", "Late"},
  };
  for (const auto& [roll, speed, open, soon, later] : cases) {
    run(machine);
    animator.setInteger("Roll", roll);
    animator.setFloat("Speed", speed);
    animator.setBool("Open", open);
    EXPECT_EQ(animator.integer("Roll"), roll);
    EXPECT_EQ(animator.number("Speed"), speed);
    EXPECT_EQ(animator.boolean("Open"), open);
    frames(2);
    EXPECT_EQ(animator.stateName(), soon);
    frames(2);
    EXPECT_EQ(animator.stateName(), later);
  }
}

TEST_F(AnimatorTest, LoopsAtItsSpeedAndRepeatsItsCalls) {
  run(R"({ "states": { "Idle": {
    "loop": true, "speed": 2, "duration": 2,
    "tracks": { ".position": [[0, [0, 0, 0]], [2, [4, 0, 0]]] },
    "calls": [[0.5, "Say", "tick"]] } } })");
  std::vector<float> seen;
  for (int i = 0; i < 6; ++i) frames(1), seen.push_back(x());
  EXPECT_EQ(seen, (std::vector<float>{0, 1, 2, 3, 0, 1}));
  EXPECT_EQ(menu.heard, "tick tick ");
  EXPECT_EQ(animator.normalizedTime(), 1.25);
}

TEST_F(AnimatorTest, PlaysAndStopsOnRequestAndTellsHowStatesEnd) {
  run(doorway);
  std::string ends;
  animator.onStateEnded.subscribe(&listener, [&](const std::string& state) { ends += state + " ended "; });
  animator.onStateLeft.subscribe(&listener, [&](const std::string& state) { ends += state + " left "; });
  animator.play("Entering");
  EXPECT_EQ(animator.stateName(), "Entering");
  EXPECT_EQ(menu.heard, "");
  frames(3);
  animator.stop();
  frames(5);
  EXPECT_EQ(x(), 4);
  animator.play("Entering");
  frames(9);
  EXPECT_EQ(x(), 8);
  EXPECT_EQ(ends, "Hidden left Entering left Entering ended ");
}

TEST_F(AnimatorTest, ACallMayPlayAnotherStateOrDestroyItsObject) {
  run(R"({ "states": {
    "Showing": { "calls": [[0, "Leave"], [0, "Say", "never"]] },
    "Hidden": { "calls": [[0, "Fail"], [0, "Say", "hidden"]] } } })");
  frames(3);
  EXPECT_EQ(menu.heard, "hidden ");

  run(R"({ "states": { "Burning": { "calls": [[0, "Explode"], [0, "Say", "never"]] } } })");
  const Ref<Animator> ref = animator;
  frames(3);
  EXPECT_FALSE(ref.alive());
  EXPECT_EQ(log.size(), 1u) << "only the failed call";
}

TEST_F(AnimatorTest, MovesDescribedFieldsBelowItsObject) {
  SceneObject& icon = engine.scene().create("Icon", &object);
  Widget& widget = icon.add<Widget>();
  run(R"({ "states": { "Growing": { "tracks": {
    "Icon:Widget.size": [[0, [10, 10]], [1, [20, 13]]],
    "Icon:Widget.color": [[0, [1, 1, 1]], [1, [0, 0, 0], "quadIn"]],
    "Icon.active": [[0, true], [0.75, false]] } } } })");
  frames(3);
  EXPECT_EQ(widget.size(), IVec2(15, 12));
  EXPECT_EQ(widget.color(), (Color{0.75, 0.75, 0.75, 1}));
  EXPECT_TRUE(icon.isActive());
  frames(1);
  EXPECT_FALSE(icon.isActive());
  EXPECT_EQ(log, std::vector<std::string>());
}

TEST_F(AnimatorTest, ABlendStartsFromWhatIsSeen) {
  run(R"({ "states": {
    "Far": { "tracks": { ".position": [[0, [8, 0, 0]]] }, "next": [{ "to": "Near", "blend": 1 }] },
    "Near": { "tracks": { ".position": [[0, [0, 0, 0]]] } } } })");
  std::vector<float> seen;
  for (int i = 0; i < 7; ++i) frames(1), seen.push_back(x());
  EXPECT_EQ(seen, (std::vector<float>{8, 8, 6, 4, 2, 0, 0}));
}

TEST_F(AnimatorTest, StandsStillWhileHidden) {
  run(doorway);
  animator.play("Entering");
  frames(3);
  object.setActive(false);
  animator.setTrigger("Exit");
  frames(5);
  EXPECT_EQ(x(), 4);
  object.setActive(true);
  frames(1);
  EXPECT_EQ(animator.stateName(), "Exiting");
}

TEST_F(AnimatorTest, WhatIsMissingIsReportedOnceWithFileObjectAndName) {
  run(R"({ "states": { "Idle": {
    "loop": true, "duration": 0.25, "calls": [[0, "Vanish"]],
    "tracks": { "Arm.position": [[0, [0, 0, 0]]], ".position": [[0, "left"]] } } } })");
  for (int i = 0; i < 3; ++i) {
    animator.setTrigger("Jump");
    EXPECT_EQ(animator.integer("Jump"), 0);
    animator.play("Nowhere");
    frames(2);
  }
  EXPECT_EQ(log, (std::vector<std::string>{
                     "menus/card: card: there is no parameter Jump",
                     "menus/card: card: there is no state Nowhere",
                     "menus/card: card: Idle: Arm.position: there is no object Arm",
                     "menus/card: card: Idle: .position: the value is not a list",
                     "menus/card: card: Idle: there is no operation Vanish",
                 }));
}

TEST_F(AnimatorTest, CheckingATemplateFindsEveryUnknownName) {
  struct Files : ContentContext {
    std::shared_ptr<Asset> asset(const std::string&, const Type&) override { throw NotFoundError("none"); }
  } files;
  struct Prepared : Animator {  // what a bundle would give it
    static void describe(TypeBuilder<Prepared>& type) { type.base<Animator>(); }
    Prepared() {
      setController(std::make_shared<AnimatorController>("menus/card", json(R"({
        "parameters": { "Go": false, "Odd": "maybe" },
        "states": { "Idle": {
          "colour": 1,
          "tracks": { "Arm.position": [[0, 0]], ":Menu.size": [[0, 0]], ".place": [[0, 0]], ":Hat.x": [[0, 0]],
                      ".angles": [[1, 0], [0, 0]], ".scale": [] },
          "calls": [[0, "Vanish"], [0, "Say", "fine"]],
          "next": [{ "to": "Gone" }, { "to": "Idle", "when": { "Stop": true } },
                   { "to": "Idle", "when": { "Go": { "near": 1 } } }] } },
        "sometimes": [] })")));
    }
  };
  ComponentTypes types;
  types.add<Menu>();
  types.add<Prepared>();
  const Template card("ui/card", json(R"({ "name": "Card", "components": { "Menu": {}, "Prepared": {} } })"),
                      types, files);
  std::vector<std::string> expected{
      "parameters: Odd: a parameter is \"trigger\" or the value with which it begins",
      "animator: sometimes: animators have no such setting",
      "Idle: colour: states have no such setting",
      "Idle: .angles: the times go back",
      "Idle: .scale: a track needs a key",
      "Idle: to: there is no state Gone",
      "Idle: when: there is no parameter Stop",
      "Idle: when: there is no comparison near",
      "Idle: Arm.position: there is no object Arm",
      "Idle: :Menu.size: Menu has no field size",
      "Idle: .place: Transform has no field place",
      "Idle: :Hat.x: Card has no Hat",
      "Idle: Vanish: there is no such operation",
  };
  for (std::string& line : expected) line = "ui/card: Card: Prepared: menus/card: " + line;
  EXPECT_EQ(card.check(engine.scene()), expected);
}

TEST(AnimatorControllerTest, RefusesWhatIsNoStateMachine) {
  for (const char* bad : {"3", "{}", R"({"states": {}})", R"({"states": 1})"}) {
    EXPECT_THROW(AnimatorController("bad", json(bad)), Error) << bad;
  }
}

}  // namespace
}  // namespace quav
