#include "tools/content_builder/content_build.h"

#include <fmt/format.h>

#include <chrono>
#include <filesystem>
#include <map>
#include <set>

#include "base/log.h"
#include "engine/assets/assets.h"
#include "engine/assets/files.h"
#include "engine/assets/json_text.h"
#include "engine/assets/manifest.h"
#include "engine/assets/plain_assets.h"
#include "engine/audio/audio_clip.h"
#include "engine/engine.h"
#include "engine/graphics/sprite.h"
#include "engine/platform/temporary_folder.h"
#include "foundation/content/obj_load_request.h"
#include "tools/content_builder/synthesiser.h"

namespace quav {
namespace {

namespace fs = std::filesystem;

class ContentBuildTest : public testing::Test {
 public:
  ContentBuildTest() {
    write("ui/leaf.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 10 20">
      <rect width="10" height="10" fill="#f00"/><rect y="10" width="10" height="10" fill="#0f0"/></svg>)");
    write("ui/wide.svg",
          R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 30 4"><rect width="9" height="4"/></svg>)");
    write("ui/sprites.json", R"({
      "scale": 2,
      "pictures": {
        "leaf": {"pivot": [0.5, 0], "unit": 10, "sprites": {"top": {"rect": [0, 10, 10, 10]}}},
        "wide": {"texture": {"wrap": "repeat"}, "border": [1, 2, 3, 0]}
      }
    })");
    write("island/plan.json", R"({"tree": "ui/leaf|top", "note": "up/down"})");
    write("island/deep/song.mid", "notes");
  }

  void write(const char* file, std::string_view text) {
    writeFile(root / "content" / file, std::as_bytes(std::span(text)));
  }
  bool build(const char* target = "built") { return buildContent(root / "content", root / target, "Local"); }
  std::map<std::string, std::vector<std::byte>> files(const char* target) {
    std::map<std::string, std::vector<std::byte>> files;
    for (const auto& entry : fs::directory_iterator(root / target)) {
      files[entry.path().filename().string()] = readFile(entry.path());
    }
    return files;
  }

  const TemporaryFolder temporary;
  const fs::path& root = temporary.path;
};

TEST_F(ContentBuildTest, WhatIsBuiltCanBeLoaded) {
  ASSERT_TRUE(build());
  EngineOptions options;
  options.content = root / "built";
  Engine engine(options);
  Assets& assets = engine.assets();

  // Red above green, two pixels for each unit.
  const auto leaf = assets.find<Sprite>("ui/leaf"), top = assets.find<Sprite>("ui/leaf|top");
  ASSERT_TRUE(leaf && top);
  EXPECT_EQ(leaf->size(), Vec2(20, 40));
  EXPECT_EQ(leaf->pivot, Vec2(10, 0));
  EXPECT_EQ(leaf->pixelsPerUnit, 20);
  EXPECT_TRUE(leaf->packed);
  const Picture& page = leaf->texture->picture();
  const auto pixel = [&](const Sprite& sprite, int x, int y) {
    return page.at(int(sprite.rect.x) + x, int(sprite.rect.y) + y);
  };
  EXPECT_EQ(pixel(*leaf, 5, 5), (Color32{0, 255, 0, 255}));
  EXPECT_EQ(pixel(*leaf, 5, 35), (Color32{255, 0, 0, 255}));
  EXPECT_EQ(pixel(*top, 5, 5), (Color32{255, 0, 0, 255}));
  EXPECT_EQ(pixel(*leaf, -1, -1), (Color32{0, 255, 0, 255}));  // its edge goes on around it

  const auto wide = assets.find<Sprite>("ui/wide");
  ASSERT_TRUE(wide);
  EXPECT_FALSE(wide->packed);
  EXPECT_EQ(wide->border, Vec4(2, 4, 6, 0));
  EXPECT_EQ(assets.find<Texture>("ui/wide")->wrap(), Texture::Wrap::repeat);

  EXPECT_EQ(assets.find<BytesAsset>("island/deep/song")->text(), "notes");
  EXPECT_TRUE(assets.find<DataAsset>("island/plan"));
}

// Five of them, each with a tall part and one as flat as those of the others.
TEST_F(ContentBuildTest, EachDrawingHasAPageForAllItsParts) {
  write("ui/sprites.json", R"({"layers": true})");
  write("island/plan.json", "{}");
  for (const char name : {'a', 'b', 'c', 'd', 'e'}) {
    write(fmt::format("ui/{}.svg", name).c_str(), R"(<svg xmlns="http://www.w3.org/2000/svg"
      viewBox="0 0 1000 1000"><g id="body"><rect width="1000" height="900"/></g>
      <g id="mouth"><rect width="1000" height="90"/></g></svg>)");
  }
  ASSERT_TRUE(build());
  Engine engine({.content = root / "built"});
  std::set<Texture*> pages;
  for (const char name : {'a', 'b', 'c', 'd', 'e'}) {
    const auto body = engine.assets().find<Sprite>(fmt::format("ui/{}|body", name));
    const auto mouth = engine.assets().find<Sprite>(fmt::format("ui/{}|mouth", name));
    ASSERT_TRUE(body && mouth);
    EXPECT_EQ(body->texture, mouth->texture) << name;
    pages.insert(body->texture.get());
  }
  EXPECT_EQ(pages.size(), 5u);  // whoever shows one of them seldom shows the others
}

TEST_F(ContentBuildTest, MonstersHaveIconsPortraitsAndVariants) {
  write("zoo/pip.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 128" fill="#0f0">
    <g id="body"><rect width="64" height="128"/></g><g id="shut"/>
    <g id="wide" fill="#00f"><rect y="32" width="64" height="32"/></g></svg>)");
  write("zoo/pip/rig.json", R"({"drawing": "zoo/pip", "size": [64, 128], "parts": [
    {"name": "body", "images": ["body"]}, {"name": "mouth", "images": ["shut", "wide"]}]})");
  write("zoo/ruby.variant.json", R"({"of": "zoo/pip", "colors": {"#0f0": "#f00", "#f00": "#0f0"}})");
  write("zoo/blu.variant.json", R"({"of": "zoo/pip"})");
  write("zoo/blu.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 128" fill="#00f">
    <g id="body"><rect width="64" height="128"/></g><g id="shut"/><g id="wide"/></svg>)");
  write("zoo/sprites.json", R"({"layers": true})");
  write("zoo/figures.json", R"({"pip": {"face": [32, 48, 64], "back": "#fff"}, "blu": {},
    "ruby": {"face": [32, 48, 64], "back": "#fff", "images": {"mouth": 1}}})");
  ASSERT_TRUE(build());
  Engine engine({.content = root / "built"});
  const auto pixel = [&](const char* path, int x, int y) {
    const auto picture = engine.assets().find<Texture>(path);
    return picture ? picture->picture().at(x, y) : Color32{};
  };
  constexpr Color32 clear{0, 0, 0, 0}, green{0, 255, 0, 255}, red{255, 0, 0, 255}, blue{0, 0, 255, 255};
  EXPECT_EQ(pixel("zoo/pip/icon", 64, 80), green);
  EXPECT_EQ(pixel("zoo/pip/icon", 10, 80).a, clear.a) << "beside it";
  EXPECT_EQ(pixel("zoo/ruby/icon", 64, 80), blue) << "its open mouth";
  EXPECT_EQ(pixel("zoo/ruby/icon", 64, 20), red);
  EXPECT_EQ(pixel("zoo/ruby/portrait", 64, 64), blue);
  EXPECT_EQ(pixel("zoo/ruby/portrait", 20, 64), (Color32{255, 255, 255, 255}));
  EXPECT_EQ(pixel("zoo/ruby/portrait", 3, 3).a, clear.a) << "outside of the disc";
  EXPECT_TRUE(engine.assets().find<Sprite>("zoo/ruby|wide"));
  EXPECT_EQ(pixel("zoo/blu/icon", 64, 80), blue) << "its own drawing on the same rig";
}

TEST_F(ContentBuildTest, ARecordedNoteTakesThePlaceOfTheVoicesOwn) {
  const char* patch = R"({"notes": "C4 D4", "seconds": 0.1, "partials": [{"ratio": 1}]})";
  write("voices/hum.voice.json", patch);
  const auto recording = singNotes(parseJson(std::as_bytes(std::span(std::string_view(patch)))))[0].sound;
  writeFile(root / "content/voices/hum/62.flac", recording);
  ASSERT_TRUE(build());
  EngineOptions options;
  options.content = root / "built";
  Engine engine(options);
  const auto c = engine.assets().find<AudioClip>("voices/hum/60");
  const auto d = engine.assets().find<AudioClip>("voices/hum/62");
  ASSERT_TRUE(c && d);
  EXPECT_EQ(c->samples()->left, d->samples()->left);
}

TEST_F(ContentBuildTest, ListsHashesSizesAndDependencies) {
  write("world/map.json", R"(["island/plan", "world/map"])");
  ASSERT_TRUE(build());
  Engine engine;
  Bundle local(readFile(root / "built/Local"), engine.assets().kinds(), engine.assets());
  const auto manifest = local.load<Manifest>(local.mainPath());
  ASSERT_TRUE(manifest);
  ASSERT_EQ(manifest->bundles().size(), 4u);  // and the master bundle
  EXPECT_EQ(manifest->dependencies("island.bundle"), std::vector<std::string>{"ui.bundle"});
  EXPECT_TRUE(manifest->dependencies("ui.bundle").empty());
  EXPECT_EQ(manifest->dependencies("world.bundle"), (std::vector<std::string>{"island.bundle", "ui.bundle"}));
  const auto island = readFile(root / "built/island.bundle");
  EXPECT_EQ(manifest->hash("island.bundle"), Hash128::of(island));
  const Value sizes = parseJson(readFile(root / "built/bundles.json"));
  EXPECT_EQ(sizes.table().find("island.bundle")->table().find("size")->integer(),
            std::int64_t(island.size()));
}

TEST_F(ContentBuildTest, TheMasterBundleSaysWhereEverythingIs) {
  write("delivery.json", R"({"version": 17, "bundles": {"island": {"required": false, "preload": true}}})");
  ASSERT_TRUE(build());
  Engine engine;
  Bundle master(readFile(root / "built" / masterBundle), engine.assets().kinds(), engine.assets());
  FieldContext plain;
  GlobalLookupData lookup;
  FieldTraits<GlobalLookupData>::read(lookup, master.load<DataAsset>(lookupDataPath)->value(), plain);
  EXPECT_EQ(lookup.version, 17u);
  for (const auto& [guid, bundle] : {std::pair("ui/leaf", "ui.bundle"),
                                     {"ui/leaf|top", "ui.bundle"},
                                     {"ui/wide", "ui.bundle"},
                                     {"island/deep/song", "island.bundle"}}) {
    const GlobalLookupData::GUID* found = lookup.GetPath(guid);
    ASSERT_TRUE(found) << guid;
    EXPECT_EQ(lookup.bundleInfo.at(std::size_t(found->bundleIndex)).bundleName, bundle);
  }
  EXPECT_TRUE(lookup.bundleInfo[0].preload);
  GlobalBundleData properties;
  FieldTraits<GlobalBundleData>::read(properties, master.load<DataAsset>(bundleDataPath)->value(), plain);
  EXPECT_FALSE(properties.GetProperty("island.bundle").required);
  EXPECT_TRUE(properties.GetProperty("ui.bundle").required);
}

TEST_F(ContentBuildTest, TheGameFindsWhatReferencesName) {
  write("delivery.json", R"({"version": 17})");
  ASSERT_TRUE(build());
  Engine engine({.content = root / "built", .data = root / "data"});
  const auto finish = [&](const auto& running) {
    for (int i = 0; i < 1000 && running.running(); ++i) engine.frame(0.1);
    EXPECT_FALSE(running.running());
  };
  GlobalLookupManager& lookup = *GlobalLookupManager::Instance();
  finish(lookup.Startup());
  finish(lookup.UpdateDLC(17, ""));
  EXPECT_EQ(lookup.error, GlobalLookupManager::DLCError::None);
  EXPECT_EQ(lookup.currentVersion(), 17);
  for (const char* path : {"ui/leaf", "ui/leaf|top", "ui/wide"}) {
    const auto request = lookup.LoadObjectAsync(SpriteRef(path));
    request->ManagedWait(nullptr, {});
    finish(*request);
    ASSERT_TRUE(request->ResultObject) << path;
    EXPECT_EQ(request->ResultObject->path(), path);
  }
}

TEST_F(ContentBuildTest, BuildsOnlyWhatChangedAndAlwaysTheSame) {
  ASSERT_TRUE(build());
  ASSERT_TRUE(build("again"));
  EXPECT_EQ(files("built"), files("again"));

  const auto timeOf = [&](const char* file) { return fs::last_write_time(root / "built" / file); };
  const auto longAgo = fs::file_time_type::clock::now() - std::chrono::hours(1);
  for (const char* file : {"ui.bundle", "island.bundle"}) fs::last_write_time(root / "built" / file, longAgo);
  write("island/new.json", "[]");
  ASSERT_TRUE(build());
  EXPECT_EQ(timeOf("ui.bundle"), longAgo);
  EXPECT_GT(timeOf("island.bundle"), longAgo);

  fs::remove_all(root / "content/island");
  ASSERT_TRUE(build());
  EXPECT_FALSE(files("built").contains("island.bundle"));
}

TEST_F(ContentBuildTest, WrongSourcesAreNamedWithFileAndLine) {
  struct Case {
    const char *file, *text, *expected;
  };
  const Case cases[]{
      {"ui/bad.json", "{\n  \"a\": 1\n  \"b\": 2\n}", "ui/bad.json:3: "},
      {"ui/bad.json", "{\n\"a\": {\"a\": 1},\n\"b\": {},\n\"a\": 2\n}",
       "ui/bad.json:4: \"a\" is there twice"},
      {"ui/bad.texts.json", "{\"A\": {\"en\": \"a\", \"de\": \"a\"},\n\"B\": {\"en\": \"b\"}}",
       "ui/bad.texts.json:2: B is written in other languages than A"},
      {"ui/bad.template.json", "{", "ui/bad.template.json:1: "},
      {"ui/bad.svg", "<svg viewBox='0 0 1 1'>\n<rect>\n</svg>", "ui/bad.svg:3: "},
      {"ui/bad.svg", "<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 9 9'><text>a</text></svg>",
       "ui/bad.svg:1: "},
      {"ui/bad.png", "no picture", "ui/bad.png:1: "},
      {"ui/bad.ogg", "no sound", "ui/bad.ogg:1: "},
      {"ui/leaf.png", "a second leaf", "ui/leaf.svg:1: "},
      {"ui/sprites.json", "{\n\"pictures\": {\n\"leaf\": {\"pivto\": 1}}}", "ui/sprites.json:3: "},
      {"ui/sprites.json", "{\n\"pictures\": {\n\"laef\": {}}}", "ui/sprites.json:3: "},
      {"ui/menu.json", "{\n\"icon\": \"@ui/laef\"}", "ui/menu.json:2: "},
      {"ui/menu.json", "{\n\"icon\": \"ui/leaf|topp\"}", "ui/menu.json:2: there is no asset"},
      {"ui/figures.json", "{\n\"leaf\": {}}", "ui/figures.json:2: leaf: there is no data"},
      {"ui/bell.voice.json", "{\"notes\": \"C4\",\n\"partials\": [\n{\"raito\": 1}]}",
       "ui/bell.voice.json:3: Partial has no field raito"},
      {"ui/red.variant.json", "{\"off\": \"ui/leaf\"}", "ui/red.variant.json:1: a variant needs"},
      {"ui/song.score.json",
       "{\"singers\": [{\"name\": \"Pip\", \"form\": \"a\",\n\"phrases\": {\"a\": [\"C4 . . "
       ".\",\n\"H4\"]}}]}",
       "ui/song.score.json:3: Pip, bar 2: there is no note H4"},
      // An id that is taken, by another kind or in the same file; quests count by themselves.
      {"catalogue/homes.json", "[\n{\"database_id\": 5, \"id\": [{\"id\": 3}]},\n{\"database_id\": 3}]",
       "catalogue/homes.json:3: the id 3 is also that of "},
      {"catalogue/quests.json", "[{\"database_id\": 3},\n\n{\"database_id\":\n3}]",
       "catalogue/quests.json:3: the id 3 is also that of "},
      {"catalogue/homes.json", "[{\"database_id\": 3}, {\"database_id\": 4}]",
       "items.json:3; the newer one can have 5"},
      {"catalogue/homes.json",
       "[{\"database_id\": 4, \"level\": 1}, {\"database_id\": 6, \"level\": 1},\n{\"database_id\": "
       "5,\n\"level\": \"two\"}]",
       "catalogue/homes.json:3: \"level\" is a string, but a number elsewhere"},
      {"catalogue/homes.json", "[{\"database_id\": 4,\n\"name\": \"MANGO\"}]",
       "catalogue/homes.json:2: the name \"MANGO\" is also that of "},
      {"catalogue/quests.json", "[{\"database_id\": 3,\n\"goals\": {\"goals\": [{\"unique\": true}]}}]",
       "catalogue/quests.json:2: a goal with \"unique\" needs"},
      {"leaf.json", "{}", "leaf.json:1: only what lies in a folder"},
      {"delivery.json", "{\n\"version\": x}", "delivery.json:2: "},
      {"delivery.json", "{\"bundles\": {\n\"iland\": {}}}", "delivery.json:2: "},
  };
  write("catalogue/All.all_data.json",
        R"({"items": "catalogue/items", "structures": ["catalogue/homes"], "quests": "catalogue/quests"})");
  write("catalogue/items.json", "[\n\n{\"name\": \"MANGO\", \"database_id\": 3}]");
  write("catalogue/homes.json", "[{\"database_id\": 4}]");
  write("catalogue/quests.json", "[{\"database_id\": 3}]");
  struct Listener : Tracked {
  } listener;
  std::string lines;
  Log::onLog().subscribe(&listener, [&](const LogRecord& record) { lines += record.text + "\n"; });
  Log::setPrinted(false);
  for (const auto& [file, text, expected] : cases) {
    const fs::path path = root / "content" / file;
    const bool existed = fs::exists(path);
    const auto before = existed ? readFile(path) : std::vector<std::byte>();
    lines.clear();
    write(file, text);
    EXPECT_FALSE(build()) << file;
    EXPECT_NE(lines.find(expected), std::string::npos) << text << "\n" << lines;
    if (existed)
      writeFile(path, before);
    else
      fs::remove(path);
  }
  Log::setPrinted(true);
  EXPECT_TRUE(build());
}

}  // namespace
}  // namespace quav
