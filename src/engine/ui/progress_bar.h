#pragma once

#include <array>

#include "base/event.h"
#include "engine/math.h"
#include "engine/scene/component.h"

namespace quav {

class Widget;

// Shows a part of a whole. Content makes the foreground, a child, as large as it is when all is there; it
// keeps its distance from the edges of the bar's own widget.
class ProgressBar : public Component {
 public:
  enum class Direction { right, left, up, down };  // where it grows

  static void describe(TypeBuilder<ProgressBar>& type);

  float value() const { return value_; }  // 0 to 1
  void setValue(float value);
  // How many values there are, both ends included; below 2 for any.
  int steps() const { return steps_; }
  void setSteps(int steps);

  Direction direction() const { return direction_; }
  void setDirection(Direction direction);
  Widget* foreground() const { return foreground_.get(); }
  void setForeground(Widget* foreground);  // as large as it is when full

  // Of every change, whoever makes it.
  Event<float> changed;

  void OnCreated() override;

 protected:
  struct Part {
    float from, to;
  };
  // What the foreground covers, counted along the growth.
  virtual Part covered() const { return {0, value_}; }
  void refresh();

  bool isUpright() const { return direction_ == Direction::up || direction_ == Direction::down; }
  // How far along the growth a point of the bar's own space lies: 0 at the start, 1 at the end.
  float partAt(Vec2 point) const;

 private:
  bool growsBackwards() const { return direction_ == Direction::left || direction_ == Direction::down; }
  float stepped(float value) const;
  void measure();
  Rect full() const;

  float value_ = 0;
  int steps_ = 0;
  Direction direction_ = Direction::right;
  Ref<Widget> foreground_;
  Ref<SceneObject> thumb_;  // a child that stands at the value

  Ref<Widget> frame_;  // the bar's own widget, if any
  Rect fullAtStart_, frameAtStart_;
};

constexpr auto enumNames(ProgressBar::Direction) { return std::array{"right", "left", "up", "down"}; }

}  // namespace quav
