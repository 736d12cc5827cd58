#include "menus/starchart/free_throws_menu.h"

#include "client/game_server_state.h"
#include "engine/scene/template.h"
#include "model/player/player_state.h"
#include "ui/widgets/ui_calendar.h"

namespace quav {
namespace {

using namespace std::chrono;

// Free throws have days that do not turn at midnight. Each counts as the date that it has most of.
sys_days dayOf(ServerTime time) {
  return floor<days>(sys_time<milliseconds>(milliseconds(time.nextDay().getLong())) - hours(12));
}

}  // namespace

void FreeThrowsMenu::describe(TypeBuilder<FreeThrowsMenu>& type) {
  type.base<MenuScript>();
  type.needs<&FreeThrowsMenu::calendar_>();
}

void FreeThrowsMenu::Init() {
  MenuScript::Init();
  calendar_->DayShown.subscribe(this, &FreeThrowsMenu::mark);
}

void FreeThrowsMenu::mark(UICalendarDay& day) {
  const GameServerState& game = GameServerState::Instance();
  const PlayerState& player = *game.activePlayer;
  const days inARow(player.getConsecutiveDays(game.getTime())), full(PlayerState::CONSECUTIVE_DAYS_RESTART);
  // A row that is broken or full begins anew with the next throw, which can be taken today.
  const sys_days next =
      inARow == days(0) ? dayOf(game.getTime()) : dayOf(player.spinnerData.lastDailySpin) + days(1);
  day.object().child("Taken")->setActive(day.Date() < next && day.Date() >= next - inARow);
  day.object().child("Star die")->setActive(day.Date() == next - inARow + full - days(1));
}

}  // namespace quav
