// On the star chart the player throws dice, and comes home again.

#include <limits>

#include "client/game_server_state.h"
#include "engine/ui/button.h"
#include "menus/context/context_bar_script.h"
#include "menus/hud/hud_script.h"
#include "menus/starchart/zodiac_dice_roller.h"
#include "menus/starchart/zodiac_mini_game.h"
#include "menus/starchart/zodiac_star_chart_menu_script.h"
#include "model/game/server_command.h"
#include "model/player/spinner_board_progress.h"
#include "tutorials/tutorial_steps.h"
#include "ui/actions/server_news.h"

namespace quav {
namespace {

struct StarChartStep : TutorialBase {
  bool IsPossible() const override {
    const auto* chart = openMenu<ZodiacStarChartMenuScript>();
    const auto board = chart ? chart->zodiacMinigame->spinnerBoardProgress : nullptr;
    return board && !ZodiacMiniGame::IsChartExpired(*board);
  }
};

// The first throw, where it costs nothing.
struct TutorialStarChartRollIntro : StarChartStep {
  Routine<> Teach() override {
    constexpr double forever = std::numeric_limits<double>::infinity();
    const Ref<ZodiacStarChartMenuScript> chart = openMenu<ZodiacStarChartMenuScript>();
    if (!isFirstThrowFree(*chart)) co_return;
    co_await say();
    pointAt(chart->rollButton->object(), NotificationDirection::left);
    co_await heard(chart->diceRoller->OnDiceRolled, forever);
    removeSigns();
    co_await menu().CloseBannerWindow();
    co_await heard(chart->diceRoller->OnDiceAnimationFinished, forever);
  }

  static bool isFirstThrowFree(const ZodiacStarChartMenuScript& chart) {
    return chart.rollButton->isUsable() && chart.spinCommand &&
           chart.zodiacMinigame->spinnerBoardProgress->position == 0 &&
           chart.spinCommand->cost(*GameServerState::Instance().activePlayer).empty();
  }
};

// Whoever goes home has understood it as well.
struct TutorialStarChartEnd : StarChartStep {
  bool IsDone() const override { return isTold_ && !openMenu<ZodiacStarChartMenuScript>(); }
  Routine<> Teach() override {
    constexpr const char* home = "ContextButton_Zodiac_Home";
    const Ref<ContextBarScript> bar = UIManager::Instance()->hud->contextbar_;
    locks().allowButtons({"ContextButton_Map", home});
    isTold_ = true;
    co_await say();
    if (SceneObject* button = bar->GetButtonObject(home)) pointAt(*button);
    co_await menu().Next(TutorialMenu::Others::answer);
  }

  bool isTold_ = false;
};

}  // namespace

void addStarChartSteps(TutorialSteps& steps) {
  steps.add<TutorialStarChartRollIntro, TutorialStarChartEnd>();
}

}  // namespace quav
