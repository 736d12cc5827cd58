// What developers now and then need: ./run builds it as build/release/toolbox. docs/tools.md explains it.

#include <fmt/format.h>

#include <chrono>
#include <filesystem>
#include <map>
#include <set>
#include <thread>

#include "base/log.h"
#include "base/numbers.h"
#include "engine/assets/files.h"
#include "engine/engine.h"
#include "foundation/files/save_container.h"
#include "foundation/xml/xml_helper.h"
#include "json/json_serializer.h"
#include "model/catalogue/game_static_state.h"
#include "tools/catalogue.h"
#include "tools/compare/deep_object_compare.h"
#include "tools/toolbox/android_manifest_merger.h"
#include "tools/toolbox/dynamo_leaderboard.h"
#include "tools/toolbox/git_repository.h"
#include "tools/toolbox/http_connection_manager.h"
#include "tools/toolbox/s3_logging.h"

namespace quav {
namespace {

using Words = std::vector<std::string>;

constexpr const char* usage = R"(toolbox COMMAND
  compare A B                      where two saves or JSON files differ
  download FOLDER URL...           many files, four at a time
  send-log FILE                    to the developers' storage
  top TABLE BOARD COUNT            the best of a leaderboard in the cloud
  post-score TABLE BOARD USER SCORE
  manifest FILE +GROUP -GROUP...   adds and removes what stores need in an Android manifest:
                                   common, storage, google, google_service, amazon, old_amazon, samsung
  commit FOLDER MESSAGE            commits all changes of a working copy and pushes them
  tables FOLDER                    the catalogue for spreadsheets: recipes, structures, items, recipe
                                   books and loot tables
)";

void finish(Engine& engine, const std::function<bool()>& isOver) {
  while (!isOver()) {
    engine.frame(0.01);
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
}

// Its error, if there is one, goes on here.
template <class T>
T resultOf(Engine& engine, Routine<T> work) {
  std::optional<T> result;
  std::exception_ptr error;
  const auto wait = [](Routine<T> work, std::optional<T>& result, std::exception_ptr& error) -> Routine<> {
    try {
      result = co_await std::move(work);
    } catch (...) {
      error = std::current_exception();
    }
  };
  engine.routines().start(wait(std::move(work), result, error));
  finish(engine, [&] { return result || error; });
  if (error) std::rethrow_exception(error);
  return std::move(*result);
}

std::string textOf(const std::filesystem::path& file) {
  const auto bytes = readFile(file);
  return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

bool compare(Engine&, const Words& words) {
  const auto read = [](const std::string& file) {
    bool isRead = false;
    const auto bytes = unpackSave(readFile(file), "", "");
    const Value value =
        JsonSerializer::Decode({reinterpret_cast<const char*>(bytes.data()), bytes.size()}, isRead);
    if (!isRead) throw FormatError(file + " is no JSON");
    return value;
  };
  bool isSame = true;
  const auto tell = [&](const std::string& line) {
    isSame = false;
    fmt::print("{}\n", line);
  };
  DeepObjectCompare(tell).compare(words[1], read(words[0]), read(words[1]));
  if (isSame) fmt::print("no difference\n");
  return isSame;
}

// The end of an address, if that can be the name of a file.
std::string fileNameOf(std::string url) {
  url.resize(std::min(url.find_first_of("?#"), url.size()));
  const std::string name = url.substr(url.rfind('/') + 1);
  if (name.empty() || name == "." || name == "..") throw ArgumentError(url + " names no file");
  return name;
}

bool download(Engine& engine, const Words& words) {
  constexpr int atOnce = 4;
  std::vector<std::string> withoutLength;
  HttpConnectionManager downloads(engine, atOnce, [&](const HttpConnection& done) {
    if (done.Error != HttpConnection::ConnectionError::None) return;
    if (done.ContentLength < 0) return withoutLength.push_back(done.Url());
    writeFile(std::filesystem::path(words[0]) / fileNameOf(done.Url()),
              std::as_bytes(std::span(*done.Data())));
  });
  std::set<std::string> files;
  for (std::size_t i = 1; i < words.size(); ++i) {
    const std::string file = fileNameOf(words[i]);
    if (!files.insert(file).second) throw ArgumentError("two of these files are called " + file);
    downloads.addConnection(words[i]);
  }
  downloads.start();
  using State = HttpConnectionManager::ConnectionState;
  finish(engine, [&] {
    fmt::print(stderr, "\r{:3.0f}%", downloads.PercentDone() * 100);
    return downloads.State() == State::Finished || downloads.State() == State::FinishedWithErrors;
  });
  fmt::print(stderr, "\n");
  bool isWhole = downloads.State() == State::Finished;
  for (const std::string& url : withoutLength) {  // pages that are made as they are sent
    const HttpCall page = engine.http().send(url);
    finish(engine, [&] { return page.isAnswered(); });
    isWhole = isWhole && page.answer().isSuccess();
    if (page.answer().isSuccess())
      writeFile(std::filesystem::path(words[0]) / fileNameOf(url),
                std::as_bytes(std::span(page.answer().body)));
  }
  return isWhole;
}

bool sendLog(Engine& engine, const Words& words) {
  return resultOf(engine,
                  S3Logging::PostObject(std::filesystem::path(words[0]).filename(), textOf(words[0])));
}

const DynamoLeaderboard::Response& onlyOne(const DynamoLeaderboard::Answer& answer) {
  if (!answer.responses || answer.responses->empty())
    throw Error(fmt::format("the leaderboards did not answer: status {}", answer.status));
  const auto& response = answer.responses->front();
  if (!response.error.isNull()) throw Error(JsonSerializer::Encode(response.error).value_or("an error"));
  return response;
}

std::string leaderboards() { return DynamoLeaderboard::url(DynamoLeaderboard::Environment::Development); }

bool top(Engine& engine, const Words& words) {
  DynamoLeaderboard requests;
  requests.requestTop({words[0], words[1]}, parseNumber<std::int32_t>(words[2]));
  const auto answer = resultOf(engine, requests.send(leaderboards()));
  const auto& found = onlyOne(answer).leaderboard;
  if (!found) return false;
  for (const auto& entry : found->entries) fmt::print("{}({}-{})\n", entry.score, entry.userId, entry.meta);
  return true;
}

bool postScore(Engine& engine, const Words& words) {
  DynamoLeaderboard requests;
  requests.postScore({words[0], words[1], "", words[2]}, parseNumber<std::int64_t>(words[3]));
  const auto answer = resultOf(engine, requests.send(leaderboards()));
  return onlyOne(answer).isAccepted.value_or(false);
}

bool manifest(Engine&, const Words& words) {
  pugi::xml_document document;
  constexpr unsigned all = pugi::parse_full;
  if (const auto result = document.load_file(words[0].c_str(), all); !result)
    throw FormatError(words[0] + ": " + result.description());
  for (std::size_t i = 1; i < words.size(); ++i) {
    const std::string group = words[i].substr(1);
    if (words[i].starts_with('+')) {
      AndroidManifestMerger::addElements(document, group);
    } else if (words[i].starts_with('-')) {
      AndroidManifestMerger::removeElements(document, group);
    } else {
      throw ArgumentError(words[i] + " begins with neither + nor -");
    }
  }
  return document.save_file(words[0].c_str(), "  ");
}

bool commit(Engine&, const Words& words) {
  const Git::Repository repository(words[0]);
  return repository.Commit(words[1]).ReturnCode == 0 && repository.Push().ReturnCode == 0;
}

bool tables(Engine& engine, const Words& words) {
  loadCatalogue(engine);
  const GameStaticState& catalogue = *GameServerState::Instance().getStaticData();
  for (const auto& [name, table] : {std::pair("recipes.csv", catalogue.generateRecipeCSV()),
                                    {"structures.csv", catalogue.generateStructureCSV()},
                                    {"items.csv", catalogue.generateItemCSV()},
                                    {"recipe_books.csv", catalogue.generateRecipeBooksCSV()},
                                    {"loot_tables.csv", catalogue.generateLootTableCSV()}}) {
    writeFile(std::filesystem::path(words[0]) / name, std::as_bytes(std::span(table)));
  }
  return true;
}

struct Command {
  std::size_t fewest, most;  // words
  bool (*run)(Engine&, const Words&);
};

int run(const Words& words) {
  constexpr std::size_t any = 1000;
  static const std::map<std::string, Command> commands{
      {"compare", {2, 2, compare}}, {"download", {2, any, download}},  {"send-log", {1, 1, sendLog}},
      {"top", {3, 3, top}},         {"post-score", {4, 4, postScore}}, {"manifest", {2, any, manifest}},
      {"commit", {2, 2, commit}},   {"tables", {1, 1, tables}},
  };
  const auto found = words.empty() ? commands.end() : commands.find(words[0]);
  const std::size_t count = words.size() - 1;
  if (found == commands.end() || count < found->second.fewest || count > found->second.most) {
    const bool isAsked = !words.empty() && words[0] == "--help";
    fmt::print(isAsked ? stdout : stderr, "{}", usage);
    return isAsked ? EXIT_SUCCESS : 2;
  }
  const auto program = std::filesystem::read_symlink("/proc/self/exe");
  Engine engine({.content = program.parent_path() / "content"});
  return found->second.run(engine, {words.begin() + 1, words.end()}) ? EXIT_SUCCESS : EXIT_FAILURE;
}

}  // namespace
}  // namespace quav

int main(int count, char** words) {
  try {
    quav::Log::setVerbose(true);  // some commands answer by what they log
    return quav::run({words + 1, words + count});
  } catch (const std::exception& error) {
    fmt::print(stderr, "toolbox: {}\n", error.what());
    return EXIT_FAILURE;
  }
}
