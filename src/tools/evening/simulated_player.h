#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "base/clock.h"
#include "client/game_server_state.h"
#include "model/game/validation_code.h"
#include "model/rng.h"

namespace quav {

class PlayerState;
class Structure;

// Somebody with simple habits, who starts the game anew: they tap whatever is ready, feed who is hungry, keep
// the farms busy, breed, and buy what they do not have yet as soon as they can pay for it. They do it through
// the commands of the menus, and need the time that people need. So they show what the catalogue is like to
// play, and where one waits.
//
// The catalogue must stand, and the clock be that of the game.
class SimulatedPlayer {
 public:
  SimulatedPlayer(ManualClock& clock, std::int32_t seed, bool buysAtStalls = false);

  void play(double minutes);
  void leave(double minutes);  // the game is closed, and goes on by itself

  // --- what has come of it; all times are minutes of play, without the pauses
  struct Wait {
    double start = 0, length = 0;
    std::string reason;
  };
  double minutesPlayed() const { return seconds_ / 60; }
  const std::map<std::string, double>& milestones() const { return milestones_; }  // when, by what
  const std::vector<Wait>& waits() const { return waits_; }  // in which nothing at all could be done
  struct Deed {
    int times = 0;
    std::int64_t earned = 0, spent = 0, xp = 0;  // coins, and what else it gave
  };
  const std::map<std::string, Deed>& deeds() const { return deeds_; }  // by the command's name
  // What they had never had before: a kind of monster, on each island anew, as its song has a part for it; a
  // thing on their islands; something to make; a goal that was reached; a letter.
  struct News {
    double minute = 0;
    std::string what;
  };
  const std::vector<News>& news() const { return news_; }
  int gestures() const;  // taps and drags so far
  std::int64_t coins() const;
  std::int64_t pearls() const;
  std::int64_t earned() const;  // coins, all in all
  std::int64_t spent() const;
  int voices(std::int32_t islandId) const;  // kinds of monsters that sing there

 private:
  // --- habits: each does one thing, or tells that there is nothing to do
  bool doSomething();
  bool tapCoins();
  bool takeWhatIsDone();
  bool hatch(const Structure& hatchery, std::int32_t index);
  void welcomeMonster();
  bool makeRoom();
  bool collectCrystals();
  bool collectQuests();
  bool fulfilOrders();
  bool cancelHopelessOrder();
  bool breed();
  bool exploreCave();
  bool makeAWish();
  bool throwStarDice();
  bool takeNextChart();
  bool readLetters();
  bool spendPearls();
  bool buyAtStalls();
  bool upgrade();
  bool fillQueues();
  bool clearObstacles();
  bool settleNextIsland();
  bool sendAcross();
  bool exploreRift();
  bool sewCostume();
  bool mixEssences();
  bool shop();
  bool sellSurplus();

  std::string whyNothing() const;

  // --- doing it
  template <class Command, class... Fields>
  bool does(double seconds, const Fields&... fields) {
    const auto command = game().command<Command>(fields...);
    const std::int64_t coinsBefore = coins(), xpBefore = xpEver();
    if (game().tryCommand(command) != ValidationCode::SUCCESS) return false;
    Deed& deed = deeds_[command->commandName()];
    const std::int64_t gain = coins() - coinsBefore;
    (gain > 0 ? deed.earned : deed.spent) += std::abs(gain);
    deed.xp += xpEver() - xpBefore;
    const bool isNew = deed.times++ == 0;
    // Who sees a menu for the first time reads.
    pass(pace_ * (seconds * chance_.randd(0.7, 1.5) + (isNew ? 8 : 0)));
    return true;
  }
  void pass(double seconds);
  void reach(const std::string& milestone) { milestones_.try_emplace(milestone, minutesPlayed()); }
  void hearServer();
  void hearOfRifts();
  void askForDailyGoals();
  void noteNews();

  static int level();
  static std::int64_t xpEver();
  static GameServerState& game() { return GameServerState::Instance(); }
  static PlayerState& player() { return *game().activePlayer; }

  ManualClock& clock_;
  RNG chance_;
  double pace_;  // some are quick, and some look at everything
  bool buysAtStalls_;
  double seconds_ = 0, heardServer_ = 0;
  std::int64_t riftsOfDay_ = 0;
  std::map<std::string, double> milestones_;
  std::map<std::string, Deed> deeds_;
  std::vector<Wait> waits_;
  std::vector<News> news_;
  std::set<std::pair<std::int32_t, std::int32_t>> known_;  // by their ids, and the islands of far singers
  std::set<std::string> letters_;                          // that they have read, by subject
  std::map<std::pair<std::int32_t, std::int32_t>, int> pairs_;  // of kinds, how often they have bred
};

}  // namespace quav
