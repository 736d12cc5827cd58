/*
 * Builds bundles in memory with BundleWriter, opens them with the asset kinds of a running Engine,
 * and checks lookup, release and the refusal of damaged bytes. Damage to the bundle as a whole
 * throws when it is opened, whereas a damaged or missing asset is null when loaded and explained
 * by a log line. The fixture therefore gathers the log, and tests search it for the reason.
 */
#include "engine/assets/bundle.h"
#include "engine/assets/bytes_of.h"

#include "base/log.h"
#include "engine/assets/assets.h"
#include "engine/assets/bundle_writer.h"
#include "engine/assets/json_text.h"
#include "engine/assets/manifest.h"
#include "engine/assets/plain_assets.h"
#include "engine/engine.h"
#include "engine/graphics/sprite.h"

namespace quav {
namespace {

// The rectangle is 2 by 2 pixels, x from the left, and is written through FieldTraits so that it
// has the form the reader expects.
BundleWriter::Sprite sprite(std::string path, float x) {
  FieldContext plain;
  Table settings;
  settings["rect"] = FieldTraits<Rect>::write({x, 0, 2, 2}, plain);
  return {std::move(path), std::move(settings)};
}

// The lines that are logged while it lives.
struct Lines : Tracked {
  Lines() {
    // Turning off printing does not stop the records from reaching subscribers.
    Log::setPrinted(false);
    Log::onLog().subscribe(this, [this](const LogRecord& record) { all += record.text + "\n"; });
  }
  ~Lines() { Log::setPrinted(true); }
  std::string all;
};

// The engine is declared first because assets refers into it. Lines comes last, so what is logged
// while the engine starts is not gathered.
class BundleTest : public testing::Test {
 public:
  Engine engine;
  Assets& assets = engine.assets();
  Lines lines;

  // Throws whatever writing or opening throws; the tests for refusal count on that.
  std::shared_ptr<Bundle> open(const BundleWriter& writer) {
    return std::make_shared<Bundle>(writer.write(), assets.kinds(), assets);
  }
  // One bundle with something of every simple kind, two of them of the same name.
  static BundleWriter island() {
    BundleWriter writer("island");
    writer.add("island/song", "bytes", bytesOf("tune"));
    writer.add("island/song", "data", bytesOf(R"({"tempo": 90})"));
    // A picture of 4 by 2 pixels, cut into two halves. The first sprite shares the path of its
    // texture, the second adds its own name after a bar.
    writer.add("island/trees", "texture", encodePng({{4, 2}, std::vector<Color32>(8, {1, 2, 3, 4})}), {},
               {sprite("island/trees", 0), sprite("island/trees|palm", 2)});
    writer.setMain("island/song");
    return writer;
  }
};

TEST_F(BundleTest, FindsAssetsByPathAndKind) {
  const auto bundle = open(island());
  EXPECT_EQ(bundle->load<BytesAsset>("island/song")->text(), "tune");
  EXPECT_EQ(bundle->load<DataAsset>("island/song")->value().table().find("tempo")->integer(), 90);
  // Asset as the type accepts an asset of any kind, so the path alone decides.
  EXPECT_EQ(bundle->load<Asset>(bundle->mainPath())->path(), "island/song");
  // Loading again gives the very same object, not an equal one.
  EXPECT_EQ(bundle->load<BytesAsset>("island/song"), bundle->load<BytesAsset>("island/song"));

  EXPECT_TRUE(bundle->contains("island/trees|palm"));
  EXPECT_FALSE(bundle->contains("island/trees|oak"));
  // Up to here nothing was logged, not even by the contains() that answered false. Only the failed
  // load below leaves a line.
  EXPECT_EQ(lines.all, "");
  EXPECT_EQ(bundle->load<DataAsset>("island/trees"), nullptr);
  EXPECT_NE(lines.all.find("island has no DataAsset island/trees"), std::string::npos) << lines.all;
}

TEST_F(BundleTest, APictureComesWithItsSprites) {
  const auto bundle = open(island());
  const auto sprites = bundle->loadAll<Sprite>("island/trees");
  ASSERT_EQ(sprites.size(), 2u);
  EXPECT_EQ(sprites[1]->name(), "palm");
  EXPECT_EQ(sprites[1]->rect.x, 2);
  // The sprite and a load by path share one texture.
  EXPECT_EQ(sprites[1]->texture, bundle->load<Texture>("island/trees"));
  // The texture itself and its two sprites.
  EXPECT_EQ(bundle->loadAll<Asset>("island/trees").size(), 3u);
}

TEST_F(BundleTest, ReleasingKeepsWhatIsUsedOrTakesItAll) {
  auto bundle = open(island());
  const auto kept = bundle->load<BytesAsset>("island/song");
  // The pointer from load() is gone after this statement, so from here only the bundle keeps the
  // sprite alive.
  const std::weak_ptr unused = bundle->load<Sprite>("island/trees");
  const std::weak_ptr texture = unused.lock()->texture;
  EXPECT_FALSE(unused.expired());
  // One call has to free both, although the sprite holds the texture until it goes itself. The
  // song stays because kept still holds it.
  bundle->releaseUnused();
  EXPECT_TRUE(unused.expired());
  EXPECT_TRUE(texture.expired());
  EXPECT_EQ(bundle->load<BytesAsset>("island/song"), kept);

  // With keep, the bundle gives out nothing more, but assets in use remain whole.
  bundle->release(Bundle::Objects::keep);
  EXPECT_EQ(kept->text(), "tune");
  EXPECT_EQ(bundle->load<BytesAsset>("island/song"), nullptr);

  bundle = open(island());
  const auto taken = bundle->load<BytesAsset>("island/song");
  // With release, even an asset that somebody still holds is emptied.
  bundle->release(Bundle::Objects::release);
  EXPECT_TRUE(taken->isReleased());
  EXPECT_EQ(taken->text(), "");
}

TEST_F(BundleTest, RefusesWhatIsBroken) {
  const std::vector<std::byte> good = island().write();
  EXPECT_THROW(Bundle(bytesOf(""), assets.kinds(), assets), FormatError);
  EXPECT_THROW(Bundle(bytesOf("PK, but no zip file"), assets.kinds(), assets), FormatError);
  // Cut at the end, where a zip file has its directory, so the good beginning does not help.
  EXPECT_THROW(Bundle({good.begin(), good.end() - 30}, assets.kinds(), assets), FormatError);

  BundleWriter twice("island");
  twice.add("island/song", "bytes", {});
  // The same path and the same kind; island() may repeat a path because its kinds differ.
  twice.add("island/song", "bytes", {});
  EXPECT_THROW(open(twice), Error);
  // Each path must lie below the bundle's own name: another folder, the bare name and a way out
  // through ".." are all refused.
  for (const char* path : {"ui/button", "island", "../island/song"}) {
    BundleWriter outside("island");
    outside.add(path, "bytes", {});
    EXPECT_THROW(open(outside), FormatError) << path;
  }
}

TEST_F(BundleTest, ADamagedAssetIsNone) {
  BundleWriter writer("island");
  // The text is neither a picture, a sound nor a font, and as JSON it breaks off. The bundle still
  // opens, and each kind fails by itself with its own line.
  for (const char* kind : {"texture", "sound", "font", "data", "template", "manifest"}) {
    writer.add("island/bad", kind, bytesOf("[1, \"not what it should be"));
  }
  const auto bundle = open(writer);
  EXPECT_TRUE(bundle->loadAll<Asset>("island/bad").empty());
  for (const char* kind : {"texture", "sound", "font", "data", "template", "manifest"}) {
    EXPECT_NE(lines.all.find(fmt::format("island: the {} island/bad", kind)), std::string::npos)
        << kind << lines.all;
  }
}

// A file that claims a gigabyte is refused before memory is taken for it.
TEST_F(BundleTest, RefusesImpossibleSizes) {
  BundleWriter writer("island");
  writer.add("island/song", "bytes", std::vector<std::byte>(5000));
  std::vector<std::byte> bytes = writer.write();
  // The size as four bytes, lowest first: 5000 is 0x1388, so 0x88, 0x13, 0, 0.
  const std::vector<std::byte> size{std::byte(5000 & 255), std::byte(5000 >> 8), std::byte(0), std::byte(0)};
  int changed = 0;
  for (auto at = bytes.begin(); (at = std::search(at, bytes.end(), size.begin(), size.end())) != bytes.end();
       ++changed) {
    // The highest byte turns 5000 into 0x0f001388, some 251 million. The place no longer matches
    // then, so the search can go on from it without a step forward.
    at[3] = std::byte(0x0f);
  }
  // Both copies of the size must have been changed, and no other bytes by chance.
  ASSERT_EQ(changed, 2);
  // Opening still succeeds; the size is refused when the asset is loaded.
  const auto bundle = std::make_shared<Bundle>(bytes, assets.kinds(), assets);
  EXPECT_EQ(bundle->load<BytesAsset>("island/song"), nullptr);
  EXPECT_NE(lines.all.find("impossible size"), std::string::npos) << lines.all;
}

TEST_F(BundleTest, AManifestOutlivesItsBundle) {
  const Manifest written(
      {{"ui.bundle", Hash128::of("ui"), {}}, {"island.bundle", Hash128::of("island"), {"ui.bundle"}}});
  BundleWriter writer("Local");
  writer.add("Local/manifest", "manifest", bytesOf(writeJson(written.write())));
  const auto bundle = open(writer);
  // No main asset was set, yet mainPath() leads to the only one there is.
  const auto manifest = bundle->load<Manifest>(bundle->mainPath());
  ASSERT_TRUE(manifest);
  // From here on the manifest has to answer from what it holds itself.
  bundle->release(Bundle::Objects::keep);

  ASSERT_EQ(manifest->bundles().size(), 2u);
  EXPECT_EQ(manifest->bundles()[0].name, "ui.bundle");
  EXPECT_EQ(manifest->hash("island.bundle"), Hash128::of("island"));
  // An unknown name is no error: its hash is zero and its dependencies are empty.
  EXPECT_TRUE(manifest->hash("nowhere.bundle").isZero());
  EXPECT_EQ(manifest->dependencies("island.bundle"), std::vector<std::string>{"ui.bundle"});
  EXPECT_TRUE(manifest->dependencies("nowhere.bundle").empty());
}

}  // namespace
}  // namespace quav
