#include "menus/starchart/zodiac_login_day_widget.h"

#include <algorithm>

#include "client/game_server_state.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/tweens.h"
#include "foundation/util/utils.h"
#include "localization/vyk_localization.h"
#include "model/player/player_state.h"
#include "ui/core/ui_manager.h"

namespace quav {

void ZodiacLoginDayWidget::describe(TypeBuilder<ZodiacLoginDayWidget>& type) {
  type.base<Component>();
  type.fields<&ZodiacLoginDayWidget::baseColor_, &ZodiacLoginDayWidget::highlightColor_>();
  type.needs<&ZodiacLoginDayWidget::grid_, &ZodiacLoginDayWidget::arrow_,
             &ZodiacLoginDayWidget::dailySpinCountdown_>();
  type.operation("DisplayInfo", &ZodiacLoginDayWidget::DisplayInfo);
  type.operation("ShowCalendar", &ZodiacLoginDayWidget::ShowCalendar);
}

int ZodiacLoginDayWidget::Streak() {
  const GameServerState& game = GameServerState::Instance();
  return std::clamp(game.activePlayer->getConsecutiveDays(game.getTime()), 0,
                    PlayerState::CONSECUTIVE_DAYS_RESTART);
}

Widget& ZodiacLoginDayWidget::cell(int day) const { return grid_->children()[day]->require<Widget>(); }

// The last cell is a picture, and keeps its own colours.
Color ZodiacLoginDayWidget::colorOf(int day) const {
  if (day == PlayerState::CONSECUTIVE_DAYS_RESTART) return {};
  return day == currentDay_ ? highlightColor_ : baseColor_;
}

Vec3 ZodiacLoginDayWidget::placeOfArrow() const {
  Vec3 place = arrow_->transform().position();
  place.x = grid_->transform().position().x + cell(currentDay_).object().transform().position().x;
  return place;
}

void ZodiacLoginDayWidget::SetCurrentDay(int day) {
  const int before = std::exchange(currentDay_, day);
  cell(before).setColor(colorOf(before));
  cell(day).setColor(colorOf(day));
  engine().tweens().killAll(*arrow_);
  arrow_->transform().setPosition(placeOfArrow());
}

Routine<> ZodiacLoginDayWidget::AnimateToDay(int day) {
  if (day == currentDay_) co_return;
  Tweens& tweens = engine().tweens();
  const int before = std::exchange(currentDay_, day);
  for (const int changed : {before, day}) {
    Widget& widget = cell(changed);
    tweens.between(widget, widget.color(), colorOf(changed),
                   [&widget](Color color) { widget.setColor(color); }, {.duration = 0.5});
  }
  co_await tweens.to(positionOf(*arrow_), placeOfArrow(), {.duration = 0.5, .curve = Ease::quadInOut});
  tweens.punch(scaleOf(cell(day).object()), {.strength = Vec3(0.4f), .vibrato = 1}, {.duration = 0.4});
}

void ZodiacLoginDayWidget::DisplayInfo() {
  UIManager::Instance()->DisplayNotification("NOTIFICATION_ZODIAC_STREAK_HELP");
}
void ZodiacLoginDayWidget::ShowCalendar() { openMenu("menu_free_throws"); }

void ZodiacLoginDayWidget::OnFrame() {
  const GameServerState& game = GameServerState::Instance();
  const ServerTime now = game.getTime(), next = game.activePlayer->getNextDailySpin();
  if (next.isAfter(now)) {
    isFree_ = false;
    dailySpinCountdown_->setText(Utils::FormatTimePXNFormat(now.elapsedSeconds(next)));
  } else if (!std::exchange(isFree_, true)) {
    dailySpinCountdown_->setText(VykLocalization::getString("STAR_CHART_LABEL_NOW"));
    OnFreeSpinActive();
  }
}

}  // namespace quav
