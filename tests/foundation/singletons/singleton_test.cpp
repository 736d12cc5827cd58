#include "engine/assets/plain_assets.h"
#include "foundation/foundation_test.h"
#include "foundation/singletons/global_scripts.h"

namespace quav {
namespace {

struct Manager : SingletonBehaviour<Manager> {};

class SingletonTest : public FoundationTest {
 public:
  Scene& scene() { return engine->scene(); }
};

TEST_F(SingletonTest, IsMadeOnFirstUseAndOutlivesTheScene) {
  EXPECT_FALSE(Manager::Exists());
  const Ref<Manager> manager = Manager::Instance();
  ASSERT_EQ(log.size(), 1);
  EXPECT_TRUE(log[0].starts_with("KQ.Singleton: [SingletonBehavior] An instance of ")) << log[0];
  EXPECT_EQ(manager->object().name(), "(singleton) " + typeOf<Manager>().fullName());
  scene().clear();
  EXPECT_EQ(Manager::Instance(), manager);
  EXPECT_TRUE(Manager::Exists());
  EXPECT_EQ(log.size(), 1);
}

TEST_F(SingletonTest, TakesTheOneInTheScene) {
  auto& placed = scene().create("placed").add<Manager>();
  EXPECT_EQ(Manager::Instance().get(), &placed);
  EXPECT_EQ(placed.object().name(), "(singleton) " + typeOf<Manager>().fullName());
  EXPECT_TRUE(placed.object().isKept());
}

TEST_F(SingletonTest, OfSeveralTheFirstCountsAndTheOthersAreLeftAlone) {
  auto& first = scene().create("first").add<Manager>();
  auto& second = scene().create("second").add<Manager>();
  EXPECT_EQ(Manager::Instance().get(), &first);
  EXPECT_EQ(first.object().name(), "first");
  ASSERT_EQ(log.size(), 1);
  EXPECT_TRUE(log[0].ends_with("Reopenning the scene might fix it.: Manager")) << log[0];
  second.object().destroyNow();
  EXPECT_EQ(Manager::Instance().get(), &first);
}

TEST_F(SingletonTest, IsNotMadeAgainWhileTheProgramEnds) {
  Manager::Instance()->object().destroyNow();
  log.clear();
  EXPECT_FALSE(Manager::Instance());
  EXPECT_FALSE(Manager::Exists());
  ASSERT_EQ(log.size(), 1);
  EXPECT_TRUE(
      log[0].ends_with("already destroyed on application quit. Won't create again - returning null."));
  // One that a later scene brings along is taken all the same.
  auto& placed = scene().create("placed").add<Manager>();
  EXPECT_EQ(Manager::Instance().get(), &placed);
  restart();
  EXPECT_TRUE(Manager::Instance());
}

TEST_F(SingletonTest, GlobalScriptsFindByKindAndName) {
  const auto words = std::make_shared<BytesAsset>(bytesOf("words"));
  const auto scripts = GlobalScripts::Instance();
  scripts->references.add("data", std::make_shared<DataAsset>(Value(1)));
  scripts->references.add("words", words);
  EXPECT_EQ(scripts->Get<BytesAsset>(), words);
  EXPECT_EQ(scripts->GetAs<BytesAsset>("words"), words);
  EXPECT_EQ(scripts->GetAs<BytesAsset>("data"), nullptr);
  EXPECT_EQ(scripts->GetAs<BytesAsset>("nothing"), nullptr);
}

}  // namespace
}  // namespace quav
