#include "engine/assets/assets.h"
#include "engine/assets/plain_assets.h"
#include "foundation/foundation_test.h"
#include "foundation/singletons/resource_cleanup.h"
#include "foundation/singletons/smart_routine.h"
#include "foundation/singletons/static_updater.h"

namespace quav {
namespace {

class RoutinesTest : public FoundationTest {
 public:
  std::string calls;
};

TEST_F(RoutinesTest, UpdatersMayComeAndGoWhileTheyAreCalled) {
  StaticUpdater::Add("once", [&] {
    calls += "1";
    StaticUpdater::Remove("once");
    StaticUpdater::Add("late", [&] { calls += "4"; });
  });
  StaticUpdater::Add("second", [&] { calls += "2"; });
  StaticUpdater::Add("third", [&] { calls += "3"; });
  frames(1);
  EXPECT_EQ(calls, "134");  // the second moved into the free place, and waits
  engine->scene().clear();
  frames(1);
  EXPECT_EQ(calls, "134234");
}

TEST_F(RoutinesTest, ASmartRoutineRunsOneAtATime) {
  struct Host : Component {};
  Host& host = engine->scene().create("host").add<Host>();
  const auto say = [](std::string& calls, std::string text) -> Routine<> {
    calls += text;
    co_await nextFrame();
    calls += text;
  };
  SmartRoutine routine(&host);
  routine.Start(say(calls, "a"));
  routine.Start(say(calls, "b"));
  EXPECT_EQ(calls, "a");
  routine.Restart(say(calls, "c"));
  frames(1);
  EXPECT_EQ(calls, "acc");
  EXPECT_FALSE(routine.IsRunning());
  routine.Start(say(calls, "d"));
  EXPECT_TRUE(routine.IsRunning());
  host.object().setActive(false);
  EXPECT_FALSE(routine.IsRunning());
}

TEST_F(RoutinesTest, CleaningUpWaitsAWhileAndHappensOnce) {
  restart("island", {{"text", "palms"}}, "bytes");
  const std::weak_ptr<BytesAsset> unused = engine->assets().find<BytesAsset>("island/text");
  const auto cleanup = ResourceCleanup::Instance();
  cleanup->cleanup();
  frames(14, 1);
  cleanup->cleanup();
  EXPECT_FALSE(unused.expired());
  frames(20, 1);
  EXPECT_TRUE(unused.expired());
  EXPECT_EQ(std::ranges::count(log, "Cleanup Resources"), 1);
}

}  // namespace
}  // namespace quav
