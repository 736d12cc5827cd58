#pragma once

#include <cstdint>
#include <memory>

#include "engine/scene/component.h"
#include "engine/scene/routine.h"

namespace quav {

class AudioClip;
class SpinnerBoardProgress;
class TutorialSet;
class ZodiacStarChart;
class ZodiacStarChartMenuScript;

// The star chart as a whole: shows the board that the player is on, gets a new one when that is over, and
// takes the player home, or to the island of stars with what they have won.
class ZodiacMiniGame final : public Component {
 public:
  static void describe(TypeBuilder<ZodiacMiniGame>& type);

  std::shared_ptr<SpinnerBoardProgress> spinnerBoardProgress;  // what is shown
  static bool IsChartExpired(const SpinnerBoardProgress& progress);
  static bool IsChartComplete(const SpinnerBoardProgress& progress);

  void RollDice();
  void AdvanceSpaces(int numSpaces);  // the figure alone
  // Of a board whose time is over: the player can buy its last prize, or give that up for a new board.
  void DisplayBoardBuyout();
  void ReturnTo(std::int32_t islandId) { returnTo_ = islandId; }  // when the player leaves
  void GoHome();
  bool isLeaving() const;  // for home, or with a prize

  void OnStarted() override;
  void OnDestroyed() override;

 private:
  void DisplayActiveChart();
  Routine<> displayActiveChart();
  Routine<> offerBuyout();
  Routine<> takePrize(std::int32_t slot, bool isBought);

  std::int32_t returnTo_ = 0;
  RoutineHandle display_, taking_, buyout_;  // each asks once, though the server may send the player anew
  Ref<ZodiacStarChart> zodiacStarChart_;
  Ref<ZodiacStarChartMenuScript> zodiacMenu_;
  std::shared_ptr<AudioClip> chartCompleteSfx_;
  std::shared_ptr<TutorialSet> starChartTutorialSet_;  // for who sees a chart
};

}  // namespace quav
