#include "engine/assets/plain_assets.h"
#include "engine/graphics/picture.h"
#include "engine/graphics/sprite.h"
#include "foundation/content/alpha_sprite_loader.h"
#include "foundation/content/asset_bundle_loader.h"
#include "foundation/content/delivery_test.h"
#include "foundation/content/obj_load_request.h"

namespace quav {
namespace {

using State = AssetBundleState::State;
using TextRef = ObjectRef<BytesAsset>;

struct View : Component {};

class LoadingTest : public DeliveryTest {
 public:
  LoadingTest() {
    TestContent content{{"island", textBundle("island", "palms")}, {"ui", textBundle("ui", "buttons")}};
    BundleWriter pictures("art");
    const std::vector<std::byte> png = encodePng({IVec2(4), std::vector<Color32>(16)});
    const auto sprite = [&](const char* path) {
      FieldContext plain;
      Table alpha, settings;
      alpha["name"] = "_Alpha";
      alpha["texture"] = path == std::string("art/icons|star") ? "art/alpha" : "art/leaf";
      settings["rect"] = FieldTraits<Rect>::write({0, 0, 2, 2}, plain);
      settings["secondaryTextures"] = List{Value(std::move(alpha))};
      return BundleWriter::Sprite{path, std::move(settings)};
    };
    pictures.add("art/icons", "texture", png, {}, {sprite("art/icons|star"), sprite("art/icons|heart")});
    pictures.add("art/leaf", "texture", png, {}, {sprite("art/leaf")});
    pictures.add("art/alpha", "texture", png);
    content["art"] = {pictures.write()};
    install(content);
  }
  void install(const TestContent& content) {
    package(3, content);
    finish(manager().Startup());
    finish(manager().UpdateDLC(3, ""));
    EXPECT_EQ(manager().error, DLCError::None);
    log.clear();
  }

  // Appends what comes to `heard`.
  std::shared_ptr<ObjLoadRequest<BytesAsset>> load(const std::string& guid,
                                                   const Component* watched = nullptr) {
    const auto request = manager().LoadObjectAsync(TextRef(guid));
    request->ManagedWait(watched, [this](const TextRef& reference, const std::shared_ptr<BytesAsset>& text) {
      heard += reference.guid + "=" + (text ? std::string(text->text()) : "none") + " ";
    });
    return request;
  }
  std::size_t fetches(const std::string& bundle) const {
    return std::ranges::count_if(log, [&](const std::string& line) {
      return line.find("BundleURL") != line.npos && line.ends_with("/" + bundle);
    });
  }

  std::string heard;
};

TEST_F(LoadingTest, OverlappingLoadsShareOneFetchAndHoldTheBundle) {
  const auto first = load("island/text"), second = load("island/text");
  const auto state = manager()["island.bundle"];
  EXPECT_EQ(state->state, State::LOADING);
  EXPECT_EQ(state->useCount, 2);
  ASSERT_TRUE(runUntil([&] { return state->state == State::IN_USE; }));
  engine->frame(0.1);
  const auto last = load("island/text");
  manager().UnloadBundle("island.bundle", true);
  EXPECT_TRUE(state->getBundle());
  ASSERT_TRUE(runUntil([&] { return !second->running(); }));
  EXPECT_TRUE(last->running());
  EXPECT_EQ(state->state, State::IN_USE);
  ASSERT_TRUE(runUntil([&] { return !first->running() && !last->running(); }));
  EXPECT_EQ(heard, "island/text=palms island/text=palms island/text=palms ");
  EXPECT_EQ(state->state, State::LOADED);
  EXPECT_EQ(state->useCount, 0);
  EXPECT_EQ(fetches("island.bundle"), 1u);

  // Its objects are also found by path as long as it stays, and taken back by force.
  const auto text = second->ResultObject;
  EXPECT_EQ(engine->assets().find<BytesAsset>("island/text"), text);
  manager().UnloadBundle(TextRef("island/text"), true);
  EXPECT_EQ(state->state, State::UNLOADED);
  EXPECT_TRUE(text->isReleased());
  EXPECT_EQ(engine->assets().find<BytesAsset>("island/text")->text(), "palms");
}

TEST_F(LoadingTest, WhatCannotBeLoadedStillCallsBack) {
  auto& watched = engine->scene().create("view").add<View>();
  load("island/text", &watched);
  watched.object().destroyNow();
  const auto unknown = load("island/nothing");
  EXPECT_FALSE(unknown->running());
  EXPECT_EQ(unknown->error, DLCError::UnbundledReference);
  const auto otherKind = manager().LoadObjectAsync(ObjectRef<DataAsset>("island/text"));
  otherKind->ManagedWait(nullptr, [&](const auto&, const auto& data) { heard += data ? "data" : "no data"; });
  ASSERT_TRUE(runUntil([&] { return !otherKind->running(); }));
  EXPECT_EQ(otherKind->error, DLCError::None);
  EXPECT_EQ(heard, "island/nothing=none no data");
}

TEST_F(LoadingTest, OnlyTheBundlesThatTheGameNeedsRaiseAnError) {
  for (const bool required : {false, true}) {
    TestContent content{{"island", textBundle("island", "palms")}, {"ui", textBundle("ui", "buttons")}};
    content["ui"].property.required = required;
    content["island"].needs = {"ui.bundle"};
    install(content);
    std::filesystem::remove(folder / "content/ui.bundle");
    std::filesystem::remove_all(folder / "data/bundles");
    heard.clear();
    const auto request = load("ui/text");
    ASSERT_TRUE(runUntil([&] { return !request->running(); }));
    EXPECT_EQ(manager()["ui.bundle"]->state, State::UNLOADED);
    EXPECT_EQ(manager()["ui.bundle"]->useCount, 0);
    EXPECT_EQ(request->error, required ? DLCError::RemoteBundle1 : DLCError::None);

    manager().error = DLCError::None;
    const auto dependent = load("island/text");
    ASSERT_TRUE(runUntil([&] { return !dependent->running(); }));
    EXPECT_EQ(heard, required ? "ui/text=none island/text=none " : "ui/text=none island/text=palms ");
    EXPECT_EQ(manager()["island.bundle"]->useCount, 0);
  }
}

TEST_F(LoadingTest, AfterAnErrorOneStillGetsWhatIsThere) {
  manager().error = DLCError::RemoteBundle4;
  for (const char* expected : {"island/text=none ", "island/text=none island/text=palms "}) {
    const auto request = load("island/text");
    ASSERT_TRUE(runUntil([&] { return !request->running(); }));
    EXPECT_EQ(heard, expected);
  }
}

TEST_F(LoadingTest, BundlesThatNeedEachOtherDoNotWaitForEver) {
  TestContent content;
  for (const std::string name : {"a", "b", "c"}) content[name] = textBundle(name, name);
  content["a"].needs = {"c.bundle", "b.bundle"};
  content["b"].needs = {"c.bundle", "a.bundle"};
  install(content);
  const auto a = load("a/text"), b = load("b/text");
  ASSERT_TRUE(runUntil([&] { return !a->running() && !b->running(); }));
  EXPECT_TRUE(heard == "a/text=a b/text=b " || heard == "b/text=b a/text=a ") << heard;
}

TEST_F(LoadingTest, AnUpdateDropsWhatIsStillOnItsWay) {
  const auto request = load("island/text");
  const auto old = manager()["island.bundle"];
  finish(manager().UpdateDLC(3, ""));
  ASSERT_TRUE(runUntil([&] { return !request->running(); }));
  EXPECT_FALSE(old->getBundle());
  EXPECT_NE(manager()["island.bundle"], old);
  heard.clear();
  const auto again = load("island/text");
  ASSERT_TRUE(runUntil([&] { return !again->running(); }));
  EXPECT_EQ(heard, "island/text=palms ");
}

TEST_F(LoadingTest, AnOwnerHearsOnlyOfItsLastRequest) {
  ObjLoadRequestManager<BytesAsset> owner;
  const auto hear = [&](const TextRef& reference, const auto&) { heard += reference.guid; };
  owner.startRequest(nullptr, TextRef("island/text"), hear);
  owner.startRequest(nullptr, TextRef("ui/text"), hear);
  EXPECT_TRUE(owner.IsLoading());
  ASSERT_TRUE(runUntil([&] { return !owner.IsLoading(); }));
  owner.startRequest(nullptr, TextRef("island/text"), hear);
  owner.cancelRequest();
  for (int i = 0; i < 10; ++i) engine->frame(0.1);
  EXPECT_EQ(heard, "ui/text");
}

TEST_F(LoadingTest, RoutinesWaitForObjectsAndForBundlesFromElsewhere) {
  serve(1, {{"extra", textBundle("extra", "shells")}});
  engine->scene().create("view").add<View>().startRoutine([](LoadingTest& test) -> Routine<> {
    test.heard = (co_await WaitForObjLoadRequest(TextRef("island/text")))->text();
    const std::string url = test.url();
    test.heard += (co_await AssetBundleLoader::LoadBundle<BytesAsset>(url + "extra.bundle", 1, ""))->text();
    if (!co_await AssetBundleLoader::LoadBundle<BytesAsset>(url + "nothing", 1, "")) test.heard += " none";
  }(*this));
  runUntil([&] { return heard.ends_with("none"); });
  EXPECT_EQ(heard, "palmsshells none");
}

// --- sprites

TEST_F(LoadingTest, ASpriteComesWithAllOthersOfItsPicture) {
  const auto request = manager().LoadObjectAsync(SpriteRef("art/icons|heart"));
  request->ManagedWait(nullptr, {});
  ASSERT_TRUE(runUntil([&] { return !request->running(); }));
  ASSERT_TRUE(request->ResultObject);
  EXPECT_EQ(request->ResultObject->name(), "heart");
  EXPECT_EQ(request->Siblings.size(), 2u);
}

class AlphaSpriteTest : public LoadingTest {
 public:
  AlphaSpriteLoader::Callback hearAs(const std::string& who) {
    return [this, who](const AlphaSprite& sprite) {
      heard += who + "=" + (sprite ? sprite.sprite->name() : "none");
      if (sprite.alpha()) heard += "/" + sprite.alpha()->name();
      heard += " ";
    };
  }
  void settle() {
    for (int i = 0; i < 30; ++i) engine->frame(0.1);
  }
};

TEST_F(AlphaSpriteTest, OneLoadServesAllWhoWaitForAPicture) {
  AlphaSpriteLoader a, b, gone;
  auto& watched = engine->scene().create("view").add<View>();
  a.load(nullptr, SpriteRef("art/icons|star"), hearAs("a"));
  b.load(nullptr, SpriteRef("art/icons|heart"), hearAs("b"));
  gone.load(&watched, SpriteRef("art/icons|heart"), hearAs("gone"));
  {
    AlphaSpriteLoader ended;
    ended.load(nullptr, SpriteRef("art/icons|heart"), hearAs("ended"));
  }
  watched.object().destroyNow();
  heard.clear();
  settle();
  EXPECT_EQ(heard, "a=star/alpha b=heart/alpha ");
  EXPECT_EQ(std::ranges::count_if(
                log, [](const auto& line) { return line.ends_with("art/icons|star art/icons|star"); }),
            1);
}

TEST_F(AlphaSpriteTest, ALoaderBringsOnlyWhatItWasAskedForLast) {
  AlphaSpriteLoader loader, other;
  loader.load(nullptr, SpriteRef("art/icons|star"), hearAs("old"));
  loader.load(nullptr, SpriteRef("art/leaf"), hearAs("new"));
  settle();
  EXPECT_EQ(heard, "old=none new=none new=leaf/leaf ");

  heard.clear();
  loader.load(nullptr, {}, hearAs("null"));
  loader.load(nullptr, SpriteRef("art/icons|star"), hearAs("cancelled"));
  loader.cancelLoad();
  settle();
  EXPECT_EQ(heard, "null=none null=none cancelled=none ");

  // Asking again from the callback is another load, of the same picture too.
  heard.clear();
  loader.load(nullptr, SpriteRef("art/icons|star"), [&](const AlphaSprite& sprite) {
    if (sprite) loader.load(nullptr, SpriteRef("art/icons|heart"), hearAs("next"));
  });
  settle();
  EXPECT_EQ(heard, "next=none next=heart/leaf ");
}

TEST_F(AlphaSpriteTest, CachedPicturesComeAtOnceUntilTheGameIsReset) {
  AlphaSpriteLoader::AddCachableGuids({"art/icons"});
  AlphaSpriteLoader a, b;
  a.load(nullptr, SpriteRef("art/icons|star"), hearAs("a"));
  settle();
  heard.clear();
  b.load(nullptr, SpriteRef("art/icons|heart"), hearAs("b"));
  EXPECT_EQ(heard, "b=none b=heart/alpha ");

  // The reset interrupts a load; the same picture comes afterwards.
  a.load(nullptr, SpriteRef("art/leaf"), hearAs("interrupted"));
  ResetHelper::Reset("Empty", "Empty");
  ASSERT_TRUE(runUntil([] { return !ResetHelper::IsResetting(); }));
  finish(manager().Startup());
  finish(manager().UpdateDLC(3, ""));
  heard.clear();
  a.load(nullptr, SpriteRef("art/leaf"), hearAs("a"));
  b.load(nullptr, SpriteRef("art/icons|heart"), hearAs("b"));
  EXPECT_EQ(heard, "a=none b=none ");
  heard.clear();
  settle();
  EXPECT_NE(heard.find("a=leaf/leaf "), std::string::npos) << heard;
  EXPECT_NE(heard.find("b=heart/leaf "), std::string::npos) << heard;
}

}  // namespace
}  // namespace quav
