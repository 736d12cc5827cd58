#include "menus/starchart/free_throws_menu.h"

#include "client/game_server_state.h"
#include "engine/scene/template.h"
#include "menus/starchart/zodiac_login_day_widget.h"
#include "model/player/player_state.h"
#include "ui/widgets/ui_calendar.h"

namespace quav {

void FreeThrowsMenu::describe(TypeBuilder<FreeThrowsMenu>& type) {
  type.base<MenuScript>();
  type.needs<&FreeThrowsMenu::calendar_>();
}

void FreeThrowsMenu::Init() {
  MenuScript::Init();
  calendar_->DayShown.subscribe(this, &FreeThrowsMenu::mark);
}

// Free throws have days of their own, which turn in the afternoon. So the row is counted back from today,
// which is taken until there is another throw.
void FreeThrowsMenu::mark(UICalendarDay& day) {
  using std::chrono::days, std::chrono::sys_days;
  const ServerTime now = GameServerState::Instance().getTime();
  const PlayerState& player = *GameServerState::Instance().activePlayer;
  const days inARow(ZodiacLoginDayWidget::Streak()), full(PlayerState::CONSECUTIVE_DAYS_RESTART);
  const sys_days next = calendar_->currentDate() + days(player.getNextDailySpin().isAfter(now));
  day.object().child("Taken")->setActive(day.Date() < next && day.Date() >= next - inARow);
  day.object().child("Star die")->setActive(day.Date() == next - inARow + full - days(1));
}

}  // namespace quav
