#include "ui/widgets/ui_calendar.h"

#include <fmt/format.h>

#include "base/culture.h"
#include "client/game_server_state.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/layout/table_layout.h"
#include "engine/ui/sprite_widget.h"

namespace quav {
namespace {

using namespace std::chrono;

sys_days dayOf(ServerTime time) { return floor<days>(sys_time<milliseconds>(milliseconds(time.getLong()))); }
year_month monthOf(sys_days day) {
  const year_month_day date(day);
  return date.year() / date.month();
}

}  // namespace

// --- UICalendarDay

void UICalendarDay::describe(TypeBuilder<UICalendarDay>& type) {
  type.base<Component>();
  type.fields<&UICalendarDay::dateLabel_, &UICalendarDay::backingSprite_, &UICalendarDay::currentDaySprite_,
              &UICalendarDay::currentRealDaySprite_>();
  type.operation("Clicked", &UICalendarDay::Clicked);
}

void UICalendarDay::setDate(sys_days date) {
  date_ = date;
  if (dateLabel_) dateLabel_->setText(fmt::to_string(unsigned(year_month_day(date).day())));
}

// --- UICalendar

void UICalendar::describe(TypeBuilder<UICalendar>& type) {
  type.base<Component>();
  type.fields<&UICalendar::table_, &UICalendar::headerLabel_, &UICalendar::dayTemplate_>();
  type.operation("NextMonth", &UICalendar::NextMonth);
  type.operation("LastMonth", &UICalendar::LastMonth);
}

void UICalendar::UpdateDates() {
  if (!GameServerState::InstanceExists()) return;
  const GameServerState& game = GameServerState::Instance();
  currentDate_ = dayOf(game.getTime());
  currentRealDate_ = dayOf(game.internalNow());
}

void UICalendar::OnStarted() {
  UpdateDates();
  currentMonth_ = monthOf(currentDate_);
  Redraw();
}

// The player may have turned to another month; a new day brings back the current one.
void UICalendar::OnFrame() {
  UpdateDates();
  if (lastUpdateDate_ == currentDate_) return;
  currentMonth_ = monthOf(currentDate_);
  Redraw();
}

void UICalendar::turn(months by) {
  currentMonth_ += by;
  Redraw();
}

void UICalendar::Redraw() {
  lastUpdateDate_ = currentDate_;
  if (!table_ || !dayTemplate_) return;
  SceneObject& table = table_->object();
  table_->clear();

  const sys_days first = currentMonth_ / 1;
  const sys_days sunday = first - (weekday(first) - Sunday);
  for (int i = 0; i < 42; ++i) {
    SceneObject& cell = dayTemplate_->copy(scene(), &table);
    cell.setActive(true);
    auto& day = cell.require<UICalendarDay>();
    day.setDate(sunday + days(i));
    if (monthOf(day.Date()) != currentMonth_) cell.require<Widget>().setAlpha(0.5f);
    DayShown(day);
    if (!day.backingSprite_) continue;
    if (day.Date() == currentDate_) {
      day.backingSprite_->setSprite(day.currentDaySprite_.sprite);
    } else if (day.Date() == currentRealDate_) {
      day.backingSprite_->setSprite(day.currentRealDaySprite_.sprite);
    }
  }
  table_->reposition();
  if (headerLabel_) {
    headerLabel_->setText(
        fmt::format("{} {}", Culture::current().monthName(static_cast<int>(unsigned(currentMonth_.month()))),
                    int(currentMonth_.year())));
  }
}

}  // namespace quav
