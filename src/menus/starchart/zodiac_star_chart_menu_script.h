#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/scene/routine.h"
#include "ui/core/menu_script.h"

namespace quav {

class EntityStatic;
class Widget;
class Button;
class Layout;
class ServerCommand;
class SpinnerBoardProgress;
class SpriteWidget;
class ZodiacDiceRoller;
class ZodiacLoginDayWidget;
class ZodiacMiniGame;
class ZodiacStarChart;

// Lies over the star chart: what the board is called and how long it stays, the dice, and what a throw costs.
class ZodiacStarChartMenuScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<ZodiacStarChartMenuScript>& type);

  void Init() override;
  void SetStarChart(ZodiacStarChart& chart);
  Ref<ZodiacMiniGame> zodiacMinigame;

  // --- throwing
  void RollDice();
  void SetRollButtonEnabled(bool enabled);  // otherwise the player has to wait here
  // The small one on the context bar does the same. While a lesson locks that, the large one is hidden.
  static constexpr const char* rollDiceButton = "ContextButton_Zodiac_RollDice";
  // The next throw: the free one of the day, or for a star die, or for the diamonds that one costs.
  std::shared_ptr<ServerCommand> spinCommand;
  Event<const std::shared_ptr<ServerCommand>&> OnSpinCommandUpdated;
  void TriggerSpinCommandUpdated();  // tells of the same one once more
  Ref<Button> rollButton;
  Ref<ZodiacDiceRoller> diceRoller;
  Ref<SceneObject> expiredMessage;

  // The streak of free throws moves to that day.
  void AnimateDayTo(int day);
  void AnimateLoginWidget(int day, std::function<void()> finished);

  Routine<> Reveal(const EntityStatic& prize);  // of a prize that goes to an island

  void AndroidBackPressed() override;  // leads home
  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  Routine<> fadeIn();
  Routine<> roll();
  Routine<> animateStreak(int day, std::function<void()> finished);
  void showNextThrow();
  void UpdateSpinCommand();
  void showTimeLeft(const SpinnerBoardProgress& board);

  Ref<ZodiacStarChart> starChart_;
  RoutineHandle roll_;
  bool canRoll_ = false;           // there is a star to go to, and time for it
  bool checkBoardExpiry_ = false;  // the player has not been told yet

  Ref<ZodiacLoginDayWidget> loginWidget_;
  Ref<Label> starChartTitleLabel_, daysRemainingLabel_, dieRollsOwned_, priceLabel_, revealLabel_;
  Ref<SpriteWidget> priceSprite_, revealSprite_;
  Ref<Layout> price_;
  Ref<SceneObject> loadingSpinner_, revealAnimation_;
  std::vector<Ref<Widget>> hideOnLoad_;  // until there is a chart
  std::shared_ptr<ContextStatic> idleContext_, expiredChartContext_;
};

}  // namespace quav
