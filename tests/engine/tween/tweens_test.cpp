/*
 * Runs the tweens that the engine itself keeps, without a component: curves by name or keys, moves
 * to a value or between two, shakes and punches. A test starts one with its options, advances
 * engine.frame() in fixed steps and compares the written value with what the elapsed share of the
 * duration should give. A tween belongs to a scene object and ends with it, while its TweenHandle
 * can outlive both and still be asked or restarted. Callbacks note what they hear in local
 * variables, so order and number of calls are checked too.
 */
#include "engine/tween/tweens.h"
#include "base/enum_names.h"

#include <limits>

#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"

namespace quav {
namespace {

class TweensTest : public testing::Test {
 public:
  // Comes first because tweens and object are references taken from it.
  Engine engine;
  Tweens& tweens = engine.tweens();
  SceneObject& object = engine.scene().create("card");

  void frames(int count) {
    for (int i = 0; i < count; ++i) engine.frame(0.25);
  }
  float x() const { return object.transform().position().x; }
  void setX(float x) { object.transform().setPosition({x, 0, 0}); }
};

TEST(CurveTest, EveryEaseGoesFromStartToEndInItsWay) {
  // A quarter and a half are enough to tell the directions apart: quadIn gives 0.25 * 0.25 =
  // 0.0625, quadOut the mirrored 1 - 0.75 * 0.75 = 0.4375, and the InOut kinds pass 0.5 in the
  // middle. Back and elastic leave the range from 0 to 1 on their way.
  const struct {
    Ease ease;
    double quarter, half;
  } cases[] = {
      {Ease::linear, 0.25, 0.5},
      {Ease::sineIn, 0.07612, 0.29289},
      {Ease::sineOut, 0.38268, 0.70711},
      {Ease::sineInOut, 0.14645, 0.5},
      {Ease::quadIn, 0.0625, 0.25},
      {Ease::quadOut, 0.4375, 0.75},
      {Ease::quadInOut, 0.125, 0.5},
      {Ease::cubicIn, 0.015625, 0.125},
      {Ease::cubicOut, 0.578125, 0.875},
      {Ease::cubicInOut, 0.0625, 0.5},
      {Ease::backIn, -0.06414, -0.0877},
      {Ease::backOut, 0.81741, 1.0877},
      {Ease::backInOut, -0.04385, 0.5},
      {Ease::elasticIn, -0.00552, -0.01563},
      {Ease::elasticOut, 0.91161, 1.01563},
      {Ease::elasticInOut, -0.00781, 0.5},
      {Ease::bounceIn, 0.02734, 0.23438},
      {Ease::bounceOut, 0.47266, 0.76563},
      {Ease::bounceInOut, 0.11719, 0.5},
  };
  // An ease added to the enum without a row here fails this line instead of going untested.
  EXPECT_EQ(std::size(cases), enumNames(Ease{}).size());
  for (const auto& [ease, quarter, half] : cases) {
    SCOPED_TRACE(nameOf(ease));
    const Curve curve = ease;
    EXPECT_EQ(curve.at(0), 0);
    EXPECT_EQ(curve.at(1), 1);
    EXPECT_NEAR(curve.at(0.25), quarter, 1e-5);
    EXPECT_NEAR(curve.at(0.5), half, 1e-5);
    // An exact 1 at the end could hide a formula that stops short of it, so the value just before
    // is checked as well.
    EXPECT_NEAR(curve.at(0.9999), 1, 0.01) << "it jumps at the end";
  }
}

TEST(CurveTest, IsAuthoredByNameOrKeys) {
  FieldContext context;
  Curve curve;
  FieldTraits<Curve>::read(curve, "quadOut", context);
  EXPECT_EQ(curve.at(0.5), 0.75);
  EXPECT_EQ(FieldTraits<Curve>::write(curve, context).text(), "quadOut");

  FieldTraits<Curve>::read(curve, List{List{0, 0}, List{0.5, 2}, List{1, 1}}, context);
  // Keys are pairs of time and value, joined by straight lines: 0.25 is halfway from 0 to 2, 0.75
  // halfway from 2 down to 1. Before the first and after the last key the curve holds their
  // values.
  EXPECT_EQ(curve.at(-1), 0);
  EXPECT_EQ(curve.at(0.25), 1);
  EXPECT_EQ(curve.at(0.75), 1.5);
  EXPECT_EQ(curve.at(2), 1);

  // Flat at both ends: the smooth step.
  FieldTraits<Curve>::read(curve, List{List{0, 0, 0, 0}, List{1, 1, 0, 0}}, context);
  // The third and fourth numbers of a key are slopes. With both flat the curve is 3t² - 2t³, at
  // 0.25 that is 0.1875 - 0.03125.
  EXPECT_DOUBLE_EQ(curve.at(0.25), 0.15625);
  // Writing and reading again must keep the slopes; without them the line would be straight and
  // give 0.25.
  FieldTraits<Curve>::read(curve, FieldTraits<Curve>::write(curve, context), context);
  EXPECT_DOUBLE_EQ(curve.at(0.25), 0.15625);

  // Refused are an unknown name, a curve without keys, times that run backwards and a key without
  // a value.
  for (const Value& bad :
       {Value("fast"), Value(List{}), Value(List{List{1, 0}, List{0, 1}}), Value(List{List{1}})}) {
    EXPECT_THROW(FieldTraits<Curve>::read(curve, bad, context), Error);
  }
}

TEST_F(TweensTest, MovesFromWhereTheTargetIsAfterTheDelay) {
  std::string heard;
  tweens.to(positionOf(object), {10, 0, 0},
            {.duration = 1,
             .delay = 0.5,
             .onStarted = [&] { heard += "s"; },
             .onUpdated = [&] { heard += "u"; },
             .onCompleted = [&] { heard += "c"; }});
  frames(1);
  EXPECT_EQ(heard, "");
  // The start is read when the delay ends, not when the tween is made. At 0.5 s it takes 6 as its
  // start, and half a second later it is midway to 10, at 8.
  setX(6);  // moved by somebody else while the delay runs
  frames(1);
  EXPECT_EQ(x(), 6);
  frames(2);
  EXPECT_EQ(x(), 8);
  EXPECT_EQ(heard, "suuu");
  frames(3);
  EXPECT_EQ(x(), 10);
  // Five updates come with the shares 0, 0.25, 0.5, 0.75 and 1, the last right before the
  // completion. The sixth frame after the delay began to run out adds nothing.
  EXPECT_EQ(heard, "suuuuuc");
}

TEST_F(TweensTest, CountsBigNumbersToTheLastDigitAndSaturates) {
  constexpr std::int64_t big = 9007199254740993;  // no double holds it
  std::vector<std::int64_t> seen;
  // A step is one per frame. Counted in doubles, which here are two apart, the odd values would be
  // lost.
  tweens.between(object, big - 4, big, [&](std::int64_t value) { seen.push_back(value); }, {.duration = 1});
  frames(4);
  EXPECT_EQ(seen, (std::vector<std::int64_t>{big - 3, big - 2, big - 1, big}));

  using Limits = std::numeric_limits<std::int64_t>;
  // The distance between these limits doesn't fit into 64 signed bits itself, and shares beyond 0
  // to 1 lead further out. The result stops at the nearest limit instead of wrapping round.
  EXPECT_EQ(interpolate(Limits::min(), Limits::max(), 1.5), Limits::max());
  EXPECT_EQ(interpolate(Limits::min(), Limits::max(), -1e30), Limits::min());
  EXPECT_EQ(interpolate(Limits::max(), std::int64_t{0}, -0.5), Limits::max());
}

TEST_F(TweensTest, MovesColoursPastFullAndAlphaOfWidgets) {
  Widget& widget = object.add<Widget>();
  tweens.to(alphaOf(widget), 0, {.duration = 1});
  Color color;
  tweens.between(object, Color{1, 1, 1, 1}, Color{-1, 3, 1, 1}, [&](Color now) { color = now; },
                 {.duration = 1});
  frames(2);
  EXPECT_EQ(widget.alpha(), 0.5f);
  // Channels are blended without a limit: red goes from 1 to -1 and is 0 midway, green goes from 1
  // to 3 and is 2.
  EXPECT_EQ(color, (Color{0, 2, 1, 1}));
}

TEST_F(TweensTest, ShowsItsStartInTheFrameInWhichItIsStarted) {
  // The posted call runs within the frame. A tween begun there shows its start value 2 at once and
  // counts its time from the next frame, unlike one begun between frames, which moves in the
  // first.
  engine.post(
      [&] { tweens.between(object, 2, 4, [&](int value) { setX(float(value)); }, {.duration = 0.5}); });
  frames(1);
  EXPECT_EQ(x(), 2);
  frames(1);
  EXPECT_EQ(x(), 3);
}

TEST_F(TweensTest, RepeatsInRounds) {
  // A round takes two frames. A loop shows 0 where a round ends and the next begins, and 2 at the
  // end of the last; for pingPong one way is a round, so two rounds end at 0. Without a number of
  // rounds it goes on for good.
  const struct {
    TweenOptions options;
    std::vector<float> places;
  } cases[] = {
      {{.duration = 0.5, .style = PlayStyle::loop, .rounds = 2}, {1, 0, 1, 2, 2}},
      {{.duration = 0.5, .style = PlayStyle::pingPong, .rounds = 2}, {1, 2, 1, 0, 0}},
      {{.duration = 0.5, .style = PlayStyle::pingPong}, {1, 2, 1, 0, 1}},
  };
  for (const auto& [options, places] : cases) {
    setX(0);
    TweenHandle tween = tweens.to(positionOf(object), {2, 0, 0}, options);
    std::vector<float> seen;
    for (std::size_t i = 0; i < places.size(); ++i) frames(1), seen.push_back(x());
    EXPECT_EQ(seen, places);
    EXPECT_EQ(tween.running(), options.rounds == 0);
    // Stops the endless case; it would go on writing the position otherwise.
    tween.kill();
  }
}

TEST_F(TweensTest, EndsWhereItIsOrAtItsEndAndCanBeginAgain) {
  int completed = 0;
  const TweenOptions options{.duration = 1, .onCompleted = [&] { ++completed; }};
  TweenHandle tween = tweens.to(positionOf(object), {8, 0, 0}, options);
  frames(2);
  tween.kill();
  frames(3);
  EXPECT_EQ(x(), 4);
  EXPECT_EQ(completed, 0);

  // Even a killed tween can start over, from its remembered start 0 and not from the 4 where it
  // was left: a quarter of 8 is 2, while from 4 it would be 5.
  tween.restart();
  frames(1);
  EXPECT_EQ(x(), 2) << "from where it first began";
  // Takes effect inside the call: the end value is written and the callback has run before a frame
  // passes.
  tween.complete();
  EXPECT_EQ(x(), 8);
  EXPECT_EQ(completed, 1);
  EXPECT_FALSE(tween.running());

  setX(0);
  const SceneObject& other = engine.scene().create("other");
  tweens.to(positionOf(object), {8, 0, 0}, options);
  // Owned by another object, so neither completeAll() nor killAll() on the first one touches it.
  // Its 9 seconds outlast the nine frames below.
  TweenHandle untouched = tweens.between(other, 0, 1, [](int) {}, {.duration = 9});
  tweens.completeAll(object);
  EXPECT_EQ(x(), 8);
  EXPECT_EQ(completed, 2);
  tweens.to(positionOf(object), {0, 0, 0}, options);
  tweens.killAll(object);
  frames(9);
  EXPECT_EQ(x(), 8);
  EXPECT_TRUE(untouched.running());
}

TEST_F(TweensTest, EndsSilentlyWithItsOwner) {
  bool completed = false;
  const TweenHandle tween =
      tweens.to(positionOf(object), {8, 0, 0}, {.duration = 1, .onCompleted = [&] { completed = true; }});
  frames(1);
  // The handle stays usable after its owner is gone and says that the tween no longer runs; the
  // completion is not called.
  object.destroy();
  frames(4);
  EXPECT_FALSE(completed);
  EXPECT_FALSE(tween.running());
}

TEST_F(TweensTest, AnErrorInACallbackNeitherStopsItNorItsNeighbours) {
  bool completed = false;
  const auto fail = [] { throw Error("broken on purpose"); };
  // The errors thrown on purpose end in the log. The switch is static, so it must be put back for
  // the tests that follow.
  Log::setPrinted(false);
  tweens.to(positionOf(object), {8, 0, 0},
            {.duration = 0.25, .onUpdated = fail, .onCompleted = [&] { completed = true; }});
  tweens.to(scaleOf(object), {2, 2, 2}, {.duration = 0.25});
  frames(2);
  Log::setPrinted(true);
  EXPECT_TRUE(completed);
  EXPECT_EQ(object.transform().scale().x, 2);
}

TEST_F(TweensTest, MayIgnoreTheTimeScale) {
  double scaled = 0, unscaled = 0, byDefault = 0;
  const auto into = [](double& value) { return [&value](double now) { value = now; }; };
  engine.setTimeScale(0.5);
  tweens.between(object, 0.0, 1, into(scaled), {.duration = 1, .ignoreTimeScale = false});
  tweens.between(object, 0.0, 1, into(unscaled), {.duration = 1, .ignoreTimeScale = true});
  tweens.between(object, 0.0, 1, into(byDefault), {.duration = 1});
  // Two frames are half a second, or a quarter at half speed.
  frames(2);
  EXPECT_EQ(scaled, 0.25);
  EXPECT_EQ(unscaled, 0.5);
  EXPECT_EQ(byDefault, 0.25);
  // A tween without a choice of its own follows this switch even while it runs: the third frame
  // adds a full 0.25 to its 0.25, where scaled time would give 0.375.
  tweens.setIgnoreTimeScale(true);
  frames(1);
  EXPECT_EQ(byDefault, 0.5);
}

TEST_F(TweensTest, ARoutineWaitsForIt) {
  struct Host : Component {};
  std::string steps;
  TweenHandle killed = tweens.to(scaleOf(object), {2, 2, 2}, {.duration = 100});
  // What the routine needs is passed as parameters, because they live in the coroutine. Captures
  // would live in the lambda, a temporary that is gone after this statement while the routine
  // still waits.
  object.add<Host>().startRoutine([](TweensTest& test, TweenHandle& killed, std::string& steps) -> Routine<> {
    const TweenHandle tween = test.tweens.to(positionOf(test.object), {8, 0, 0}, {.duration = 0.5});
    co_await tween;
    steps += "arrived ";
    co_await tween;  // over already
    steps += "still ";
    co_await killed;
    steps += "killed";
  }(*this, killed, steps));
  frames(2);
  EXPECT_EQ(steps, "");
  EXPECT_EQ(x(), 8);
  // The tween arrives in the second frame and the routine goes on in the third. Waiting for one
  // that is over costs no further frame, so both words appear together.
  frames(1);
  EXPECT_EQ(steps, "arrived still ");
  // Killing ends the wait as well, or a routine could hang for good on a tween that somebody else
  // stops.
  killed.kill();
  frames(1);
  EXPECT_EQ(steps, "arrived still killed");
}

TEST_F(TweensTest, ShakesWithinItsStrengthAndComesBack) {
  const auto run = [&](Shake shake) {
    object.transform().setPosition({5, 6, 7});
    tweens.shake(positionOf(object), shake, {.duration = 1});
    std::vector<Vec3> path;
    for (int i = 0; i < 100; ++i) {
      // Kept as the offset from the resting place, before the frame is run, so the first entry is
      // zero.
      path.push_back(object.transform().position() - Vec3(5, 6, 7));
      engine.frame(0.01);
    }
    // A hundred times 0.01 may add up to slightly less than a second; one more frame makes sure of
    // the end.
    engine.frame(0.01);
    EXPECT_EQ(object.transform().position(), Vec3(5, 6, 7));
    return path;
  };
  const auto furthest = [](const std::vector<Vec3>& path, int from, int to) {
    Vec3 most(0);
    // The largest distance for each axis by itself, whatever its sign.
    for (int i = from; i < to; ++i) most = glm::max(most, glm::abs(path[static_cast<std::size_t>(i)]));
    return most;
  };
  const auto fading = run({.strength = {1, 0.5, 0}});
  const Vec3 early = furthest(fading, 0, 30), late = furthest(fading, 80, 100);
  EXPECT_GT(early.x + early.y, 0.5f);
  EXPECT_LE(early.x, 1);
  EXPECT_LE(early.y, 0.5f);
  EXPECT_EQ(early.z, 0);
  EXPECT_LT(glm::length(late), 0.35f);
  // Both runs use one engine, whose random numbers go on from shake to shake.
  EXPECT_NE(run({.strength = {1, 0.5, 0}}), fading) << "two shakes in a row are alike";

  // Without randomness it swings to and fro on one line, ten swings a second.
  const auto line = run({.strength = {1, 0, 0}, .randomness = 0, .fadeOut = false});
  // A swing lasts 0.1 s, ten entries, so these samples sit on the turning points, once at 1 and
  // once at -1. Their product is -1 whichever side comes first; the resting entry 0 is left out.
  for (int i = 1; i < 9; ++i) {
    EXPECT_NEAR(line[static_cast<std::size_t>(10 * i)].x * line[static_cast<std::size_t>(10 * i + 10)].x, -1,
                1e-3);
  }
}

TEST(ShakeTest, IsTheSameInEveryRun) {
  std::vector<Vec3> paths[2];
  // A new engine per path: both draw the same random numbers from the beginning, so a shake can be
  // repeated exactly.
  for (auto& path : paths) {
    Engine engine;
    SceneObject& object = engine.scene().create("camera");
    engine.tweens().shake(positionOf(object), {}, {.duration = 1});
    for (int i = 0; i < 40; ++i) engine.frame(0.03), path.push_back(object.transform().position());
  }
  EXPECT_EQ(paths[0], paths[1]);
}

TEST_F(TweensTest, PunchesForwardThenSwingsBackByItsElasticity) {
  tweens.punch(scaleOf(object), {.strength = {1, 1, 0}, .vibrato = 4, .elasticity = 0.2}, {.duration = 1});
  std::vector<float> seen;
  for (int i = 0; i < 4; ++i) frames(1), seen.push_back(object.transform().scale().x);
  // The swings weaken by a quarter each, and those backwards are multiplied by the elasticity: 1 +
  // 1, then 1 - 0.75 * 0.2, then 1 + 0.5, and the start value at the end.
  const std::vector<float> expected{2, 0.85f, 1.5f, 1};
  for (std::size_t i = 0; i < seen.size(); ++i) EXPECT_NEAR(seen[i], expected[i], 1e-5) << i;
}

}  // namespace
}  // namespace quav
