#pragma once

#include "tools/evening/simulated_player.h"

namespace quav {

// How the first evening of a simulated player went, the night and the next morning included, and perhaps some
// days after.
struct Evening {
  // How they stood at a moment, and what the time since the look before was like.
  struct Look {
    const char* when = "";
    double minute = 0;  // of play
    int level = 0, voices = 0, freeBeds = 0, quests = 0;
    std::int64_t pearls = 0;
    std::int64_t coins = 0, waitingCoins = 0;  // those that monsters had made before they came back
    double waited = 0;                         // the part of the time
    double longestWait = 0;                    // in minutes
    double gestures = 0;                       // a minute
    std::int64_t earned = 0, spent = 0;        // coins
    std::int64_t openWishes = 0;               // what everything would cost that they still want
    int day = 1;
  };

  std::map<std::string, double> milestones;
  std::map<std::string, SimulatedPlayer::Deed> deeds;
  std::vector<SimulatedPlayer::Wait> waits;
  std::vector<SimulatedPlayer::News> news;
  std::vector<Look> looks;
};

enum class Habit {
  regular,  // a long first evening, then each day at noon, in the evening and in the morning
  buyer,    // the same, and what they lack they buy at the neighbours' stalls
  brief     // ten minutes a day, from the first one on
};

// The catalogue must stand.
Evening playEvening(ManualClock& clock, std::int32_t seed, int furtherDays = 0, Habit habit = Habit::regular);
// The longest time of play between `from` and `to` in which nothing was new; minutes all of them.
double longestWithoutNews(const Evening& evening, double from, double to);

}  // namespace quav
