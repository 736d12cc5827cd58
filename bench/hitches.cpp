// Which moments hold up a frame, by the line of the play that brought them about. Between plays a number
// fills the island with so many things:
//
//   bench_hitches bench/menus.play 600 bench/menus.play
//
// Without a display, a line that is the first to read a picture pays for unpacking it.
#include <cstdlib>
#include <fstream>
#include <span>
#include <string>

#include "compare.h"
#include "engine/play/play.h"
#include "home_island.h"

namespace quav {
namespace {

constexpr double frame = 1.0 / 60, told = 8;  // milliseconds, half a frame

void measure(Engine& engine, const std::string& line) {
  Play play(engine, line, "play");
  play.start();
  double longest = 0;
  int late = 0;
  while (!play.isOver()) {
    const double start = worked();
    engine.frame(frame);
    const double time = worked() - start;
    if (time > told) ++late;
    longest = std::max(longest, time);
  }
  if (late > 0) fmt::print("{:6.1f} ms, {:3} slow frames: {}\n", longest, late, line);
  if (!play.failure().empty()) fmt::print("{}\n", play.failure());
}

}  // namespace
}  // namespace quav

int main(int count, char** words) {
  using namespace quav;
  HomeIsland island(std::getenv("DISPLAY") ? EngineOptions::Display::window
                                           : EngineOptions::Display::offscreen);
  for (const std::string word : std::span(words, count).subspan(1)) {
    if (const int things = std::atoi(word.c_str())) {
      island.crowd(things);
      continue;
    }
    std::ifstream file(word);
    for (std::string line; std::getline(file, line);) measure(island.engine, line);
  }
}
