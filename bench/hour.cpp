// An hour of play, told in minutes: what the program holds must stay the same. Begin it in the project's
// folder.
#include <malloc.h>

#include <fstream>
#include <iterator>

#include "compare.h"
#include "engine/play/play.h"
#include "home_island.h"

int main(int count, char** words) {
  using namespace quav;
  const double minutes = count > 1 ? std::atof(words[1]) : 60;
  std::ifstream file("bench/round.play");
  const std::string round(std::istreambuf_iterator<char>(file), {});
  HomeIsland island(EngineOptions::Display::offscreen);
  constexpr std::int32_t otherIsland = 2;
  PlayerState& player = HomeIsland::player();
  player.addIslandPopulated(otherIsland, GameServerState::Instance().getTime());
  // An empty island would greet its player each time.
  constexpr std::int32_t singerKind = 200;
  const auto singer =
      improvedCreateEntityInstanceFromStatic(player, requireDefinition<EntityStatic>(singerKind), 0, 1, 1);
  singer->internalSetPosition(otherIsland, 0, 3, 3, false);
  player.addInstanceItem(singer);
  const double start = island.engine.time();
  for (int i = 0; island.engine.time() - start < minutes * 60; ++i) {
    Play play(island.engine, round, "round.play");
    if (const std::string& failure = play.finish(0.1); !failure.empty()) {
      fmt::print("{}\n", failure);
      return EXIT_FAILURE;
    }
    GameServerState::Instance().setPlayer(HomeIsland::player().deepCopy());
    GameStateManager::Instance().SyncPlayerState();
    for (int n = 0; n < 30; ++n) island.engine.frame(0.1);
    const auto memory = mallinfo2();
    fmt::print("minute {:4.1f}, round {:3}: {:7.1f} kB, {} objects\n", (island.engine.time() - start) / 60, i,
               static_cast<double>(memory.uordblks + memory.hblkhd) / 1024,
               island.engine.scene().all<Component>().size());
  }
}
