// Plays for a player with 5,000 placed entities, beside one with 500: a command must not cost more. Then
// saves the large one and shows the longest frame meanwhile, beside writing the same player in one go.

#include <malloc.h>
#include <unistd.h>

#include <filesystem>

#include "base/log.h"
#include "client/saves/save_files.h"
#include "compare.h"
#include "engine/engine.h"
#include "large_player.h"

namespace quav {
namespace {

GameServerState& game() { return GameServerState::Instance(); }

void start(const std::string& save) {
  game().resetPlayerState(-1, JsonReader(save).readObject());
  game().saves->recordPlayer();
  game().saves->finish();
}

void play(int commands) {
  for (int i = 0; i < commands; ++i) game().commandExecute(game().command<Gain>());
}

double longestFrame(int frames) {
  double longest = 0;
  for (int i = 0; i < frames; ++i) {
    const double start = worked();
    game().update();
    longest = std::max(longest, worked() - start);
    usleep(1000);
  }
  return longest;
}

void measure() {
  makeCatalogue();
  game().commandClasses.add<Gain>();
  const std::string large = makeSave(5000), small = makeSave(500);
  std::vector<double> times[2];
  for (int round = 0; round < 9; ++round) {
    for (const bool isLarge : {false, true}) {
      start(isLarge ? large : small);
      const double begin = worked();
      play(1000);  // so that milliseconds in all are microseconds for each
      times[isLarge].push_back(worked() - begin);
    }
  }
  for (auto& list : times) std::ranges::sort(list);
  fmt::print("one command with 5,000 entities {:.1f} us, with 500 {:.1f} us: {:.2f} times as long\n",
             times[1][4], times[0][4], times[1][4] / times[0][4]);

  start(large);
  longestFrame(40);  // those thousands of commands are accepted first
  double longest = 0;
  for (int round = 0; round < 10; ++round) {
    play(1);
    game().saves->setDirtySnapshot();
    longest = std::max(longest, longestFrame(40));
  }
  const double begin = worked();
  const std::size_t size = game().lastSaveSnapshot->toJson().ToString().size();
  fmt::print("longest frame of 10 saves {:.2f} ms; in one go {:.2f} ms, {} kB\n", longest, worked() - begin,
             size / 1000);
}

}  // namespace
}  // namespace quav

int main() {
  using namespace quav;
  // As the game does it: memory that has been used stays.
  mallopt(M_TRIM_THRESHOLD, 256 << 20);
  mallopt(M_MMAP_THRESHOLD, 32 << 20);
  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("quav_bench_" + std::to_string(getpid()));
  {
    Log::setPrinted(false);
    GameServerState::disableServer = true;
    const Engine engine({.data = folder});
    measure();
    GameServerState::Initialize();
  }
  std::filesystem::remove_all(folder);
}
