#pragma once

#include <array>
#include <optional>
#include <string>

#include "engine/math.h"

namespace quav {

// The keys that mean something to the game. `back` is the phone's back key, and Escape on a desktop.
// `f1` is for developers.
enum class Key { back, enter, tab, backspace, remove, left, right, up, down, home, end, f1 };
constexpr auto enumNames(Key) {
  return std::array{"back",  "enter", "tab",  "backspace", "delete", "left",
                    "right", "up",    "down", "home",      "end",    "f1"};
}

// One thing that the player did, whether a window or a script tells of it.
struct InputEvent {
  enum class Kind { press, move, release, cancel, wheel, key, text };

  Kind kind = Kind::move;
  std::optional<Vec2> position{};  // pixels from the lower left corner; where it was when unset
  std::optional<int> finger{};     // the mouse when unset
  int button = 0;                  // of the mouse
  float wheel = 0;
  Key key = Key::back;
  std::string text{};  // UTF-8
};

}  // namespace quav
