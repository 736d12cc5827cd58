#include "tools/evening/evening.h"

#include <algorithm>

#include "client/neighbours/made_up_market.h"
#include "model/player/player_state.h"
#include "model/rules/coins.h"
#include "model/rules/roles.h"
#include "model/rules/space.h"
#include "tools/evening/wishes.h"

namespace quav {

Evening playEvening(ManualClock& clock, std::int32_t seed, int furtherDays, Habit habit) {
  constexpr std::int64_t sevenInTheEvening = 1704135600000;  // on the first of January 2024
  clock.calendar = sevenInTheEvening;
  clock.boot = 0;
  GameServerState::Instance().setClock(clock);
  refillStalls();  // somebody else has been there at the same time
  SimulatedPlayer player(clock, seed, habit == Habit::buyer);

  Evening evening;
  int day = 1;
  const auto play = [&](double minutes, const char* when) {
    const std::size_t before = player.waits().size();
    const int gesturesBefore = player.gestures();
    const std::int64_t earnedBefore = player.earned(), spentBefore = player.spent();
    const std::int64_t waitingCoins =
        coinsWaiting(*GameServerState::Instance().activePlayer, GameServerState::Instance().getTime());
    player.play(minutes);
    const PlayerState& state = *GameServerState::Instance().activePlayer;
    const std::int32_t home = coreIslandId();
    Evening::Look look{.when = when,
                       .minute = player.minutesPlayed(),
                       .level = state.info.level,
                       .voices = player.voices(home),
                       .freeBeds = bedCount(state, home) - usedBeds(state, home),
                       .quests = static_cast<int>(state.activeQuests.size()),
                       .pearls = player.pearls(),
                       .coins = player.coins(),
                       .waitingCoins = waitingCoins,
                       .gestures = (player.gestures() - gesturesBefore) / minutes,
                       .earned = player.earned() - earnedBefore,
                       .spent = player.spent() - spentBefore,
                       .openWishes = priceOfWishes(state),
                       .day = day};
    for (std::size_t i = before; i < player.waits().size(); ++i) {
      look.waited += player.waits()[i].length / minutes;
      look.longestWait = std::max(look.longestWait, player.waits()[i].length);
    }
    evening.looks.push_back(look);
  };
  const auto finish = [&] {
    evening.milestones = player.milestones();
    evening.deeds = player.deeds();
    evening.waits = player.waits();
    evening.news = player.news();
    return evening;
  };
  if (habit == Habit::brief) {
    for (; day < furtherDays + 2; ++day) {
      play(10, "");
      player.leave(24 * 60 - 10);
    }
    return finish();
  }
  for (int i = 0; i < 4; ++i) play(10, "");
  player.leave(15);
  for (int i = 0; i < 4; ++i) play(10, i == 0 ? "after supper" : "");
  player.leave(20);
  for (int i = 0; i < 4; ++i) play(10, i == 0 ? "after a call" : "");
  player.leave(9 * 60);
  for (int i = 0; i < 2; ++i) play(10, i == 0 ? "after the night" : "");
  for (day = 2; day < furtherDays + 2; ++day) {
    player.leave(4 * 60);
    play(10, "at noon");
    player.leave(6 * 60);
    play(30, "in the evening");
    player.leave(12 * 60);
    play(10, "in the morning");
  }
  return finish();
}

double longestWithoutNews(const Evening& evening, double from, double to) {
  double longest = 0, last = from;
  for (const SimulatedPlayer::News& news : evening.news) {
    if (news.minute <= from || news.minute > to) continue;
    longest = std::max(longest, news.minute - last);
    last = news.minute;
  }
  return std::max(longest, to - last);
}

}  // namespace quav
