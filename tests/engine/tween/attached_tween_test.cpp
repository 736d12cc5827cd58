/*
 * Plays tweens that sit on scene objects as components and checks, frame by frame, the value they
 * write and when they report their end. The fixture holds an engine, one object and a position
 * tween towards x = 4; a test changes its options, plays it and advances the engine in quarter
 * seconds. One way takes four frames, so x moves by one a frame unless a test sets other ends. The
 * last test builds the tweens from a template table instead and follows one report into a bound
 * operation.
 */
#include "engine/tween/attached_tween.h"

#include "engine/engine.h"
#include "engine/graphics/renderers/sprite_renderer.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "engine/tween/tween_types.h"
#include "engine/ui/widget.h"

namespace quav {
namespace {

class AttachedTweenTest : public testing::Test {
 public:
  AttachedTweenTest() {
    // An enabled tween starts by itself in the next frame, as the colour tweens further down do.
    // Switched off, it waits for the play call of the test.
    tween.setEnabled(false);
    tween.to = {4, 0, 0};
  }

  // Must stay the first member: object and tween are references into its scene and are initialised
  // in the order written.
  Engine engine;
  SceneObject& object = engine.scene().create("window");
  TweenPosition& tween = object.add<TweenPosition>();
  Tracked listener;
  int finished = 0;

  void frames(int count) {
    // A quarter has an exact binary form, so sums of frames carry no rounding error and positions
    // can be compared with EXPECT_EQ.
    for (int i = 0; i < count; ++i) engine.frame(0.25);
  }
  float x() const { return object.transform().position().x; }
  void listen() {
    tween.onFinished.subscribe(&listener, [this] { ++finished; });
  }
};

TEST_F(AttachedTweenTest, PlaysBothWaysFromWhereItStands) {
  listen();
  tween.playForward();
  frames(2);
  EXPECT_EQ(x(), 2);
  // Turning midway continues from x = 2 and is no arrival: 1, then 0, and the report comes with
  // the 0.
  tween.playBackward();
  frames(1);
  EXPECT_EQ(x(), 1);
  EXPECT_EQ(finished, 0);
  EXPECT_TRUE(tween.enabled());
  frames(1);
  EXPECT_EQ(x(), 0);
  EXPECT_EQ(finished, 1);
  EXPECT_FALSE(tween.enabled());
  // Having switched itself off at the end, the tween doesn't report again however many frames
  // follow.
  frames(5);
  EXPECT_EQ(finished, 1);

  tween.playForward();
  frames(4);
  EXPECT_EQ(x(), 4);
  EXPECT_EQ(finished, 2);
}

TEST_F(AttachedTweenTest, ReportsAnEndAlreadyReachedInALaterFrame) {
  listen();
  for (const bool forward : {false, true}) {
    finished = 0;
    // The factor already stands at the end it is played towards. The report is still owed, but
    // comes with the next frame and not from inside play(), so a caller may subscribe or go on
    // first.
    tween.setFactor(forward ? 1 : 0);
    tween.play(forward);
    EXPECT_EQ(finished, 0);
    frames(1);
    EXPECT_EQ(finished, 1);
  }

  // Played while a frame runs, it waits for the next one.
  struct Closer : Component {
    Ref<AttachedTween> tween;
    void OnStarted() override { tween->playForward(); }
  };
  finished = 0;
  // The loop above ended with the factor at 1, so playing forward has no way to go. OnStarted runs
  // within the first frame, after the reference is assigned, and the report follows in the second.
  engine.scene().create("closer").add<Closer>().tween = tween;
  frames(1);
  EXPECT_EQ(finished, 0);
  frames(1);
  EXPECT_EQ(finished, 1);
}

TEST_F(AttachedTweenTest, OnlyTheLastPlayReports) {
  std::vector<double> arrivals;
  tween.onFinished.subscribe(&listener, [&] { arrivals.push_back(tween.factor()); });
  // At factor 0 playing backward has arrived already and would owe a report. Playing forward
  // before the next frame cancels that, so the one factor heard is 1.
  tween.playBackward();
  tween.playForward();
  frames(8);
  EXPECT_EQ(arrivals, std::vector<double>{1});
}

TEST_F(AttachedTweenTest, AOneShotSubscriberSurvivesARestartAndHearsOneArrival) {
  int once = 0;
  tween.onFinishedOnce.subscribe(&listener, [&] { ++once; });
  tween.playForward();
  frames(3);
  // Three of four frames are played, then x returns to 0 and three more again fall short. The
  // subscriber stays through the reset and is called in the fourth frame of the second run.
  tween.resetToStart();
  EXPECT_EQ(x(), 0);
  tween.playForward();
  frames(3);
  EXPECT_EQ(once, 0);
  frames(1);
  EXPECT_EQ(once, 1);
  // This run arrives as well, but the subscription was used up by the first arrival.
  tween.playBackward();
  frames(8);
  EXPECT_EQ(once, 1);
}

TEST_F(AttachedTweenTest, CanBePlayedAgainByWhoeverHearsOfItsEnd) {
  // The callback plays the tween from within its own report. Were the tween to switch itself off
  // after calling its subscribers, this new run would be lost.
  tween.onFinishedOnce.subscribe(&listener, [&] { tween.playBackward(); });
  tween.playForward();
  frames(4);
  EXPECT_EQ(x(), 4);
  frames(2);
  EXPECT_EQ(x(), 2);
}

TEST_F(AttachedTweenTest, WaitsItsDelayAndFollowsMovedEnds) {
  tween.delay = 0.5;
  tween.style = PlayStyle::loop;
  object.transform().setPosition({9, 0, 0});
  tween.playForward();
  frames(1);
  EXPECT_EQ(x(), 9);
  // After three frames, 0.75 s, the delay of 0.5 is over and a quarter of the way is done: x = 1.
  // Until then the object stays at 9 and is not put at the start.
  frames(2);
  EXPECT_EQ(x(), 1);
  tween.from = {100, 0, 0};
  tween.to = {200, 0, 0};
  // The ends are read anew in each frame: the factor is 0.5 now, which gives 150 between 100 and
  // 200. Three more frames make 1.25, a quarter into the second round, so 125.
  frames(1);
  EXPECT_EQ(x(), 150);
  frames(3);
  EXPECT_EQ(x(), 125) << "the second round begins without a delay";
}

TEST_F(AttachedTweenTest, GoesToAndFroWithoutAnEnd) {
  listen();
  tween.style = PlayStyle::pingPong;
  tween.playForward();
  std::vector<float> seen;
  for (int i = 0; i < 9; ++i) frames(1), seen.push_back(x());
  // Turning takes no frame of its own: 4 and 0 are each seen once, and neither counts as an end.
  EXPECT_EQ(seen, (std::vector<float>{1, 2, 3, 4, 3, 2, 1, 0, 1}));
  EXPECT_EQ(finished, 0);
}

TEST_F(AttachedTweenTest, ColoursSpritesInTheWorld) {
  const auto& sprite = object.add<SpriteRenderer>();
  TweenColor& color = object.add<TweenColor>();
  color.from = {0, 0, 0, 1};
  color.to = {2, 1, 1, 0};
  frames(2);
  // Halfway from 0 to 2 is 1, so red isn't limited to 1 before it is blended; alpha falls from 1
  // to 0.5.
  EXPECT_EQ(sprite.color, (Color{1, 0.5f, 0.5f, 0.5f}));
  // Both kinds write the same sprite colour. With this one off, the alpha tween changes the fourth
  // channel and leaves the other three as they were.
  color.setEnabled(false);
  TweenAlpha& alpha = object.add<TweenAlpha>();
  alpha.to = 1;
  frames(1);
  EXPECT_EQ(sprite.color, (Color{1, 0.5f, 0.5f, 0.25f}));
}

TEST(TweenTypesTest, TemplatesSetEveryKindAndBindItsEnd) {
  struct Files : ContentContext {
    // The template names no asset, so a lookup would be a mistake and fails loudly.
    std::shared_ptr<Asset> asset(const std::string& path, const Type&) override { throw NotFoundError(path); }
  } files;
  struct Notice : Component {
    static void describe(TypeBuilder<Notice>& type) {
      type.base<Component>();
      // The name given here is the one that onFinished in the table refers to, not the name of the
      // method.
      type.operation("TweenComplete", &Notice::complete);
    }
    void complete() { ++completed; }
    int completed = 0;
  };
  Engine engine;
  ComponentTypes types;
  // Component names in the table are looked up in these types, so they are registered before the
  // template is made.
  registerTweenTypes(types);
  types.add<Widget>();
  types.add<Notice>();

  const auto ends = [](Value from, Value to) {
    Table table;
    // With 0.5 s and a straight curve, one frame of 0.25 shows the middle of every pair and the
    // second frame the end.
    table["from"] = from, table["to"] = to, table["duration"] = 0.5, table["curve"] = "linear";
    return table;
  };
  Table components, tree;
  components["Widget"] = Table();
  components["Notice"] = Table();
  components["TweenPosition"] = ends(List{0, 0, 0}, List{2, 4, 6});
  components["TweenScale"] = ends(List{1, 1, 1}, List{3, 3, 3});
  components["TweenRotation"] = ends(List{0, 0, 0}, List{0, 0, 60});
  components["TweenColor"] = ends(List{1, 1, 1}, List{0, 0, 0});
  components["TweenAlpha"] = ends(0, 1);
  components["TweenSize"] = ends(List{10, 20}, List{30, 60});
  components["TweenSize"].table()["onFinished"] = ".:Notice.TweenComplete";
  tree["name"] = "notice";
  tree["components"] = components;
  const Template notice("notice", tree, types, files);
  EXPECT_EQ(notice.check(engine.scene()), std::vector<std::string>());

  SceneObject& object = notice.copy(engine.scene());
  engine.frame(0.25);
  const Widget& widget = object.require<Widget>();
  EXPECT_EQ(object.transform().position(), Vec3(1, 2, 3));
  EXPECT_EQ(object.transform().scale(), Vec3(2, 2, 2));
  EXPECT_NEAR(object.transform().angles().z, 30, 1e-3);
  EXPECT_EQ(widget.color(), (Color{0.5, 0.5, 0.5, 0.5}));
  EXPECT_EQ(widget.size(), IVec2(20, 40));
  // Halfway nothing is reported; the next frame reaches the end and calls the bound operation
  // once.
  EXPECT_EQ(object.require<Notice>().completed, 0);
  engine.frame(0.25);
  EXPECT_EQ(object.require<Notice>().completed, 1);
}

}  // namespace
}  // namespace quav
