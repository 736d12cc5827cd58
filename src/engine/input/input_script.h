#pragma once

#include <string_view>
#include <vector>

#include "engine/input/input_event.h"

namespace quav {

// What fingers, mouse and keys do at which time, to the pixel; `Play` is the one for whole games. One action
// a line, times in seconds, positions in pixels from the lower left corner:
//
//   # opens the market and leaves it again  (a comment has its own line)
//   at 0.5 click 640 360
//   at 1   drag 640 360 700 360 for 0.3
//   at 2   press 100 100
//   at 2   finger 1 press 300 100      (a finger of that number; the mouse without one)
//   at 2.5 release
//   at 2.5 finger 1 release
//   at 3   wheel -1
//   at 3   text hello world
//   at 4   key back
//
// There are also: move X Y, cancel, click X Y for SECONDS, and button N in place of a finger.
struct InputScript {
  struct Step {
    double time = 0;
    InputEvent event;
  };
  std::vector<Step> steps;  // by time

  // Throws FormatError with the name and the line of what does not read.
  static InputScript parse(std::string_view text, std::string_view name);
};

}  // namespace quav
