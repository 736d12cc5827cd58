#pragma once

#include <functional>

#include "engine/ui/panel.h"

namespace quav {

// Moves the content of the clipping panel on its object: the panel's object goes with the content, and the
// clip region stays where it was. Whenever a layout below has put its children in order, no edge gapes.
class ScrollView : public Component {
 public:
  enum class Movement { horizontal, vertical, both };

  static void describe(TypeBuilder<ScrollView>& type);

  Movement movement = Movement::vertical;
  bool restrictWithinPanel = true;  // springs back when a drag has pulled the content off its edge
  bool momentum = true;             // goes on after a drag
  bool onlyWhenNeeded = true;       // cannot be dragged while everything fits
  // Where content lies that is smaller than the panel, and where a reset begins: (0, 1) is the upper left.
  Vec2 contentPivot{0, 1};

  Panel& panel() const;

  Rect contentBounds() const;   // of what is shown now, in the panel's space
  bool needsScrolling() const;  // it does not fit, in a direction that can move
  // How far it is scrolled, from 0 at the left and the top to 1; 0 where everything fits. For scroll bars.
  Vec2 scrolled() const;
  void setScrolled(Vec2 part);

  // --- moving the content
  void moveBy(Vec2 units);                           // at once, and as far as wanted
  void resetPosition();                              // to the start
  void restrictWithinBounds(bool instantly = true);  // back to where no edge gapes
  void glideBy(Vec2 units, float strength = 13, std::function<void()> finished = {});  // a touch ends it
  void stop();                                                                         // all movement
  Vec2 speed() const { return speed_; }  // units a second, from the last drag

  // --- by hand; a press and the drags and release that follow come from what was touched inside
  void press(bool pressed);
  void drag(Vec2 units);
  void scroll(float notches);  // of a wheel, upwards
  bool isDragging() const { return dragging_; }

  Event<> dragStarted, dragFinished;
  Event<> moved;

  void OnStarted() override;
  void OnLateFrame() override;

 private:
  void contentChanged();
  Vec2 allowed(Vec2 units) const;  // what is left of a move in the directions that can move
  Vec2 offsetIntoBounds() const;

  bool pressed_ = false, dragging_ = false;
  Vec2 speed_{0};
  Vec2 dragged_{0};  // in this frame

  bool gliding_ = false;
  Vec2 glideRest_{0};
  float glideStrength_ = 0;
  std::function<void()> glideFinished_;
};

constexpr auto enumNames(ScrollView::Movement) { return std::array{"horizontal", "vertical", "both"}; }

}  // namespace quav
