#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/input/input_script.h"
#include "engine/play/actor.h"
#include "engine/scene/routine.h"

namespace quav {

class ScriptLine;

// A text that plays the game and looks at what comes of it, a line after the other; docs/plays.md shows how
// to write one. It runs by itself while the engine's frames go on, and ends at the first line that fails.
class Play {
 public:
  // Throws FormatError when a line does not read. The name is for messages.
  Play(Engine& engine, std::string_view text, std::string name);
  Play(const Play&) = delete;
  ~Play() { running_.stop(); }

  // Adds an action that only the game above knows. It reads the rest of its line, and gives what to do: that
  // is tried until it throws no Error. For plays that are read from then on.
  using Reader = std::function<std::function<void()>(ScriptLine& line)>;
  static void teach(std::string action, Reader reader);

  bool beginsWithScene() const { return beginsWithScene_; }
  bool takesPictures() const { return takesPictures_; }

  void start();
  bool isOver() const { return !running_.running(); }
  // "castle.play:7: click "Upgrade": ..."; empty while all went well.
  const std::string& failure() const { return failure_; }
  // Plays it to its end, in frames of that many seconds, and gives the failure.
  const std::string& finish(double frame = 1.0 / 30);

 private:
  using Act = std::function<Routine<void>()>;
  struct Line {
    int number;
    std::string text;
    Act act;
  };

  // Each gives none when the action is not its own.
  Act readHands(std::string_view action, ScriptLine& line);
  Act readEyes(std::string_view action, ScriptLine& line);
  Act readWorld(std::string_view action, ScriptLine& line);
  Act readTaught(std::string_view action, ScriptLine& line);

  Routine<void> run();
  Routine<void> look();
  Routine<void> shoot(std::string file);
  Routine<void> resize(std::string shape);
  Routine<void> passTime(std::int64_t millis);

  Engine& engine_;
  Actor actor_;
  std::string name_;
  std::vector<Line> lines_;
  InputScript timed_;
  bool beginsWithScene_ = false, takesPictures_ = false;
  RoutineHandle running_;
  std::string failure_;
};

// "phone", with a notch, "wide" or "tablet", or a size in pixels such as "1600x720".
void resizeScreen(Engine& engine, std::string_view shape);

}  // namespace quav
