#pragma once

#include "tools/evening/simulated_player.h"

namespace quav {

// How the first evening of a simulated player went, the night and the next morning included.
struct Evening {
  // How they stood at a moment, and what the time since the look before was like.
  struct Look {
    const char* when = "";
    double minute = 0;  // of play
    int level = 0, voices = 0, freeBeds = 0, quests = 0;
    std::int64_t coins = 0;
    double waited = 0;       // the part of the time
    double longestWait = 0;  // in minutes
  };

  std::map<std::string, double> milestones;
  std::map<std::string, SimulatedPlayer::Deed> deeds;
  std::vector<SimulatedPlayer::Wait> waits;
  std::vector<Look> looks;
};

// The catalogue must stand.
Evening playEvening(ManualClock& clock, std::int32_t seed);

}  // namespace quav
