#include "engine/scene/template.h"

#include <map>

#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "json/json_serializer.h"

namespace quav {
namespace {

struct Bell : Component {
  static void describe(TypeBuilder<Bell>& type) {
    type.base<Component>();
    type.field("tone", &Bell::tone);
    type.field("rung", &Bell::rung);
    type.operation("Ring", &Bell::ring);
    type.operation("RingTimes", &Bell::ringTimes);
  }
  void ring() { rung(++times); }
  void ringTimes(int count) { times += count; }

  std::string tone = "deep";
  Event<int> rung;
  int times = 0;
};

struct Rope : Component {
  static void describe(TypeBuilder<Rope>& type) {
    type.base<Component>();
    type.field("bell", &Rope::bell);
    type.field("end", &Rope::end);
    type.field("pulled", &Rope::pulled);
  }
  void OnCreated() override { toneAtCreation = bell ? bell->tone : "none"; }

  Ref<Bell> bell;
  Ref<SceneObject> end;
  Event<> pulled;
  std::string toneAtCreation;
};

class TemplateTest : public testing::Test, public ContentContext {
 public:
  TemplateTest() {
    types.add<Bell>();
    types.add<Rope>();
  }
  std::shared_ptr<Asset> asset(const std::string& path, const Type&) override { return templates.at(path); }

  const Template& make(const std::string& name, const char* json) {
    return *(templates[name] = std::make_shared<Template>(name, JsonSerializer::Decode(json), types, *this));
  }

  Engine engine;
  ComponentTypes types;
  std::map<std::string, std::shared_ptr<Template>> templates;
};

// A tower: a rope at the top that rings the bell below it.
constexpr const char* tower = R"({
  "name": "Tower",
  "components": {
    "Rope": { "bell": "Loft/Bell:Bell", "end": "Loft", "pulled": ["Loft/Bell:Bell.Ring", "Loft/Bell:Bell.Ring"] }
  },
  "children": [
    { "name": "Loft", "position": [0, 5, 0],
      "children": [ { "name": "Bell", "components": { "Bell": { "tone": "high" } } } ] }
  ]
})";

TEST_F(TemplateTest, ACopyPointsIntoItselfAndIsSetBeforeItIsCreated) {
  const Template& source = make("tower", tower);
  SceneObject& parent = engine.scene().create("parent");
  parent.setLayer(3);
  Rope& first = source.copy(engine.scene(), &parent).require<Rope>();
  Rope& second = source.copy(engine.scene(), &parent).require<Rope>();

  EXPECT_EQ(first.toneAtCreation, "high");
  EXPECT_TRUE(first.bell->object().isBelow(first.object()));
  EXPECT_EQ(first.end->transform().worldPosition().y, 5);
  EXPECT_EQ(first.end->layer(), 3);
  first.pulled();
  EXPECT_EQ(first.bell->times, 2);
  EXPECT_EQ(second.bell->times, 0);
  EXPECT_TRUE(source.check(engine.scene()).empty());
}

TEST_F(TemplateTest, OneTemplateInsideAnotherIsChangedByWhatStandsThere) {
  make("tower", tower);
  const Template& village = make("village", R"({
    "name": "Village",
    "components": { "Bell": { "tone": "village" } },
    "children": [
      { "template": "tower", "name": "Church",
        "components": { "Rope": { "pulled": "/:Bell.Ring" } },
        "children": [
          { "name": "Loft", "children": [ { "name": "Bell", "components": { "Bell": { "tone": "low" } } } ] },
          { "name": "Door" }
        ] }
    ]
  })");
  SceneObject& copy = village.copy(engine.scene());
  Rope& rope = copy.find("Church")->require<Rope>();
  EXPECT_EQ(rope.toneAtCreation, "low");
  EXPECT_NE(copy.find("Church/Door"), nullptr);
  rope.pulled();
  EXPECT_EQ(copy.require<Bell>().times, 1) << "the outer binding takes the inner one's place";
  EXPECT_EQ(rope.bell->times, 0);
  EXPECT_TRUE(village.check(engine.scene()).empty());
}

struct Paint {
  static void describe(TypeBuilder<Paint>& type) { type.fields<&Paint::colour, &Paint::thickness>(); }
  std::string colour = "white";
  int thickness = 1;
};
struct Steeple : Bell {
  static void describe(TypeBuilder<Steeple>& type) {
    type.base<Bell>();
    type.needs<&Steeple::bigBell_, &Steeple::door_>();
    type.fields<&Steeple::clock_, &Steeple::paint_>();
  }
  Ref<Bell> bigBell_;
  Ref<SceneObject> door_, clock_;
  Paint paint_;
};

struct Choir : Component {
  static void describe(TypeBuilder<Choir>& type) {
    type.base<Component>();
    type.needs<&Choir::singer_>();
  }
  std::shared_ptr<Template> singer_;
};

TEST_F(TemplateTest, WithoutAnAssetThatItNeedsNothingIsMade) {
  types.add<Choir>();
  const Template& hall =
      make("hall", R"({ "name": "Hall", "components": { "Choir": { "singr": "bare" } } })");
  EXPECT_EQ(hall.check(engine.scene()), (std::vector<std::string>{"hall: Hall: Choir has no field singr",
                                                                  "hall: Hall: Choir is given no singer"}));
  EXPECT_THROW(hall.copy(engine.scene()), NotFoundError);
  EXPECT_EQ(engine.scene().find("Hall"), nullptr);
}

TEST_F(TemplateTest, WhatIsLeftOutIsFoundOrStays) {
  types.add<Steeple>();
  make("bare", R"({ "components": { "Bell": { "tone": "low" } } })");
  const Template& plain = make("plain", R"({
    "template": "bare", "name": "Steeple",
    "components": { "Steeple": { "paint": { "colour": "red", "thickness": 2 } } },
    "children": [
      { "name": "Loft", "children": [ { "name": "Big bell", "children": [
        { "name": "Metal", "components": { "Bell": {}, "Rope": { "pulled": "Ring" } } } ] } ] },
      { "name": "Clock" },
      { "name": "Rope", "components": { "Rope": { "pulled": "/:Bell.Ring" } } }
    ]
  })");
  EXPECT_EQ(plain.check(engine.scene()), std::vector<std::string>{"plain: Steeple: Steeple finds no door"});
  const Template& whole = make("whole", R"({
    "template": "plain",
    "components": { "Steeple": { "paint": { "thickness": 3 }, "clock": null } },
    "set": { "Loft/Big bell/Metal:Bell.tone": "deepest" },
    "children": [ { "name": "Door" } ]
  })");
  EXPECT_EQ(whole.check(engine.scene()), std::vector<std::string>());
  auto& steeple = whole.copy(engine.scene()).require<Steeple>();
  EXPECT_EQ(steeple.paint_.colour, "red") << "the rest of a record stays";
  EXPECT_EQ(steeple.paint_.thickness, 3);
  EXPECT_EQ(steeple.tone, "low") << "of the bell that it was";
  EXPECT_EQ(steeple.object().components().size(), 1u);
  EXPECT_EQ(steeple.bigBell_->object().name(), "Metal") << "the first that fits, from the name down";
  EXPECT_EQ(steeple.bigBell_->tone, "deepest");
  EXPECT_FALSE(steeple.clock_.isSet());
  steeple.bigBell_->object().require<Rope>().pulled();
  EXPECT_EQ(steeple.bigBell_->times, 1) << "an operation alone is the nearest above";
  steeple.object().find("Rope")->require<Rope>().pulled();
  EXPECT_EQ(steeple.times, 1) << "a base class names what was made of it";
}

TEST_F(TemplateTest, OperationsGetTheirOwnArgumentOrTheEvents) {
  const Template& bells = make("bells", R"({
    "components": { "Bell": { "rung": "Second:Bell.RingTimes" } },
    "children": [ { "name": "Second", "components": { "Bell": {} } } ]
  })");
  Bell& bell = bells.copy(engine.scene()).require<Bell>();
  bell.ring();
  bell.ring();
  EXPECT_EQ(bell.object().child("Second")->require<Bell>().times, 3);
}

TEST_F(TemplateTest, EveryUnknownNameIsReportedWithTemplateAndObject) {
  const Template& source = make("odd", R"({
    "name": "Odd", "colour": "red",
    "components": {
      "Gong": {},
      "Bell": { "tune": "x", "tone": 5 },
      "Rope": { "pulled": ":Bell.Break", "bell": "Nowhere:Bell" }
    }
  })");
  const std::vector<std::string> expected{
      "odd: Odd: colour: objects have no such setting",
      "odd: Odd: there is no component class Gong",
      "odd: Odd: Bell has no field tune",
      "odd: Odd: Bell tone: the value is not a text",
      "odd: Odd: Rope pulled: Bell has no operation Break",
      "odd: Odd: Rope bell: there is no object Nowhere",
  };
  EXPECT_EQ(source.check(engine.scene()), expected);
  EXPECT_EQ(source.copy(engine.scene()).require<Bell>().tone, "deep") << "the rest of it still works";
}

}  // namespace
}  // namespace quav
