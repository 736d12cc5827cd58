/*
 * Runs a whole Engine over a temporary content folder and checks how bundles are mounted,
 * prepared, checked against a manifest, loaded from and downloaded. The fixture writes one good
 * and one broken bundle before the engine starts; a test that changes the files calls restart()
 * where a new start has to see them. Loads and requests come to their end inside engine->frame(),
 * so the tests step frames by hand and look at the results before and after. Whether something
 * came from the download cache shows in the text it holds or in how often a server was asked.
 */
#include "engine/assets/assets.h"
#include "engine/assets/bytes_of.h"

#include <atomic>
#include <chrono>
#include <filesystem>
#include <thread>

#include "base/log.h"
#include "engine/assets/bundle_request.h"
#include "engine/assets/bundle_writer.h"
#include "engine/assets/files.h"
#include "engine/assets/json_text.h"
#include "engine/assets/manifest.h"
#include "engine/assets/plain_assets.h"
#include "engine/engine.h"
#include "engine/graphics/texture.h"
#include "engine/http/local_server.h"
#include "engine/platform/temporary_folder.h"
#include "engine/scene/scene.h"

namespace quav {
namespace {

// The same arguments have to give the same bytes each time: tests hash a second copy and expect
// the hash of the one on disk.
std::vector<std::byte> bundleOf(const std::string& name, std::string_view text) {
  BundleWriter writer(name);
  writer.add(name + "/text", "bytes", bytesOf(text));
  return writer.write();
}

struct Host : Component {};

// Member order matters: folder refers into temporary, and the engine, declared last, works on
// files below both.
class AssetsTest : public testing::Test {
 public:
  AssetsTest() {
    std::filesystem::create_directories(folder / "content");
    writeFile(folder / "content/island.bundle", bundleOf("island", "palms"));
    writeFile(folder / "content/broken.bundle", bytesOf("not a bundle"));
    // Silent before the engine first starts, so that nothing it logs about broken.bundle is
    // printed.
    Log::setPrinted(false);
    restart();
  }
  ~AssetsTest() override {
    // The engine ends while printing is still off and its folder still exists.
    engine.reset();
    Log::setPrinted(true);
  }
  void restart() {
    // Without this the new engine would be built before the assignment ends the old one, and two
    // would share the data folder. That folder is kept, so downloads outlast a restart.
    engine.reset();
    EngineOptions options;
    options.content = folder / "content";
    options.data = folder / "data";
    engine = std::make_unique<Engine>(options);
  }
  Assets& assets() { return engine->assets(); }
  // Sends the request and steps frames until it is done, giving up after 1000 rounds of at least 5
  // ms, about five seconds. A failed request must reach progress 1 as well. The result refers to
  // the caller's request, which must outlive its use.
  const BundleRequest& finished(const std::shared_ptr<BundleRequest>& request) {
    request->send();
    EXPECT_FALSE(request->isDone());
    for (int i = 0; i < 1000 && !request->isDone(); ++i) {
      engine->frame(0.1);
      // The 0.1 is only told to the engine; real time has to pass too for work outside the frame.
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    EXPECT_TRUE(request->isDone());
    EXPECT_EQ(request->progress(), 1);
    return *request;
  }

  const TemporaryFolder temporary;
  const std::filesystem::path& folder = temporary.path;
  std::unique_ptr<Engine> engine;
};

TEST_F(AssetsTest, MountsItsContentAndReplacesBundlesByName) {
  ASSERT_TRUE(assets().bundle("island"));
  writeFile(folder / "content/island.bundle", bundleOf("island", "oaks"));  // for the next start
  // Held across the mount below, to show that an asset in use keeps its text when its bundle is
  // replaced.
  const auto old = assets().find<BytesAsset>("island/text");
  EXPECT_EQ(old->text(), "palms");
  EXPECT_EQ(assets().find<BytesAsset>("island/nothing"), nullptr);
  EXPECT_EQ(assets().find<BytesAsset>("nowhere/text"), nullptr);
  EXPECT_EQ(assets().find<BytesAsset>(""), nullptr);
  // Where find() answers null, asset() throws.
  EXPECT_THROW(assets().asset("island/nothing", typeOf<BytesAsset>()), NotFoundError);

  // A second bundle named island takes the place of the first, and unmounting it does not bring
  // the first back.
  assets().mount(std::make_shared<Bundle>(bundleOf("island", "firs"), assets().kinds(), assets()));
  EXPECT_EQ(assets().find<BytesAsset>("island/text")->text(), "firs");
  EXPECT_EQ(old->text(), "palms");
  assets().unmount("island");
  EXPECT_EQ(assets().find<BytesAsset>("island/text"), nullptr);
}

// Preparing scene/start follows the paths its data names: start leads to next, next to picture and
// island/text. The path scene/nothing has no asset and does no harm. Nothing names scene/other, so
// it is made by the thread that first asks for it.
TEST_F(AssetsTest, WhatIsPreparedIsMadeOnceByOtherThreads) {
  struct Made : Asset {
    std::thread::id maker = std::this_thread::get_id();
  };
  static std::atomic<int> made;
  // A static keeps its value when the test is repeated in one process.
  made = 0;
  BundleWriter writer("scene");
  writer.add("scene/start", "data", bytesOf(R"({"parts": ["scene/next", "scene/nothing"]})"));
  writer.add("scene/next", "data", bytesOf(R"(["scene/picture", "island/text"])"));
  writer.add("scene/picture", "made", bytesOf("?"));
  writer.add("scene/other", "made", bytesOf("?"));
  writeFile(folder / "content/scene.bundle", writer.write());
  engine.reset();
  EngineOptions options;
  options.content = folder / "content";
  options.prepare = [](Assets& assets) {
    // The kind is added before prepare(), which needs it to make scene/picture.
    assets.kinds().add<Made>("made", [](const AssetSource&) { return ++made, std::make_shared<Made>(); });
    assets.prepare({"scene/start"});
  };
  engine = std::make_unique<Engine>(options);
  EXPECT_NE(assets().find<Made>("scene/picture")->maker, std::this_thread::get_id());
  EXPECT_EQ(assets().find<Made>("scene/other")->maker, std::this_thread::get_id());
  EXPECT_EQ(assets().find<BytesAsset>("island/text")->text(), "palms");
  assets().find<Made>("scene/picture");
  // One for picture while preparing, one for other on demand; finding picture again makes nothing
  // new.
  EXPECT_EQ(made, 2);
}

TEST_F(AssetsTest, ABundleThatIsNotAsItWasBuiltIsNamed) {
  // Taken away so that it has no part in the exact lists compared below.
  std::filesystem::remove(folder / "content/broken.bundle");
  BundleWriter local("Local");
  const Hash128 built = Hash128::of(bundleOf("island", "palms"));
  local.add("Local/manifest", "manifest",
            bytesOf(writeJson(Manifest({{"island.bundle", built, {}}}).write())));
  writeFile(folder / "content/Local", local.write());
  restart();
  EXPECT_EQ(assets().damagedBundles(), std::vector<std::string>());
  // One character differs, and the bundle is still well formed, so only the hash in the manifest
  // can tell. It is then not mounted at all.
  writeFile(folder / "content/island.bundle", bundleOf("island", "pa1ms"));
  restart();
  EXPECT_EQ(assets().damagedBundles(), std::vector<std::string>{"island.bundle"});
  EXPECT_EQ(assets().find<BytesAsset>("island/text"), nullptr);
}

TEST_F(AssetsTest, LoadsAlwaysCallBackInALaterStepWhileTheirOwnerLives) {
  std::string heard;
  const auto hear = [&](const std::shared_ptr<BytesAsset>& asset) {
    heard += asset ? asset->text() : "none";
    heard += ' ';
  };
  auto& host = engine->scene().create("host").add<Host>();
  auto& leaving = engine->scene().create("leaving").add<Host>();
  const auto load = assets().load<BytesAsset>("island/text", &host, hear);
  assets().load<BytesAsset>("island/nothing", &host, hear);
  assets().load<BytesAsset>("nowhere/text", &host, hear);
  // The path is right but the kind is not, which gives null just like a missing path.
  assets().load<DataAsset>("island/text", &host,
                           [&](const auto& asset) { heard += asset ? "data" : "none"; });
  assets().load<BytesAsset>("island/text", &leaving, hear);
  // Its owner goes before the frame, so this load stays unheard; otherwise a second "palms" would
  // appear.
  leaving.object().destroyNow();
  EXPECT_EQ(heard, "");
  EXPECT_FALSE(load.isDone());
  engine->frame(0.1);
  // Callbacks come in the order of the loads. The last "none" is from the DataAsset load, which
  // adds no space.
  EXPECT_EQ(heard, "palms none none none");
  EXPECT_EQ(load.asset(), assets().find<BytesAsset>("island/text"));
}

TEST_F(AssetsTest, ALoadCanBeAwaited) {
  std::string heard;
  // Both are passed as parameters, not captured: a coroutine keeps its parameters, while the
  // lambda itself is gone after this statement.
  engine->scene().create("host").add<Host>().startRoutine(
      [](Assets& assets, std::string& heard) -> Routine<> {
        heard = (co_await assets.load<BytesAsset>("island/text"))->text();
        if (!co_await assets.load<BytesAsset>("island/nothing")) heard += " none";
      }(assets(), heard));
  // The second load starts only once the first has arrived, so more than one frame is allowed for.
  for (int i = 0; i < 3; ++i) engine->frame(0.1);
  EXPECT_EQ(heard, "palms none");
}

TEST_F(AssetsTest, APictureCanComeFromAFileOfThisDevice) {
  writePng({{2, 1}, std::vector<Color32>(2)}, folder / "star.png");
  const auto load = assets().loadPicture("file://" + (folder / "star.png").string());
  const auto missing = assets().loadPicture("file:///nowhere.png");
  const auto foreign = assets().loadPicture((folder / "star.png").string());
  EXPECT_FALSE(load.isDone());
  engine->frame(0.1);
  ASSERT_TRUE(load.asset());
  EXPECT_EQ(load.asset()->size(), IVec2(2, 1));
  for (const auto& failed : {missing, foreign}) {
    EXPECT_TRUE(failed.isDone());
    EXPECT_EQ(failed.asset(), nullptr);
  }
}

TEST_F(AssetsTest, ABundleReleasedDuringALoadGivesNone) {
  const auto bundle = assets().bundle("island");
  const auto load = assets().load<BytesAsset>("island/text");
  // Released between load and frame: the load must still finish, with null, instead of handing out
  // a released asset.
  bundle->release(Bundle::Objects::release);
  engine->frame(0.1);
  EXPECT_TRUE(load.isDone());
  EXPECT_EQ(load.asset(), nullptr);
}

TEST_F(AssetsTest, APackagedBundleStaysInTheDownloadCacheUnderItsHash) {
  // The last part of the address is the name in the cache, and the bundle itself is read from the
  // content folder.
  const std::string address = "jar:file:///app/quav!/assets/DLC/island.bundle";
  const Hash128 hash = Hash128::of(bundleOf("island", "palms")),
                next = Hash128::of(bundleOf("island", "firs"));
  EXPECT_FALSE(assets().downloads().holds("island.bundle", hash));
  EXPECT_EQ(finished(BundleRequest::cached(*engine, address, hash)).error(), "");
  EXPECT_TRUE(assets().downloads().holds("island.bundle", hash));

  // Now it comes from there, in the next run too.
  writeFile(folder / "content/island.bundle", bundleOf("island", "firs"));
  // The content folder now holds firs, so palms can only come from the cache.
  restart();
  const auto textUnder = [&](Hash128 wanted) {
    const auto request = BundleRequest::cached(*engine, address, wanted);
    // Copied into a string, since the request and its bundle may go when the lambda returns.
    return std::string(finished(request).bundle()->load<BytesAsset>("island/text")->text());
  };
  EXPECT_EQ(textUnder(hash), "palms");
  EXPECT_EQ(textUnder(next), "firs");
  // The cache keeps one version for a name here: fetching next drove out the older hash.
  EXPECT_FALSE(assets().downloads().holds("island.bundle", hash));

  // What was damaged there is fetched again.
  writeFile(assets().downloads().file("island.bundle", next), bytesOf("rubbish"));
  EXPECT_EQ(textUnder(next), "firs");
}

TEST_F(AssetsTest, AServerIsOnlyAskedForWhatIsNotKeptInThatVersion) {
  std::atomic<int> asked = 0;
  const LocalServer server([&](const std::string& request) {
    ++asked;
    if (!request.starts_with("GET /island.bundle ")) return std::string("HTTP/1.1 404 Not Found\r\n\r\n");
    // The server sends the same bytes for both versions, so only the count shows whether it was
    // asked.
    const auto bundle = bundleOf("island", "corals");
    return "HTTP/1.1 200 OK\r\n\r\n" +
           std::string(reinterpret_cast<const char*>(bundle.data()), bundle.size());
  });
  // Version 1 is fetched, then found in the cache; version 2 is not there yet and costs a second
  // request.
  for (const auto& [version, expected] : {std::pair(1, 1), {1, 1}, {2, 2}}) {
    const auto request = BundleRequest::cached(*engine, server.url("/island.bundle"), version);
    EXPECT_EQ(finished(request).error(), "");
    EXPECT_EQ(request->bundle()->load<BytesAsset>("island/text")->text(), "corals");
    EXPECT_EQ(asked, expected);
  }
  // Asks the server although version 2 is kept, which makes three.
  EXPECT_EQ(finished(BundleRequest::uncached(*engine, server.url("/island.bundle"))).error(), "");
  EXPECT_EQ(asked, 3);
  EXPECT_NE(finished(BundleRequest::uncached(*engine, server.url("/nothing"))).error().find("404"),
            std::string::npos);
}

TEST_F(AssetsTest, ARequestThatFailsSaysWhy) {
  // In turn: no such file, a file that is no bundle, a path that climbs out of the folder even
  // though it leads to a real bundle, a scheme that is not supported, and no address.
  for (const char* address :
       {"jar:file:///app/quav!/assets/DLC/nothing.bundle", "jar:file:///app/quav!/assets/DLC/broken.bundle",
        "jar:file:///app/quav!/assets/DLC/../content/island.bundle", "ftp://server/island.bundle", ""}) {
    const auto request = BundleRequest::cached(*engine, address, 3);
    finished(request);
    EXPECT_NE(request->error(), "") << address;
    EXPECT_EQ(request->bundle(), nullptr) << address;
  }
}

}  // namespace
}  // namespace quav
