// What a frame of a crowded island costs besides drawing, every fifth of its things a monster that sings,
// beside a plain loop that moves all their parts. Then how long players wait for an island.
#include "compare.h"
#include "home_island.h"
#include "media/midi/midi_manager.h"
#include "plain_parts.h"

namespace quav {
namespace {

constexpr double frame = 1.0 / 60;

std::size_t partsShown() {
  std::size_t parts = 0;
  for (const UIGameEntity* view : HomeIsland::grid().all<UIGameEntity>()) {
    const AnimRenderer2D* renderer = view->GetAnimRenderer();
    if (renderer && renderer->AnimData()) parts += renderer->AnimData()->Nodes.size();
  }
  return parts;
}

void measureFrames(HomeIsland& island, int count) {
  island.crowd(count);
  PlainParts plain(partsShown());
  const auto singing =
      std::ranges::count_if(MidiManager::Instance()->Midi()->singers(), &MidiTrack::isPerforming);
  constexpr int frames = 600;
  double ours = 0, theirs = 0, longest = 0;
  for (int i = 0; i < frames; ++i) {
    const double start = worked();
    island.engine.frame(frame);
    const double middle = worked();
    plain.move();
    ours += middle - start, theirs += worked() - middle;
    longest = std::max(longest, middle - start);
  }
  fmt::print(
      "{:5} things, {:3} of them singing: {:.2f} ms a frame, the longest {:.1f} ms; plain loop {:.2f} ms, "
      "ratio {:.2f}\n",
      HomeIsland::grid().all<UIGameEntity>().size(), singing, ours / frames, longest, theirs / frames,
      theirs / ours);
}

}  // namespace
}  // namespace quav

int main() {
  using namespace quav;
  HomeIsland island(EngineOptions::Display::none);
  for (const int count : {75, 150, 300, 600, 1200}) measureFrames(island, count);
}
