#pragma once

#include <optional>

#include "base/event.h"
#include "engine/math.h"
#include "engine/scene/component.h"
#include "engine/ui/pointer_listener.h"

namespace quav {

class Widget;

// How a change of looks is shown.
enum class Change { faded, atOnce };

// The colour of a button's widget in each state. Unless they are set, the normal one is what the widget has
// at the start, and the others are made from it.
struct ButtonColors {
  static void describe(TypeBuilder<ButtonColors>& type);

  std::optional<Color> normal, hovered, pressed, disabled;
};

// Something to click. It shows by its colour what the player can do with it.
class Button : public Component, public PointerListener {
 public:
  static void describe(TypeBuilder<Button>& type);

  enum class State { normal, hovered, pressed, disabled };
  State state() const { return state_; }

  // Whether it can be clicked. The collider on its object goes on and off with it, and is read as part of
  // this: others may lock a button by its collider.
  bool isUsable() const;
  void setUsable(bool usable, Change change = Change::faded);
  // All buttons from that object down, hidden ones included.
  static void setAllUsable(const SceneObject& top, bool usable);

  const ButtonColors& colors() const { return colors_; }
  void setColors(const ButtonColors& colors);
  Color color(State state) const;

  Event<> clicked;

  void OnCreated() override;
  void OnActivated() override;
  void OnDeactivated() override;
  void OnFrame() override;
  void OnHovered(bool over) override;
  void OnPressed(const PointerEvent&) override;
  void OnReleased(const PointerEvent&) override;
  void OnClicked(const PointerEvent&) override;

 private:
  void refresh(Change change);

  Ref<Widget> widget_;  // that shows the state; its own or the first below unless content names another
  ButtonColors colors_;
  float fadeTime_ = 0.2f;

  State state_ = State::normal;
  bool hovered_ = false, pressed_ = false;
  float faded_ = 0;  // seconds; at rest after `fadeTime_`
  Color fadeFrom_;
};

}  // namespace quav
