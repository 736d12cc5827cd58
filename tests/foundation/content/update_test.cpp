#include "foundation/content/delivery_test.h"
#include "foundation/files/vfs.h"

namespace quav {
namespace {

class UpdateTest : public DeliveryTest {
 public:
  UpdateTest() {
    package(7, {{"island", textBundle("island", "palms")}, {"ui", textBundle("ui", "buttons")}});
  }

  struct Outcome {
    std::vector<std::string> errors, questions, statuses;
    float lastNumerator = 0;
    std::optional<std::pair<bool, std::int32_t>> ended;
  };
  Outcome update(std::int32_t version, const std::string& address, bool accept = true) {
    Outcome outcome;
    Tracked listener;
    GlobalLookupManager& lookup = manager();
    lookup.OnError.subscribe(&listener, [&](DLCError, const std::string& description, const std::string&) {
      outcome.errors.push_back(description);
    });
    lookup.OnStatusUpdate.subscribe(&listener, [&](const GlobalLookupManager::StatusUpdate& update) {
      EXPECT_LE(update.numerator, update.denominator + 0.01f);
      outcome.lastNumerator = update.numerator;
      if (outcome.statuses.empty() || outcome.statuses.back() != update.status)
        outcome.statuses.push_back(update.status);
    });
    lookup.OnDLCEnded.subscribe(&listener,
                                [&](bool success, std::int32_t ended) { outcome.ended = {success, ended}; });
    lookup.OnRequestLargeDownload = [&](const std::string& size) {
      outcome.questions.push_back(size);
      engine->post([&, accept] { lookup.SetLargeDownloadResponse(accept); });
    };
    finish(lookup.UpdateDLC(version, address));
    return outcome;
  }
  using Ended = std::optional<std::pair<bool, std::int32_t>>;
  using Names = std::vector<std::string>;
};

TEST_F(UpdateTest, StartsWithThePackagedContent) {
  finish(manager().Startup());
  EXPECT_EQ(manager().error, DLCError::None);
  EXPECT_EQ(manager().localVersion, 7);
  EXPECT_EQ(manager().currentVersion(), 7);
  EXPECT_FALSE(manager().IsReady());

  const Outcome outcome = update(7, "");
  EXPECT_EQ(outcome.ended, Ended({true, 7}));
  EXPECT_EQ(outcome.errors, Names());
  EXPECT_EQ(outcome.questions, Names());
  EXPECT_TRUE(manager().IsReady());
  EXPECT_EQ(asked(), Names());

  restart();
  finish(manager().Startup());
  EXPECT_EQ(manager().serverVersion, 7);
}

TEST_F(UpdateTest, FetchesOnlyWhatTheServerHasAnew) {
  serve(9, {{"island", textBundle("island", "palms")}, {"ui", textBundle("ui", "new buttons")}});
  finish(manager().Startup());
  Outcome outcome = update(9, url());
  EXPECT_EQ(outcome.ended, Ended({true, 9}));
  EXPECT_EQ(outcome.questions.size(), 1u);
  EXPECT_EQ(asked(), (Names{"Server", "Master", "bundles.json", "ui.bundle"}));
  EXPECT_EQ(outcome.statuses,
            (Names{"DLC_PREPARING_CONTENT", "DLC_DECOMPRESSING_CONTENT", "DLC_DOWNLOADING_CONTENT"}));
  EXPECT_EQ(manager().currentVersion(), 9);

  restart();
  finish(manager().Startup());
  EXPECT_EQ(manager().currentVersion(), 9);
  EXPECT_EQ(manager().GetURL(false), url());
  outcome = update(9, url());
  EXPECT_EQ(outcome.ended, Ended({true, 9}));
  EXPECT_EQ(asked(), Names());
}

TEST_F(UpdateTest, ABundleOfTheServerAloneIsNeverTakenFromThePackage) {
  TestContent content{{"island", textBundle("island", "palms")}, {"ui", textBundle("ui", "buttons")}};
  content["island"].property.serverOnly = true;
  package(7, content);
  serve(7, content);
  finish(manager().Startup());
  update(7, url());
  // The master bundle is the packaged one, since both builds are the same.
  EXPECT_EQ(asked(), (Names{"Server", "bundles.json", "island.bundle"}));
}

TEST_F(UpdateTest, APlayerCanRefuseADownloadOfKnownSize) {
  const TestContent content{{"ui", textBundle("ui", "new buttons")},
                            {"island", textBundle("island", "palms")}};
  serve(9, content);
  finish(manager().Startup());
  Outcome outcome = update(9, url(), false);
  EXPECT_EQ(manager().error, DLCError::RemoteBundle4);
  EXPECT_EQ(outcome.errors, Names{"ERROR_DLC_REMOTEBUNDLE_4"});
  EXPECT_EQ(outcome.questions,
            Names{GlobalLookupManager::ConvertToHumanReadable(content.at("ui").bytes.size())});
  EXPECT_EQ(outcome.ended, Ended({false, 9}));
  EXPECT_EQ(outcome.lastNumerator, 0) << "nobody reads that all has come";
  EXPECT_EQ(asked(), (Names{"Server", "Master", "bundles.json"}));

  manager().error = DLCError::None;
  answer("bundles.json", {{"", bytesOf(R"({"ui.bundle": {"size": -5}, "island.bundle": 3})")}});
  outcome = update(9, url(), false);
  EXPECT_EQ(outcome.questions, Names());
  EXPECT_EQ(outcome.ended, Ended({true, 9}));
}

TEST_F(UpdateTest, WhatTheServerGetsWrongLeavesNothingHalfDone) {
  const TestContent content{{"island", textBundle("island", "firs")}, {"ui", textBundle("ui", "buttons")}};
  BundleWriter noManifest("Server");
  noManifest.add("Server/other", "bytes", bytesOf(""));
  BundleWriter damaged("Assets");
  damaged.add(std::string(lookupDataPath), "data", bytesOf(R"({"version": "x"})"));
  const struct {
    const char* file;
    Files answer;
    DLCError error;
  } cases[]{
      {"Server", {}, DLCError::RemoteBundle2},
      {"Server", {{"", bytesOf("no bundle")}}, DLCError::RemoteBundle2},
      {"Server", {{"", noManifest.write()}}, DLCError::RemoteBundle2},
      {"Master", {}, DLCError::RemoteBundle1},
      {"Master", {{"", damaged.write()}}, DLCError::RemoteBundle1},
  };
  for (const auto& [file, wrong, error] : cases) {
    std::filesystem::remove_all(folder / "data");
    restart();
    serve(9, content);
    answer(file, wrong);
    finish(manager().Startup());
    Outcome outcome = update(9, url());
    EXPECT_EQ(manager().error, error) << file;
    EXPECT_EQ(outcome.errors.size(), 1u) << file;
    EXPECT_EQ(outcome.ended, std::nullopt) << file;
    EXPECT_FALSE(manager().IsReady());
    EXPECT_EQ(manager().GetURL(false), "");
    EXPECT_EQ(manager().currentVersion(), 7);

    // The same version again, once the server has been mended.
    serve(9, content);
    manager().error = DLCError::None;
    EXPECT_EQ(update(9, url()).ended, Ended({true, 9})) << file;
    asked();
  }
}

TEST_F(UpdateTest, AnUpdateEndsTheOneBeforeWhereverItStands) {
  serve(9, {{"island", textBundle("island", "firs")}, {"ui", textBundle("ui", "buttons")}});
  for (int frames = 0; frames < 12; ++frames) {
    std::filesystem::remove_all(folder / "data");
    restart();
    finish(manager().Startup());
    const RoutineHandle first = manager().UpdateDLC(8, "http://127.0.0.1:1/");
    for (int i = 0; i < frames; ++i) engine->frame(0.1);
    const RoutineHandle second = manager().UpdateDLC(8, url());
    for (int i = 0; i < frames; ++i) engine->frame(0.1);
    manager().error = DLCError::None;
    EXPECT_EQ(update(9, url()).ended, Ended({true, 9})) << frames;
    EXPECT_FALSE(first.running() || second.running());
    EXPECT_EQ(manager().GetURL(false), url());
    EXPECT_TRUE(manager().IsReady());
  }
}

TEST_F(UpdateTest, ABundleOtherThanTheOneAskedForIsNeverKept) {
  const TestContent content{{"island", textBundle("island", "firs")}, {"ui", textBundle("ui", "buttons")}};
  finish(manager().Startup());
  serve(9, content);
  EXPECT_EQ(update(9, url()).ended, Ended({true, 9}));
  const Hash128 working = Hash128::of(content.at("island").bytes);

  serve(10, {{"island", textBundle("island", "oaks")}});
  answer("island.bundle", {{"", textBundle("island", "the oaks of another build").bytes}});
  EXPECT_EQ(update(10, url()).errors, Names{"ERROR_DLC_REMOTEBUNDLE_3"});
  EXPECT_TRUE(engine->assets().downloads().holds("island.bundle", working));

  serve(10, {{"island", textBundle("island", "oaks")}});
  manager().error = DLCError::None;
  EXPECT_EQ(update(10, url()).ended, Ended({true, 10}));
  EXPECT_FALSE(engine->assets().downloads().holds("island.bundle", working));
}

TEST_F(UpdateTest, ABundleThatIsNoLongerListedLeavesTheDisk) {
  const TestBundle winter = textBundle("winter", "snow"), ui = textBundle("ui", "new buttons");
  const auto isKept = [&](const char* name, const TestBundle& bundle) {
    return engine->assets().downloads().holds(name, Hash128::of(bundle.bytes));
  };
  finish(manager().Startup());
  serve(9, {{"winter", winter}, {"ui", ui}});
  EXPECT_EQ(update(9, url()).ended, Ended({true, 9}));
  EXPECT_TRUE(isKept("winter.bundle", winter));
  serve(10, {{"ui", ui}});
  EXPECT_EQ(update(10, url()).ended, Ended({true, 10}));
  EXPECT_FALSE(isKept("winter.bundle", winter));
  EXPECT_TRUE(isKept("ui.bundle", ui));
}

TEST_F(UpdateTest, AManifestThatPromisedTooMuchIsAskedForAgain) {
  finish(manager().Startup());
  for (const char* missing : {"island.bundle", "Master"}) {
    const std::int32_t version = manager().currentVersion() + 1;
    serve(version, {{"island", textBundle("island", missing)}, {"ui", textBundle("ui", "buttons")}});
    answer(missing, {});
    EXPECT_EQ(update(version, url()).errors.size(), 1u);
    serve(version, {{"ui", textBundle("ui", "buttons")}});
    manager().error = DLCError::None;
    EXPECT_EQ(update(version, url()).ended, Ended({true, version})) << missing;
  }
}

TEST_F(UpdateTest, OnlyARequiredBundleEndsAnUpdate) {
  TestContent content{{"island", textBundle("island", "firs")}, {"ui", textBundle("ui", "new buttons")}};
  content["island"].property.required = false;
  serve(9, content);
  answer("island.bundle", {});
  finish(manager().Startup());
  EXPECT_EQ(update(9, url()).ended, Ended({true, 9}));

  content["island"].property.required = true;
  serve(10, content);
  answer("island.bundle", {});
  const Outcome outcome = update(10, url());
  EXPECT_EQ(outcome.errors, Names{"ERROR_DLC_REMOTEBUNDLE_3"});
  EXPECT_EQ(outcome.ended, Ended({false, 10}));
}

TEST_F(UpdateTest, WithoutALineOrRoomOnTheDiskItGoesOn) {
  std::string nobody;
  {
    nobody = LocalServer([](const auto&) { return ""; }).url("/");
  }
  finish(manager().Startup());
  EXPECT_EQ(update(9, nobody).errors, Names{"ERROR_DLC_REMOTEBUNDLE_2"});

  std::filesystem::remove_all(folder / "data");
  writeFile(folder / "data", bytesOf("a file where the folder should be: nothing can be written"));
  restart();
  serve(9, {{"ui", textBundle("ui", "new buttons")}});
  finish(manager().Startup());
  EXPECT_EQ(manager().localVersion, 7);
  EXPECT_EQ(update(9, url()).ended, Ended({true, 9}));
  EXPECT_TRUE(manager().IsReady());
}

TEST_F(UpdateTest, ADamagedRecordOfTheLastRunCountsAsNone) {
  const struct {
    std::string bytes;
    std::int32_t server;
    std::string address;
  } cases[]{
      {"", 1, ""},
      {std::string("\3\0\0\0\2\0", 6), 1, ""},
      {std::string("\3\0\0\0\2\0\0\0", 8), 2, ""},
      {std::string("\3\0\0\0\2\0\0\0\2a/", 11), 2, "a/"},
      {std::string("\3\0\0\0\2\0\0\0\xff\xff\xff\xff\x0f", 13), 2, ""},
  };
  finish(manager().Startup());
  const auto files = VFS::find("cache", "", "dlcinfo", false);
  ASSERT_EQ(files.size(), 1u);
  for (const auto& [bytes, server, address] : cases) {
    VFS::WriteFile("cache:dlcinfo", bytesOf(bytes));
    restart();
    finish(manager().Startup());
    EXPECT_EQ(manager().serverVersion, server);
    EXPECT_EQ(manager().GetURL(false), address);
  }
}

TEST_F(UpdateTest, SizesAreReadable) {
  for (const auto& [bytes, text] : {std::pair(0LL, "0 bytes"),
                                    {1023, "1023 bytes"},
                                    {1024, "1.0kb"},
                                    {1280, "1.2kb"},
                                    {1792, "1.8kb"},
                                    {1 << 20, "1.0mb"},
                                    {1 << 30, "1.0gb"}}) {
    EXPECT_EQ(GlobalLookupManager::ConvertToHumanReadable(bytes), text);
  }
}

TEST_F(UpdateTest, WhatIsNotFetchedYetIsListedWithWhatItNeeds) {
  const Manifest manifest(
      {{"a", {1, 1}, {"b"}}, {"b", {1, 2}, {}}, {"c", {1, 3}, {"b", "d"}}, {"d", {1, 4}, {}}});
  const GlobalLookupData data{1, {{"c", false}, {"a", true}, {"d", false}}, {}};
  const auto [initial, remaining] = GlobalLookupManager::GetBundleCollections(data, manifest);
  EXPECT_EQ(initial, (Names{"a", "b"}));
  EXPECT_EQ(remaining, (Names{"c", "d"}));
}

}  // namespace
}  // namespace quav
