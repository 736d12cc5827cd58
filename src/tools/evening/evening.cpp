#include "tools/evening/evening.h"

#include <algorithm>

#include "model/player/player_state.h"
#include "model/rules/roles.h"
#include "model/rules/space.h"

namespace quav {

Evening playEvening(ManualClock& clock, std::int32_t seed) {
  constexpr std::int64_t sevenInTheEvening = 1704135600000;  // on the first of January 2024
  clock.calendar = sevenInTheEvening;
  clock.boot = 0;
  GameServerState::Instance().setClock(clock);
  SimulatedPlayer player(clock, seed);

  Evening evening;
  const auto play = [&](double minutes, const char* when) {
    const std::size_t before = player.waits().size();
    player.play(minutes);
    const PlayerState& state = *GameServerState::Instance().activePlayer;
    const std::int32_t home = coreIslandId();
    Evening::Look look{.when = when,
                       .minute = player.minutesPlayed(),
                       .level = state.info.level,
                       .voices = player.voices(home),
                       .freeBeds = bedCount(state, home) - usedBeds(state, home),
                       .quests = static_cast<int>(state.activeQuests.size()),
                       .coins = player.coins()};
    for (std::size_t i = before; i < player.waits().size(); ++i) {
      look.waited += player.waits()[i].length / minutes;
      look.longestWait = std::max(look.longestWait, player.waits()[i].length);
    }
    evening.looks.push_back(look);
  };
  for (int i = 0; i < 4; ++i) play(10, "");
  player.leave(15);
  for (int i = 0; i < 4; ++i) play(10, i == 0 ? "after supper" : "");
  player.leave(20);
  for (int i = 0; i < 4; ++i) play(10, i == 0 ? "after a call" : "");
  player.leave(9 * 60);
  for (int i = 0; i < 2; ++i) play(10, i == 0 ? "after the night" : "");
  evening.milestones = player.milestones();
  evening.deeds = player.deeds();
  evening.waits = player.waits();
  return evening;
}

}  // namespace quav
