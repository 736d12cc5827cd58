// The servers of the game for whoever plays on this machine: ./run --server http://127.0.0.1:8080/

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <optional>
#include <thread>

#include "base/error.h"
#include "base/log.h"
#include "client/game_server_state.h"
#include "engine/assets/assets.h"
#include "engine/engine.h"
#include "model/catalogue/all_data.h"
#include "tools/catalogue.h"
#include "tools/practice_server/practice_server.h"
#include "tools/practice_server/practice_web.h"

namespace quav {
namespace {

constexpr const char* usage =
    "practice_server [--port N] [--data FOLDER] [--content FOLDER]\n"
    "\n"
    "Keeps its players in FOLDER. What it shall do wrong next is told by the web address /practice/HOW:\n"
    "hang, cut, twice, reject, forget, catalogue, coupons or mail.\n";

struct Options {
  int port = 8080;  // 0: any that is free
  std::filesystem::path data = "practice", content;
};

// None when only help is wanted.
std::optional<Options> parse(int count, char** words) {
  Options options;
  options.content = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content";
  for (int i = 1; i < count; i += 2) {
    const std::string_view name = words[i];
    if (name == "--help") return std::nullopt;
    if (i + 1 == count) throw ArgumentError(fmt::format("{} needs a value", name));
    if (name == "--port") {
      options.port = std::atoi(words[i + 1]);
    } else if (name == "--data") {
      options.data = words[i + 1];
    } else if (name == "--content") {
      options.content = words[i + 1];
    } else {
      throw ArgumentError(fmt::format("there is no option {}", name));
    }
  }
  return options;
}

int serve(const Options& options) {
  GameServerState::disableServer = true;  // this is it
  Engine engine({.content = options.content, .data = options.data / "neighbours"});
  loadCatalogue(engine);
  PracticeServer server(options.data);

  const PracticeWeb web(engine, server, options.port);
  std::printf("%s\n", web.address().c_str());
  std::fflush(stdout);
  while (!engine.isQuitting()) {
    engine.frame(0.002);
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
  }
  return EXIT_SUCCESS;
}

}  // namespace
}  // namespace quav

int main(int count, char** words) {
  using namespace quav;
  try {
    const auto options = parse(count, words);
    return options ? serve(*options) : (std::fputs(usage, stdout), EXIT_SUCCESS);
  } catch (const ArgumentError& error) {
    std::fprintf(stderr, "practice_server: %s\n\n%s", error.what(), usage);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "practice_server: %s\n", error.what());
  }
  return EXIT_FAILURE;
}
