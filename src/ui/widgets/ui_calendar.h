#pragma once

#include <chrono>
#include <memory>

#include "base/event.h"
#include "engine/scene/component.h"
#include "foundation/content/alpha_sprite.h"

namespace quav {

class Label;
class SpriteWidget;
class TableLayout;
class Template;

// A day of the calendar.
class UICalendarDay final : public Component {
 public:
  static void describe(TypeBuilder<UICalendarDay>& type);

  std::chrono::sys_days Date() const { return date_; }
  void setDate(std::chrono::sys_days date);
  void Clicked() { OnSelect(*this); }
  Event<UICalendarDay&> OnSelect;

 private:
  friend class UICalendar;

  std::chrono::sys_days date_;
  Ref<Label> dateLabel_;
  Ref<SpriteWidget> backingSprite_;
  AlphaSprite currentDaySprite_, currentRealDaySprite_;
};

// Six weeks around a month, from Sunday to Saturday. It marks the game's day, and that of the server's clock
// when a tester has moved the game's.
class UICalendar final : public Component {
 public:
  static void describe(TypeBuilder<UICalendar>& type);

  void NextMonth() { turn(std::chrono::months(1)); }
  void LastMonth() { turn(std::chrono::months(-1)); }
  Event<UICalendarDay&> DayShown;  // for whoever has something to mark on it
  std::chrono::sys_days currentDate() const { return currentDate_; }

  void OnStarted() override;
  void OnFrame() override;

 private:
  void UpdateDates();
  void Redraw();
  void turn(std::chrono::months by);

  std::shared_ptr<Template> dayTemplate_;
  Ref<TableLayout> table_;
  Ref<Label> headerLabel_;
  std::chrono::year_month currentMonth_{};
  std::chrono::sys_days currentDate_, currentRealDate_, lastUpdateDate_;
};

}  // namespace quav
