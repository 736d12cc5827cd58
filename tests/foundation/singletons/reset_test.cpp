#include "foundation/foundation_test.h"
#include "foundation/singletons/reset_helper.h"
#include "foundation/singletons/singleton_behaviour.h"

namespace quav {
namespace {

struct Sound : SingletonBehaviour<Sound> {};
// Asks for another one when it goes, as many do.
struct Music : SingletonBehaviour<Music> {
  void OnDestroyed() override {
    Sound::Instance();
    SingletonBehaviour::OnDestroyed();
  }
};

struct Resettable : IResettable {
  explicit Resettable(std::function<void()> call) : call(std::move(call)) { ResetHelper::Register(*this); }
  void OnReset() override { call(); }
  std::function<void()> call;
};

class ResetTest : public FoundationTest {
 public:
  ResetTest() {
    for (const std::string name : {"Empty", "MainGame"}) {
      BundleWriter writer(name);
      writer.add(name + "/scene", "template", bytesOf("{\"name\": \"" + name + "\"}"));
      writeFile(folder / "content" / (name + ".bundle"), writer.write());
    }
    restart();
  }
  void reset(std::function<void()> completed = {}) {
    ResetHelper::Reset("Empty", "MainGame", std::move(completed));
  }
};

TEST_F(ResetTest, ClearsEverythingAndStartsTheNextScene) {
  const auto music = Music::Instance();
  const auto sound = Sound::Instance();
  engine->scene().create("old");
  log.clear();
  int completed = 0;
  reset([&] {
    EXPECT_TRUE(engine->scene().find("MainGame"));
    ++completed;
  });
  reset([&] { ADD_FAILURE() << "the second reset is refused"; });
  frames(20);
  EXPECT_EQ(completed, 1);
  EXPECT_FALSE(ResetHelper::IsResetting());
  EXPECT_FALSE(engine->scene().find("old"));
  EXPECT_FALSE(music || sound);
  EXPECT_TRUE(Music::Instance());
  EXPECT_TRUE(Sound::Instance());

  std::erase_if(log, [](const std::string& line) { return line.starts_with("KQ.Singleton"); });
  EXPECT_EQ(log, (std::vector<std::string>{"Reset is being called more than once",
                                           "KQ.Reset: [RESET HELPER] - Scene Is Cleared",
                                           "KQ.Reset: [RESET HELPER] - Singletons Cleared",
                                           "KQ.Reset: [RESET HELPER] - IResettables Cleared"}));
}

TEST_F(ResetTest, CallsAllWhoRegisteredOnceInOrder) {
  std::string calls;
  std::unique_ptr<Resettable> late;
  Resettable first([&] {
    calls += "1";
    late = std::make_unique<Resettable>([&] { calls += "3"; });
    throw Error("the others are called all the same");
  });
  {
    Resettable gone([&] { calls += "gone"; });
  }
  Resettable second([&] { calls += "2"; });
  reset();
  frames(20);
  EXPECT_EQ(calls, "123");
  reset();
  frames(20);
  EXPECT_EQ(calls, "123");
}

TEST_F(ResetTest, GoesOnToItsEndWithoutTheScenes) {
  engine->scene().create("old");
  ResetHelper::Reset("Nowhere", "NowhereElse");
  frames(20);
  EXPECT_FALSE(engine->scene().find("old"));
  EXPECT_FALSE(ResetHelper::IsResetting());
}

}  // namespace
}  // namespace quav
