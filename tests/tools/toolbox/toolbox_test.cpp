#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <mutex>

#include "base/ordered_map.h"
#include "engine/assets/archive.h"
#include "engine/engine.h"
#include "engine/http/local_server.h"
#include "engine/platform/temporary_folder.h"
#include "engine/scene/scene.h"
#include "engine/text/label.h"
#include "json/json_serializer.h"
#include "tools/compare/deep_object_compare.h"
#include "tools/toolbox/android_manifest_merger.h"
#include "tools/toolbox/cloud_signature.h"
#include "tools/toolbox/dynamo_leaderboard.h"
#include "tools/toolbox/git_repository.h"
#include "tools/toolbox/http_connection_manager.h"
#include "tools/toolbox/s3_logging.h"

namespace quav {
namespace {

std::string answerOf(int status, const std::string& body, const std::string& headers = "") {
  return fmt::format("HTTP/1.1 {} Said\r\nContent-Length: {}\r\n{}\r\n{}", status, body.size(), headers,
                     body);
}

class ToolboxTest : public testing::Test {
 public:
  template <class Over>
  void runUntil(const Over& isOver) {
    for (int i = 0; i < 5000 && !isOver(); ++i) {
      engine.frame(0.001);
      usleep(1000);
    }
    ASSERT_TRUE(isOver());
  }
  // What the server was asked; its threads write it down.
  std::vector<std::string> asked() {
    const std::scoped_lock lock(mutex_);
    return asked_;
  }
  void note(const std::string& request) {
    const std::scoped_lock lock(mutex_);
    asked_.push_back(request);
  }

  Engine engine;

 private:
  std::mutex mutex_;
  std::vector<std::string> asked_;
};

// --- comparing

TEST(DeepCompare, NamesEachPlaceWhereTwoRecordsPart) {
  const struct {
    const char *first, *second, *lines;
  } cases[]{
      {R"({"a": [1, {"b": "x"}], "c": null})", R"({"c": null, "a": [1, {"b": "x"}]})", ""},
      {R"({"a": [1, {"b": "x"}, 3], "e": {"f": true}, "d": 5})",
       R"({"a": [1, {"b": "y"}], "e": {"f": false}, "d": 6, "g": 7})",
       "mismatch values for object:a.b. type:char :x: vs :y:\n"
       "mismatch list size for object:a 2 vs 3\n"
       "mismatch values for object:e.f type:bool :true: vs :false:\n"
       "mismatch values for object:d type:long :5: vs :6:\n"
       "NULL field value for object:  ob1=   and ob2=7\n"
       " error: 5 mismatches of 6\n"},
      {R"({"a": "tree", "b": ["x"], "c": {}, "d": 5, "e": 6})", R"({"a": "trap", "d": null, "e": 7})",
       "mismatch values for object:a. type:char :e: vs :a:\n"
       "mismatch values for object:a. type:char :e: vs :p:\n"
       "NULL list for object:b  list1=[\"x\"]   and list2=<NULL>\n"
       "NULL objects for object:c.  ob1={}   and ob2=\n"
       "NULL field value for object:  ob1=5   and ob2=\n"
       " error: 1 mismatches of 4\n"},
      {"1", "1.5", "type mismatch for object at  long::  long vs float\n error: 1 mismatches of 0\n"},
  };
  for (const auto& [first, second, lines] : cases)
    EXPECT_EQ(differences(JsonSerializer::Decode(first), JsonSerializer::Decode(second)), lines);

  Value ring = Table(), other = Table();
  ring.table()["next"] = ring;
  other.table()["next"] = Table();
  EXPECT_EQ(differences(ring, other), "recursion mismatch from:object:next.\n error: 1 mismatches of 1\n");
  ring.table().erase("next");
}

struct Chest {
  static void describe(TypeBuilder<Chest>& type) {
    type.fields<&Chest::prices, &Chest::size, &Chest::isOpen, &Chest::owner, &Chest::weight, &Chest::keys,
                &Chest::rank>();
  }
  OrderedMap<std::string, int> prices;
  std::uint8_t size = 0;
  bool isOpen = false;
  std::string owner;
  float weight = 0;
  std::vector<int> keys;
  std::optional<int> rank;
};

TEST(DeepCompare, OfATableByKeyOnlyTheFirstOnesKeysCount) {
  Chest first, second;
  first.prices = {{"gold", 1}, {"wood", 2}};
  second.prices = {{"gold", 3}, {"pearl", 4}};
  std::vector<std::string> lines;
  DeepObjectCompare compare([&](const std::string& line) { lines.push_back(line); });
  compare.compare("chests", first, second);
  EXPECT_EQ(lines, (std::vector<std::string>{"mismatch values for Chest:prices. type:long :1: vs :3:",
                                             "NULL objects for Chest:prices.  ob1=2   and ob2=",
                                             "chests error: 2 mismatches of 7"}));
  first.rank = 1;
  compare.compare("chests", first, second);
  EXPECT_EQ(lines.back(), "chests error: 1 mismatches of 7") << "what is missing counts alone, as below";
  first.keys = {1};
  compare.randomize(first);
  EXPECT_TRUE(first.prices.empty() && first.keys.empty());
  EXPECT_TRUE(first.size > 0 && first.weight > 0 && !first.owner.empty());
}

TEST_F(ToolboxTest, WhatALabelDescribesComesBackFromItsJson) {
  std::string lines;
  DeepObjectCompare compare([&](const std::string& line) { lines += line + "\n"; });
  auto &label = engine.scene().create("Written").add<Label>(),
       &copy = engine.scene().create("Read").add<Label>();
  compare.randomize(label);
  EXPECT_FALSE(label.text().empty());
  compare.compare("", label, copy);
  EXPECT_GT(std::ranges::count(lines, '\n'), 5);

  FieldContext context;
  Table written = FieldTraits<Label>::write(label, context).table();
  for (const char* name : {"anchors", "dimensionsChanged"}) written.erase(name);  // they name objects
  FieldTraits<Label>::read(copy, JsonSerializer::Decode(*JsonSerializer::Encode(written)), context);
  copy.setText(label.text() + "!");
  std::vector<std::string> found;
  DeepObjectCompare([&](const std::string& line) {
    if (!line.starts_with("mismatch values for Label:anchors.")) found.push_back(line);
  }).compare("", label, copy);
  ASSERT_EQ(found.size(), 2u) << found[1];
  EXPECT_TRUE(found[0].starts_with("mismatch list size for Label:text ")) << found[0];
}

// --- services

TEST_F(ToolboxTest, DownloadsAFewAtATimeAndKnowsHowFarItIs) {
  std::atomic<int> running = 0, most = 0;
  const LocalServer server([&](const std::string& request) {
    most = std::max<int>(most, ++running);
    usleep(20'000);
    --running;
    if (request.find("/missing") != request.npos) return answerOf(404, "not here");
    if (request.starts_with("HEAD")) return std::string("HTTP/1.1 200 OK\r\nContent-Length: 2500\r\n\r\n");
    return answerOf(200, std::string(2500, 'x'));
  });
  std::vector<std::string> told;
  HttpConnectionManager downloads(engine, 2, [&](const HttpConnection& done) {
    told.push_back(done.Url().substr(done.Url().rfind('/')) + " " + nameOf(done.Error));
  });
  downloads.HeadersOnly = true;
  std::vector<std::uintptr_t> ids;
  for (const char* path : {"/missing", "/a", "/b", "/c", "/d"})
    ids.push_back(downloads.addConnection(server.url(path)));

  using State = HttpConnectionManager::ConnectionState;
  downloads.start();
  downloads.stop();  // there is no download yet
  EXPECT_EQ(downloads.ActiveConnections(), 2);
  runUntil([&] { return downloads.State() == State::WaitForDownload; });
  EXPECT_EQ(told, std::vector<std::string>{"/missing RequestStream"});
  EXPECT_EQ(downloads.TotalContent(), 4 * 2500);
  EXPECT_EQ(downloads.PercentDone(), 0);
  EXPECT_EQ(downloads.addConnection(server.url("/late")), 0u);
  EXPECT_EQ(downloads.TotalConnection(), 5);
  downloads.start();
  runUntil([&] { return downloads.State() == State::FinishedWithErrors; });
  EXPECT_EQ(told.size(), 5u);
  EXPECT_EQ(downloads.PercentDone(), 1);
  EXPECT_EQ(downloads.getConnection(ids[0])->Data(), nullptr);
  EXPECT_EQ(downloads.getConnection(ids[4])->Data()->size(), 2500u);
  EXPECT_EQ(most, 2);
  downloads.Reset();
  EXPECT_EQ(downloads.State(), State::Idle);
  EXPECT_EQ(downloads.TotalConnection(), 0);
}

TEST_F(ToolboxTest, AnErrorCanEndAllThatHaveNotBegun) {
  const LocalServer server([](const std::string& request) {
    const bool isBad = request.starts_with("GET /bad");
    return answerOf(isBad ? 500 : 200, "x");
  });
  HttpConnectionManager downloads(engine, 1);
  downloads.StopOnError = true;
  std::vector<std::uintptr_t> ids;
  for (const char* path : {"/bad", "/next", "/later", "/last"})
    ids.push_back(downloads.addConnection(server.url(path)));
  downloads.start();
  runUntil([&] { return downloads.State() == HttpConnectionManager::ConnectionState::FinishedWithErrors; });
  const auto isAborted = [&](std::uintptr_t id) { return downloads.getConnection(id)->Aborted; };
  EXPECT_EQ(std::ranges::count_if(ids, isAborted), 2) << "the next one had begun";
  EXPECT_EQ(*downloads.getConnection(ids[1])->Data(), "x");
}

TEST_F(ToolboxTest, OneDownloadFollowsRedirectsAndGivesUpInTime) {
  const LocalServer server([&](const std::string& request) {
    note(request);
    if (request.find(" /moved") != request.npos) return answerOf(302, "", "Location: /there\r\n");
    if (request.find(" /round") != request.npos) return answerOf(302, "", "Location: /round\r\n");
    if (request.find(" /endless") != request.npos) return std::string("HTTP/1.1 200 OK\r\n\r\nand so on");
    if (request.find(" /slow") != request.npos) usleep(300'000);
    return answerOf(200, std::string(2500, 'x'));
  });
  using Error = HttpConnection::ConnectionError;
  const auto load = [&](const char* path, HttpHeaders form = {}, double frame = 0.001) {
    auto connection = std::make_unique<HttpConnection>(engine, server.url(path), std::move(form));
    connection->start();
    for (int i = 0; i < 5000 && !connection->Done; ++i) engine.frame(frame), usleep(1000);
    return connection;
  };
  HttpConnection moved(engine, server.url("/moved"));
  int pieces = 0;
  moved.progressCallback = [&](const HttpConnection&) { ++pieces; };
  moved.startContentLength();
  moved.start();  // not before the answer
  runUntil([&] { return moved.Done; });
  EXPECT_EQ(moved.ContentLength, 2500);
  EXPECT_EQ(moved.LastUrl, server.url("/there"));
  moved.start();
  runUntil([&] { return moved.Done; });
  EXPECT_EQ(moved.ReadLength, 2500);
  EXPECT_GE(pieces, 3);

  const auto form = load("/form", {{"a", "1"}, {"b", "%20"}});
  EXPECT_EQ(form->Error, Error::None);
  EXPECT_EQ(form->FullUrl(), server.url("/form?a=1&b=%20"));
  EXPECT_TRUE(asked().back().starts_with("POST /form HTTP") && asked().back().ends_with("\r\n\r\na=1&b=%20"));

  EXPECT_EQ(*load("/endless")->Data(), "") << "nobody knows when that would be over";
  EXPECT_EQ(load("/round")->Error, Error::Read);
  EXPECT_EQ(load("/slow", {}, 1)->Error, Error::Timeout);
  EXPECT_EQ(load("/slow")->Error, Error::None);
}

TEST_F(ToolboxTest, StoppedDownloadsEnd) {
  const LocalServer server([](const std::string& request) {
    if (request.starts_with("GET")) usleep(300'000);
    return answerOf(200, request.starts_with("GET") ? "late" : "");
  });
  HttpConnectionManager downloads(engine, 1);
  std::vector<std::uintptr_t> ids;
  for (const char* path : {"/a", "/b"}) ids.push_back(downloads.addConnection(server.url(path)));
  using State = HttpConnectionManager::ConnectionState;
  downloads.start();
  runUntil([&] { return downloads.State() == State::Downloading; });
  downloads.stop();
  EXPECT_EQ(downloads.State(), State::Aborting);
  runUntil([&] { return downloads.State() == State::Aborted; });
  for (const auto id : ids) EXPECT_TRUE(downloads.getConnection(id)->Aborted);
  EXPECT_EQ(downloads.getConnection(ids[0])->Error, HttpConnection::ConnectionError::Aborted);

  std::optional<HttpConnectionManager> left(std::in_place, engine, 1);
  left->addConnection(server.url("/a"));
  left->start();
  runUntil([&] { return left->State() == State::Downloading; });
  left.reset();
  for (int i = 0; i < 400; ++i) engine.frame(0.001), usleep(1000);  // nobody comes back to it
}

TEST_F(ToolboxTest, LeaderboardsAnswerManyRequestsAtOnce) {
  const LocalServer server([&](const std::string& request) {
    note(request.substr(request.find("\r\n\r\n") + 4));
    return answerOf(200,
                    R"([{"result": {"name": "weekly", "limit": 10, "playerRank": 4, "playerSore": 5000000000,
      "entries": [{"userId": "ada", "meta": "m", "score": 7, "gameData": {}}]}},
      {"result": true}, {"error": "no such table"}])");
  });
  DynamoLeaderboard requests;
  requests.requestTop({"scores", "weekly"}, 10)
      .postScore({"scores", "weekly", "m", "ada", {{"a", "b"}}}, 1234);
  std::optional<DynamoLeaderboard::Answer> answer;
  const auto ask = [&]() -> Routine<> { answer = co_await requests.send(server.url("/dev/db")); };
  engine.routines().start(ask());
  requests.requestTop({"too", "late"}, 1);
  runUntil([&] { return answer.has_value(); });

  const Value expected = JsonSerializer::Decode(R"({"requests": [
    {"table": "scores", "leaderboard": "weekly", "meta": "", "userId": "", "info": {}, "request": 10},
    {"table": "scores", "leaderboard": "weekly", "meta": "m", "userId": "ada", "info": {"a": "b"}, "score": 1234}]})");
  EXPECT_EQ(differences(JsonSerializer::Decode(asked().at(0)), expected), "");
  ASSERT_TRUE(answer->responses && answer->responses->size() == 3);
  const auto& top = (*answer->responses)[0].leaderboard;
  ASSERT_TRUE(top);
  EXPECT_EQ(top->playerScore, 5'000'000'000) << "scores are long";
  EXPECT_EQ(top->entries.at(0).userId, "ada");
  EXPECT_EQ((*answer->responses)[1].isAccepted, true);
  EXPECT_EQ((*answer->responses)[2].error.text(), "no such table");
}

// The example that the storage's makers publish.
TEST(CloudSignature, IsTheOneThatTheStorageExpects) {
  HttpRequest request("GET", "https://examplebucket.s3.amazonaws.com/test.txt");
  request.headers = {{"Range", "bytes=0-9"}};
  signRequest(request, {"AKIAIOSFODNN7EXAMPLE", "wJalrXUtnFEMI/K7MDENG/bPxRfiCYEXAMPLEKEY", ""}, "us-east-1",
              "s3", 1'369'353'600'000);
  EXPECT_EQ(request.headers.back().second,
            "AWS4-HMAC-SHA256 Credential=AKIAIOSFODNN7EXAMPLE/20130524/us-east-1/s3/aws4_request,"
            "SignedHeaders=host;range;x-amz-content-sha256;x-amz-date,"
            "Signature=f0e8bdb87c964420e857bd35b5d6ed310bd44f0170aba48dd91039c6036bdb41");
}

TEST_F(ToolboxTest, ALogIsSentPackedAndAsAGuest) {
  const LocalServer server([&](const std::string& request) {
    note(request);
    if (request.find("GetId") != request.npos) return answerOf(200, R"({"IdentityId": "guest 1"})");
    if (request.find("GetCredentials") != request.npos) {
      return answerOf(200, R"({"Credentials": {"AccessKeyId": "K", "SecretKey": "S", "SessionToken": "T"}})");
    }
    return answerOf(request.find("refused") == request.npos ? 200 : 403, "");
  });
  setenv("QUAV_LOG_POOL", "us-east-1:pool", 1);
  setenv("QUAV_LOG_IDENTITIES", server.url("/identities").c_str(), 1);
  setenv("QUAV_LOG_STORAGE", server.url("").c_str(), 1);
  const auto post = [&](const char* name) {
    std::optional<bool> isSent;
    const auto send = [&]() -> Routine<> { isSent = co_await S3Logging::PostObject(name, "what happened"); };
    engine.routines().start(send());
    runUntil([&] { return isSent.has_value(); });
    return isSent.value_or(false);
  };
  EXPECT_TRUE(post("my report.txt"));
  const std::string sent = asked().at(2);
  EXPECT_TRUE(sent.starts_with("PUT /vyk-logs/quav2_reporter/my%20report.zip ")) << sent.substr(0, 200);
  EXPECT_NE(sent.find("x-amz-security-token: T"), sent.npos);
  EXPECT_EQ(sent.find("S\r\n"), sent.npos) << "the secret stays here";
  const std::string zip = sent.substr(sent.find("\r\n\r\n") + 4);
  const auto bytes = std::as_bytes(std::span(zip));
  EXPECT_EQ(Archive({bytes.begin(), bytes.end()}).read("my report.txt").size(), 13u);

  EXPECT_FALSE(post("refused"));
  unsetenv("QUAV_LOG_POOL");
}

// --- building

TEST(AndroidManifest, GetsWhatIsMissingOnce) {
  pugi::xml_document manifest;
  manifest.load_string(R"(<manifest xmlns:android="http://schemas.android.com/apk/res/android">
    <uses-permission android:name="com.android.vending.BILLING"/>
    <application><receiver android:name="com.amazon.inapp.purchasing.ResponseReceiver"/></application></manifest>)");
  const auto count = [&](const char* path) { return manifest.select_nodes(path).size(); };
  for (int i = 0; i < 2; ++i) {
    for (const char* group : {"google", "google_service", "samsung"})
      AndroidManifestMerger::addElements(manifest, group);
    EXPECT_EQ(count("manifest/uses-permission"), 2u);
    EXPECT_EQ(count("manifest/application/activity"), 4u);
    EXPECT_EQ(count("manifest/application/receiver/intent-filter/action"), 3u);
  }
  AndroidManifestMerger::removeElements(manifest, "old_amazon");
  AndroidManifestMerger::removeElements(manifest, "amazon");
  EXPECT_EQ(count("//receiver"), 1u);
  EXPECT_THROW(AndroidManifestMerger::addElements(manifest, "gogle"), ArgumentError);
}

TEST(GitRepository, CommitsAndPushesWhateverTheMessageSays) {
  namespace fs = std::filesystem;
  const TemporaryFolder temporary;
  const fs::path folder = temporary.path / "its work";
  fs::create_directories(folder);
  const std::string origin = (folder / "origin").string(), copy = (folder / "copy").string();
  // A new repository is a clone of nothing.
  const auto git = [](std::vector<std::string> words) { return Git::run(words.front(), std::move(words)); };
  ASSERT_EQ(git({"init", "--quiet", "--bare", origin}).ReturnCode, 0);
  const Git::Repository repository(copy);
  ASSERT_EQ(repository.Clone(origin).ReturnCode, 0);
  for (const auto& [name, value] :
       {std::pair("user.name", "Tester"), std::pair("user.email", "t@example.org")})
    git({"-C", copy, "config", name, value});

  EXPECT_NE(repository.Commit("nothing to commit").ReturnCode, 0);
  std::ofstream(folder / "copy/data.json") << "{}";
  git({"-C", copy, "add", "data.json"});
  const std::string message = R"(it's "quoted" \ $(touch pwned))";
  EXPECT_EQ(repository.Commit(message).ReturnCode, 0);
  EXPECT_EQ(repository.Push().ReturnCode, 0);
  EXPECT_NE(git({"-C", origin, "log", "--all", "--format=%s"}).Output.find(": " + message + "\n"),
            std::string::npos);
  EXPECT_FALSE(repository.Clone(origin).Error.empty()) << "there is one already";
}

}  // namespace
}  // namespace quav
