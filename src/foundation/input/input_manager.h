#pragma once

#include <cstdint>

#include "engine/math.h"

namespace quav {

// What the fingers do in the game's world: where each came down, moves and left. Whoever needs to halt the
// world's touches, a tutorial for one, switches them off here; widgets are told apart. Fingers are 0 to 9;
// nobody is down under any other number.
class InputManager {
 public:
  static constexpr int MAX_TOUCH = 10;

  // Once, when the game has started.
  static void Initialize();

  // Any change of `Enabled` forgets all touches.
  static bool Enabled();
  static void setEnabled(bool enabled);
  // Whether cameras pass touches on to widgets.
  static bool UIDispatchersEnabled();
  static void setUIDispatchersEnabled(bool enabled);
  static void EnableAll();
  static void DisableAll();

  // --- a finger that is down
  static bool IsTouchDown(int finger);
  static bool IsNewTouchDown(int finger);  // in this frame
  static Vec2 GetTouchDown(int finger);    // where it is, in pixels from the lower left corner
  static Vec2 GetTouchDownStart(int finger);
  static float GetTouchDownTime(int finger);  // seconds until now
  static Vec2 GetTouchDragDelta(int finger);  // since the last frame
  static Vec2 GetTouchDragTotal(int finger);

  // --- a finger that has left, until it comes down again
  static bool IsNewTouchUp(int finger);  // in this frame
  static Vec2 GetTouchUp(int finger);
  static float GetTouchUpTime(int finger);  // seconds that it was down

 private:
  static void Tick();
};

}  // namespace quav
