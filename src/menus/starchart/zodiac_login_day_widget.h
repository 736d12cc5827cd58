#pragma once

#include "base/event.h"
#include "engine/math.h"
#include "engine/scene/component.h"
#include "engine/scene/routine.h"

namespace quav {

class Label;
class Widget;

// For how many days in a row the player has taken the free throw, and when the next one is due.
class ZodiacLoginDayWidget final : public Component {
 public:
  static void describe(TypeBuilder<ZodiacLoginDayWidget>& type);

  static int Streak();  // of these days, until now; at most a full one, though older servers count on
  int CurrentDay() const { return currentDay_; }
  void SetCurrentDay(int day);
  Routine<> AnimateToDay(int day);
  Event<> OnFreeSpinActive;

  void DisplayInfo();   // what it is good for
  void ShowCalendar();  // of the free throws
  void OnFrame() override;

 private:
  Widget& cell(int day) const;
  Color colorOf(int day) const;
  Vec3 placeOfArrow() const;

  int currentDay_ = 0;
  bool isFree_ = false;

  Ref<SceneObject> grid_;  // a cell for each day, from 0 on
  Ref<SceneObject> arrow_;
  Ref<Label> dailySpinCountdown_;
  Color baseColor_, highlightColor_;
};

}  // namespace quav
