#include "engine/scene/scene.h"

#if __has_feature(address_sanitizer)
#include <sanitizer/asan_interface.h>
#endif

#include "base/log.h"
#include "engine/engine.h"

namespace quav {
namespace {

std::string diary;  // what happened, in order

struct Teller : Component {
  std::string name = "t";
  void tell(const char* moment) { diary += name + moment + " "; }
  void OnCreated() override { tell(".created"); }
  void OnActivated() override { tell(".on"); }
  void OnStarted() override { tell(".started"); }
  void OnFrame() override { tell(".frame"); }
  void OnLateFrame() override { tell(".late"); }
  void OnDeactivated() override { tell(".off"); }
  void OnDestroyed() override { tell(".destroyed"); }
};

class SceneTest : public testing::Test {
 public:
  SceneTest() { diary.clear(); }
  Engine engine;
  Scene& scene = engine.scene();

  Teller& teller(std::string name, SceneObject* parent = nullptr) {
    auto& made = scene.create(name, parent).add<Teller>();
    made.name = std::move(name);
    return made;
  }
  std::string told() { return std::exchange(diary, ""); }
};

TEST_F(SceneTest, MomentsComeInOrder) {
  teller("a");
  EXPECT_EQ(told(), "t.created t.on ") << "inside the call, before the creator sets fields";
  engine.frame(0.1);
  EXPECT_EQ(told(), "a.started a.frame a.late ");
  engine.frame(0.1);
  EXPECT_EQ(told(), "a.frame a.late ");
}

#if __has_feature(address_sanitizer)
TEST_F(SceneTest, TheSanitizerSeesWhoUsesADestroyedComponent) {
  const Teller& gone = teller("a");
  scene.destroyAll();
  EXPECT_TRUE(__asan_address_is_poisoned(&gone));
}
#endif

TEST_F(SceneTest, AHiddenObjectIsCreatedButStartsOnlyWhenShown) {
  SceneObject& parent = scene.create("parent");
  parent.setActive(false);
  Teller& child = teller("c", &parent);
  EXPECT_EQ(told(), "t.created ");
  engine.frame(0.1);
  EXPECT_EQ(told(), "");
  parent.setActive(true);
  EXPECT_EQ(told(), "c.on ");
  engine.frame(0.1);
  EXPECT_EQ(told(), "c.started c.frame c.late ");
  child.setEnabled(false);
  engine.frame(0.1);
  EXPECT_EQ(told(), "c.off ");
}

TEST_F(SceneTest, DestroyingLeavesTheParentAtOnceAndTheWorldAtTheFramesEnd) {
  SceneObject& parent = scene.create("parent");
  for (const char* name : {"a", "b", "c"}) teller(name, &parent);
  const Ref<SceneObject> first = parent.children()[0];
  int rounds = 0;
  while (!parent.children().empty()) {
    parent.children()[0]->destroy();
    ASSERT_LE(++rounds, 3);
  }
  EXPECT_TRUE(first.alive());
  EXPECT_EQ(first->parent(), &parent) << "running code can still use it";
  EXPECT_EQ(scene.first<Teller>(), nullptr);
  told();
  engine.frame(0.1);
  EXPECT_FALSE(first.alive());
  EXPECT_TRUE(first.isSet());
  EXPECT_TRUE(told().ends_with("a.off a.destroyed b.off b.destroyed c.off c.destroyed "));
  EXPECT_EQ(scene.objectCount(), 1u);
}

TEST_F(SceneTest, DestroyingNowRunsItsMomentsBeforeItReturns) {
  Teller& one = teller("a");
  const Ref<Teller> ref = &one;
  told();
  one.object().destroyNow();
  EXPECT_EQ(told(), "a.off a.destroyed ");
  EXPECT_FALSE(ref.alive());
  EXPECT_EQ(one.name, "a") << "its memory stays until the frame's end";
  EXPECT_THROW(ref->tell(""), NullAccessError);
}

struct Rescuer : Component {
  void OnDestroyed() override { object().children()[0]->setParent(nullptr); }
};

TEST_F(SceneTest, AChildMovedOutWhileItsParentIsDestroyedSurvives) {
  SceneObject& parent = scene.create("parent");
  parent.add<Rescuer>();
  const Ref<Teller> child = teller("c", &parent);
  parent.destroy();
  engine.frame(0.1);
  ASSERT_TRUE(child.alive());
  EXPECT_TRUE(child->isActive());
  EXPECT_EQ(scene.objectCount(), 1u);
}

struct Thrower : Component {
  void OnFrame() override { throw RangeError("on purpose"); }
};

TEST_F(SceneTest, AnExceptionEndsOneCallOnly) {
  scene.create("bad").add<Thrower>();
  teller("a");
  told();
  std::string logged;
  Teller listener;
  Log::onLog().subscribe(&listener, [&](const LogRecord& record) { logged += record.text; });
  engine.frame(0.1);
  EXPECT_EQ(told(), "a.started a.frame a.late ");
  EXPECT_EQ(logged, "OnFrame of Thrower on bad: on purpose");
}

struct Base : Component {};
struct Derived : Base {};

TEST_F(SceneTest, LookUpsKnowBaseClassesAndSkipHiddenObjects) {
  SceneObject& top = scene.create("top");
  SceneObject& hidden = scene.create("hidden", &top);
  hidden.setActive(false);
  Derived& inHidden = hidden.add<Derived>();
  Derived& shown = scene.create("shown", &top).add<Derived>();
  EXPECT_EQ(top.getInChildren<Base>(), &shown);
  EXPECT_EQ(top.getInChildren<Base>(Inactive::include), &inHidden);
  EXPECT_EQ(top.allInChildren<Base>(Inactive::include).size(), 2u);
  EXPECT_EQ(scene.first<Base>(), &shown);
  EXPECT_EQ(scene.all<Base>(Inactive::include), (std::vector<Base*>{&inHidden, &shown}));
  EXPECT_THROW(top.require<Base>(), NotFoundError);
  EXPECT_EQ(scene.find("shown"), &shown.object());
  SceneObject& below = scene.create("below", &shown.object());
  EXPECT_EQ(below.getInParents<Base>(), &shown);
}

TEST_F(SceneTest, ChangingParentsKeepsThePlaceThatIsAskedFor) {
  SceneObject& parent = scene.create("parent");
  parent.transform().setPosition({10, 0, 0});
  parent.transform().setScale(Vec3(2));
  SceneObject& child = scene.create("child");
  child.transform().setPosition({4, 0, 0});
  child.setParent(&parent);
  EXPECT_FLOAT_EQ(child.transform().worldPosition().x, 4);
  EXPECT_FLOAT_EQ(child.transform().position().x, -3);
  child.setParent(nullptr, Keep::localPlace);
  EXPECT_FLOAT_EQ(child.transform().worldPosition().x, -3);
  EXPECT_THROW(parent.setParent(&scene.create("below", &parent)), ArgumentError);
}

TEST_F(SceneTest, KeptObjectsSurviveAClearedScene) {
  SceneObject& root = scene.create("gone");  // content always stands below one
  SceneObject& kept = scene.create("kept", &root);
  kept.setKept(true);
  scene.create("part", &kept).setKept(true);
  scene.clear();
  engine.frame(0.1);
  EXPECT_EQ(scene.find("gone"), nullptr);
  ASSERT_EQ(scene.roots().size(), 1u);
  EXPECT_EQ(scene.roots()[0], &kept);
  EXPECT_NE(kept.child("part"), nullptr);
}

TEST_F(SceneTest, WhatIsDestroyedStaysOutOfTheTreeWhateverIsDoneToIt) {
  SceneObject& parent = scene.create("parent");
  SceneObject& other = scene.create("other");
  SceneObject& leaving = scene.create("leaving", &parent);
  leaving.destroy();
  leaving.setSiblingIndex(0);
  EXPECT_TRUE(parent.children().empty());
  leaving.setParent(&other);
  EXPECT_TRUE(other.children().empty());
  engine.frame(0.1);
  EXPECT_EQ(scene.objectCount(), 2u);

  other.destroyNow();
  EXPECT_THROW(scene.create("late", &other), NullAccessError);
  EXPECT_THROW(parent.setParent(&other), NullAccessError);
  EXPECT_THROW(other.add<Teller>(), NullAccessError);
  engine.frame(0.1);
  EXPECT_EQ(scene.objectCount(), 1u);
}

struct LastWish : Component {
  std::function<void()> wish;
  void OnDestroyed() override { wish(); }
};

TEST_F(SceneTest, TheLastMomentsMayMakeAndDestroyOthers) {
  SceneObject& parent = scene.create("parent");
  LastWish& child = scene.create("child", &parent).add<LastWish>();
  child.wish = [&] {
    teller("late", &parent);
    parent.add<Teller>().name = "later";
  };
  parent.destroy();
  engine.frame(0.1);
  const std::string diary = told();
  EXPECT_NE(diary.find("late.destroyed"), diary.npos) << diary;
  EXPECT_NE(diary.find("later.destroyed"), diary.npos) << diary;
  EXPECT_EQ(scene.objectCount(), 0u);

  int count = 0;
  LastWish& one = scene.create("one").add<LastWish>();
  one.wish = [&] {
    ++count;
    one.object().destroyNow();
  };
  one.destroy();
  engine.frame(0.1);
  EXPECT_EQ(count, 1);
  EXPECT_EQ(scene.objectCount(), 0u);
}

TEST(EngineEnd, TheLastMomentsStillHaveTheEngine) {
  diary.clear();
  {
    Engine engine;
    SceneObject& first = engine.scene().create("first");
    SceneObject& below = engine.scene().create("below", &engine.scene().create("second"));
    below.add<Teller>();
    first.add<LastWish>().wish = [&] {
      below.destroy();
      diary += Engine::current().scene().find("second")->name() + " ";
    };
    diary.clear();
  }
  EXPECT_EQ(diary, "second t.off t.destroyed ");
}

struct Orphan : Component {
  void OnParentChanged() override { throw RangeError("on purpose"); }
};

TEST_F(SceneTest, AChildOfAParentWithoutSizeKeepsItsNumbers) {
  SceneObject& parent = scene.create("parent");
  parent.transform().setScale(Vec3(0));  // as at the start of a growing window
  SceneObject& child = scene.create("child");
  child.add<Orphan>();
  child.transform().setPosition({4, 0, 0});
  child.setParent(&parent);
  parent.transform().setScale(Vec3(1));
  EXPECT_EQ(child.transform().worldPosition(), Vec3(4, 0, 0));
  EXPECT_EQ(child.transform().scale(), Vec3(1));
}

struct Phone : Component {
  void OnAppPaused(bool paused) override { diary += paused ? "paused " : "resumed "; }
  void OnAppFocused(bool focused) override { diary += focused ? "focused " : "left "; }
  void OnAppQuitting() override { diary += "quitting "; }
};

TEST_F(SceneTest, TellsWhatHappensToTheApp) {
  scene.create("phone").add<Phone>();
  engine.frame(0.1);
  scene.tellPaused(true);
  scene.tellPaused(false);
  scene.tellFocused(false);
  scene.tellFocused(true);
  scene.tellQuitting();
  EXPECT_EQ(told(), "paused resumed left focused quitting ");
}

}  // namespace
}  // namespace quav
