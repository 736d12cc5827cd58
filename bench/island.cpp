// What a frame of a crowded island costs besides drawing, every fifth of its things a monster that sings,
// beside a plain loop that moves all their parts. Then how long players wait for an island.
#include "compare.h"
#include "home_island.h"
#include "media/midi/midi_manager.h"
#include "model/rules/entities.h"
#include "model/rules/roles.h"
#include "plain_parts.h"

namespace quav {
namespace {

constexpr double frame = 1.0 / 60;

void fill(HomeIsland& island, int count) {
  constexpr std::int32_t singers[] = {200, 201, 202, 203, 204, 205, 206, 207, 208, 209},
                         structures[] = {320, 321, 330}, decorations[] = {400, 401, 402, 403, 404};
  PlayerState& player = HomeIsland::player();
  const auto placed = player.getIslandItems(coreIslandId());
  for (int i = static_cast<int>(placed.size()); i < count; ++i) {
    const int turn = i / 5;
    const std::int32_t kind = i % 5 == 0   ? singers[turn % std::size(singers)]
                              : i % 5 == 1 ? structures[turn % std::size(structures)]
                                           : decorations[i % std::size(decorations)];
    const auto made =
        improvedCreateEntityInstanceFromStatic(player, requireDefinition<EntityStatic>(kind), 0, 1, 1);
    made->internalSetPosition(coreIslandId(), 0, i % 15, i / 15 % 15, false);  // they may overlap
    player.addInstanceItem(made);
  }
  HomeIsland::grid().SyncGridToData();
  for (int i = 0; i < 300; ++i) island.engine.frame(frame);
}

std::size_t partsShown() {
  std::size_t parts = 0;
  for (const UIGameEntity* view : HomeIsland::grid().all<UIGameEntity>()) {
    const AnimRenderer2D* renderer = view->GetAnimRenderer();
    if (renderer && renderer->AnimData()) parts += renderer->AnimData()->Nodes.size();
  }
  return parts;
}

void measureFrames(HomeIsland& island, int count) {
  fill(island, count);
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
