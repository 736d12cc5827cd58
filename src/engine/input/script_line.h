#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/input/input_event.h"
#include "engine/math.h"

namespace quav {

// One line of a script for a player, read word by word. What is expected and not there throws FormatError.
class ScriptLine {
 public:
  explicit ScriptLine(std::string_view text) : rest_(text) {}

  std::string_view peek();  // the next word; empty at the end
  std::string_view word();
  bool accept(std::string_view expected);
  void expect(std::string_view expected);
  void expectEnd();
  std::string_view rest();  // all that is left

  std::optional<std::string> acceptQuoted();  // "words in quotes"; \" stands for a quote in them

  double number(std::string_view what);
  int integer(std::string_view what, int highest);
  double duration();
  Vec2 position();
  Key key();

 private:
  std::string_view rest_;
};

}  // namespace quav
