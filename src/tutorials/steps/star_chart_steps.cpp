// On the star chart the player throws dice, and finds the way home.

#include <limits>

#include "client/game_server_state.h"
#include "engine/ui/button.h"
#include "menus/starchart/zodiac_dice_roller.h"
#include "menus/starchart/zodiac_mini_game.h"
#include "menus/starchart/zodiac_star_chart_menu_script.h"
#include "menus/travel/map_menu_script.h"
#include "menus/travel/map_satellite_entry.h"
#include "model/game/server_command.h"
#include "model/player/spinner_board_progress.h"
#include "model/rules/roles.h"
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

// Words that are for the chart alone: whoever leaves it hears the rest another time.
struct TutorialStarChartIntro : StarChartStep {
  Routine<> Teach() override { return tell(); }
};
struct TutorialStarChartTimerIntro : StarChartStep {
  Routine<> Teach() override { return sayAndWait(); }
};
struct TutorialStarChartRollEnd : StarChartStep {
  Routine<> Teach() override { return sayAndWait(); }
};

// The first throw, where it costs nothing.
struct TutorialStarChartRollIntro : StarChartStep {
  Routine<> Teach() override {
    constexpr double forever = std::numeric_limits<double>::infinity();
    const Ref<ZodiacStarChartMenuScript> chart = openMenu<ZodiacStarChartMenuScript>();
    if (!isFirstThrowFree(*chart)) co_return;
    co_await sayAndWait();
    locks().allowButtons({ZodiacStarChartMenuScript::rollDiceButton});
    pointAt(chart->rollButton->object(), NotificationDirection::left);
    co_await heard(chart->diceRoller->OnDiceRolled, forever);
    locks().allowButtons({});  // all throws are free until the lesson is over
    removeSigns();
    co_await heard(chart->diceRoller->OnDiceAnimationFinished, forever);
  }

  static bool isFirstThrowFree(const ZodiacStarChartMenuScript& chart) {
    return chart.rollButton->isUsable() && chart.spinCommand &&
           chart.zodiacMinigame->spinnerBoardProgress->position == 0 &&
           chart.spinCommand->cost(*GameServerState::Instance().activePlayer).empty();
  }
};

// The way home begins at the map.
struct TutorialStarChartMapIntro : StarChartStep {
  bool IsDone() const override { return openMenu<MapMenuScript>(); }
  Routine<> Teach() override {
    constexpr const char* map = "ContextButton_Map";
    co_await sayAndWait();
    locks().allowButtons({map});
    co_await guide([] { return Sign{contextButton(map)}; });
  }
};

// And leads nowhere else for now. Whoever closes the map has understood it as well.
struct TutorialStarChartEnd : TutorialBase {
  bool IsDone() const override { return !openMenu<MapMenuScript>(); }
  Routine<> Teach() override {
    co_await LockMap();
    co_await say(Others::wait);
    co_await menu().BannerTextComplete();
    UnlockMap();
    co_await forever();
  }

  Routine<> LockMap() {
    locks().keepOpen(*openMenu<MapMenuScript>());
    co_await until([] { return !islands().empty(); });
    for (MapSatelliteEntry* island : islands()) island->SetEnabled(false, false);
  }

  void UnlockMap() {
    locks().lockAll();  // but the map can be closed
    for (MapSatelliteEntry* entry : islands()) {
      if (entry->island != coreIsland()) continue;
      entry->SetEnabled(true);
      pointAt(entry->object().getInChildren<Button>()->object());
    }
  }

  static std::vector<MapSatelliteEntry*> islands() {
    const auto* map = openMenu<MapMenuScript>();
    return map ? map->entries() : std::vector<MapSatelliteEntry*>();
  }
};

}  // namespace

void addStarChartSteps(TutorialSteps& steps) {
  steps.add<TutorialStarChartIntro, TutorialStarChartTimerIntro, TutorialStarChartRollEnd,
            TutorialStarChartRollIntro, TutorialStarChartMapIntro, TutorialStarChartEnd>();
}

}  // namespace quav
