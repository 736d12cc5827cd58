#include "engine/scene/routine.h"

#include "engine/engine.h"
#include "engine/scene/scene.h"

namespace quav {
namespace {

struct Host : Component {};

class RoutineTest : public testing::Test {
 public:
  Engine engine;
  Host& host = engine.scene().create("host").add<Host>();
  std::string steps;

  Routine<> say(std::string text) {
    steps += text;
    co_return;
  }
  Routine<int> answerLater(int value) {
    co_await nextFrame();
    steps += "a";
    co_return value;
  }
  Routine<> failLater() {
    co_await nextFrame();
    throw RangeError("broken");
  }
};

TEST_F(RoutineTest, RunsAtOnceToItsFirstWait) {
  auto handle = host.startRoutine([](std::string& steps) -> Routine<> {
    steps += "1";
    co_await nextFrame();
    steps += "2";
  }(steps));
  EXPECT_EQ(steps, "1");
  EXPECT_TRUE(handle.running());
  engine.frame(0.1);
  EXPECT_EQ(steps, "12");
  EXPECT_FALSE(handle.running());
}

TEST_F(RoutineTest, WaitsForSecondsConditionsAndTheEndOfTheFrame) {
  bool open = false;
  host.startRoutine([](std::string& steps, bool& open) -> Routine<> {
    co_await seconds(0);
    steps += "zero ";
    co_await seconds(0.25);
    steps += "quarter ";
    co_await until([&open] { return open; });
    steps += "open ";
    co_await endOfFrame();
    steps += "end";
  }(steps, open));
  EXPECT_EQ(steps, "");
  engine.frame(0.1);
  EXPECT_EQ(steps, "zero ");
  engine.frame(0.1);
  engine.frame(0.1);
  EXPECT_EQ(steps, "zero ");
  engine.frame(0.1);
  EXPECT_EQ(steps, "zero quarter ");
  engine.frame(0.1);
  open = true;
  engine.frame(0.1);
  EXPECT_EQ(steps, "zero quarter open end");
}

TEST_F(RoutineTest, AnAwaitedRoutineGivesItsResultInTheFrameInWhichItEnds) {
  host.startRoutine([](RoutineTest& test) -> Routine<> {
    co_await test.say("s");
    const int value = co_await test.answerLater(42);
    test.steps += std::to_string(value);
  }(*this));
  engine.frame(0.1);
  EXPECT_EQ(steps, "sa42");
}

TEST_F(RoutineTest, AnErrorArrivesWhereItIsAwaited) {
  host.startRoutine([](RoutineTest& test) -> Routine<> {
    try {
      co_await test.failLater();
    } catch (const RangeError& error) {
      test.steps += error.what();
    }
    const RoutineHandle started = test.host.startRoutine(test.failLater());
    try {
      co_await started;
    } catch (const RangeError&) {
      test.steps += " twice";
    }
  }(*this));
  for (int i = 0; i < 4; ++i) engine.frame(0.1);
  EXPECT_EQ(steps, "broken twice");
}

struct Starter : Component {
  std::function<void()> onFrame;
  void OnFrame() override {
    if (const auto call = std::exchange(onFrame, nullptr)) call();
  }
};

TEST_F(RoutineTest, WaitsCountFromTheFrameInWhichTheyBegin) {
  Starter& starter = host.object().add<Starter>();
  starter.onFrame = [&] {
    host.startRoutine([](std::string& steps) -> Routine<> {
      co_await nextFrame();
      steps += "next ";
    }(steps));
    host.startRoutine([](std::string& steps) -> Routine<> {
      co_await seconds(0.15);
      steps += "later ";
    }(steps));
  };
  engine.frame(5);  // a long one, such as after a load
  EXPECT_EQ(steps, "");
  engine.frame(0.1);
  EXPECT_EQ(steps, "next ");
  engine.frame(0.1);
  EXPECT_EQ(steps, "next later ");
}

struct Farewell {
  std::string& steps;
  ~Farewell() { steps += "gone"; }
};

TEST_F(RoutineTest, StoppingEndsWhatItWaitsFor) {
  auto inner = [](std::string& steps) -> Routine<> {
    const Farewell farewell{steps};
    co_await seconds(100);
  };
  auto outer = [](auto inner, std::string& steps) -> Routine<> { co_await inner(steps); };
  auto handle = host.startRoutine(outer(inner, steps));
  handle.stop();
  EXPECT_EQ(steps, "gone");
  EXPECT_FALSE(handle.running());
}

TEST_F(RoutineTest, EndsWithItsOwnersObjectAndDoesNotStartOnAHiddenOne) {
  const auto wait = [](std::string& steps) -> Routine<> {
    const Farewell farewell{steps};
    co_await seconds(100);
  };
  host.startRoutine(wait(steps));
  host.setEnabled(false);
  engine.frame(0.1);
  EXPECT_EQ(steps, "") << "a disabled component keeps its routines";
  host.object().setActive(false);
  EXPECT_EQ(steps, "gone");
  EXPECT_FALSE(host.startRoutine(wait(steps)).running());
  EXPECT_EQ(steps, "gone");

  host.object().setActive(true);
  host.startRoutine(wait(steps));
  host.object().destroy();
  engine.frame(0.1);
  EXPECT_EQ(steps, "gonegone");
}

struct Stubborn : Component {
  std::string* steps = nullptr;
  Routine<> haunt() {
    const Farewell farewell{*steps};
    while (true) co_await nextFrame();
  }
  void OnDestroyed() override { startRoutine(haunt()); }
};

TEST_F(RoutineTest, NoneOutlivesItsComponent) {
  Stubborn& stubborn = host.object().add<Stubborn>();
  stubborn.steps = &steps;
  stubborn.destroy();
  engine.frame(0.1);
  EXPECT_EQ(steps, "gone");
  engine.frame(0.1);
  EXPECT_EQ(engine.routines().count(), 0u);
}

TEST_F(RoutineTest, MayEndItselfWhileItRunsOrIsAsked) {
  host.startRoutine([](RoutineTest& test) -> Routine<> {
    const Farewell farewell{test.steps};
    co_await nextFrame();
    test.host.stopRoutines();
    test.steps += "on ";  // up to its next wait
    co_await nextFrame();
    test.steps += "never";
  }(*this));
  engine.frame(0.1);
  EXPECT_EQ(steps, "on gone");

  host.startRoutine([](RoutineTest& test) -> Routine<> {
    const Farewell farewell{test.steps};
    co_await until([&test] {
      test.host.stopRoutines();
      return true;
    });
    test.steps += "never";
  }(*this));
  engine.frame(0.1);
  engine.frame(0.1);
  EXPECT_EQ(steps, "on gonegone");
  EXPECT_EQ(engine.routines().count(), 0u);
}

TEST(WorkBudget, LetsALongJobGoOnInTheNextFrame) {
  int done = 0;
  const auto work = [&](WorkBudget::Clock::duration time) -> Routine<> {
    WorkBudget budget(time);
    for (int i = 0; i < 3; ++i) {
      ++done;
      co_await budget;
    }
  };
  {
    Engine engine;
    engine.routines().start(work(std::chrono::hours(1)));
    EXPECT_EQ(done, 3) << "in one go";
    engine.routines().start(work({}));
    EXPECT_EQ(done, 4);
    engine.frame(0.1);
    EXPECT_EQ(done, 5) << "one a frame";
  }
  Engine simulated({.simulatedSince = 0});
  simulated.routines().start(work({}));
  EXPECT_EQ(done, 8) << "the same on every machine";
}

}  // namespace
}  // namespace quav
