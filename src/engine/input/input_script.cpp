#include "engine/input/input_script.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/error.h"
#include "engine/input/script_line.h"

namespace quav {
namespace {

using Kind = InputEvent::Kind;

constexpr double gestureStep = 1.0 / 120;  // how often a finger that moves tells where it is

// Reads one line.
class Reader {
 public:
  Reader(std::string_view text, InputScript& script) : line_(text), script_(script) {}

  void read() {
    if (line_.peek().empty() || line_.peek().starts_with('#')) return;
    line_.expect("at");
    time_ = line_.number("a time");
    if (time_ < 0) throw FormatError("the time is before the start");
    if (line_.accept("finger"))
      event_.finger = line_.integer("a finger", 9);
    else if (line_.accept("button"))
      event_.button = line_.integer("a button", 2);
    action(line_.word());
    line_.expectEnd();
  }

 private:
  void action(std::string_view name) {
    if (name == "press")
      add(Kind::press, line_.position());
    else if (name == "move")
      add(Kind::move, line_.position());
    else if (name == "release")
      add(Kind::release, {});
    else if (name == "cancel")
      add(Kind::cancel, {});
    else if (name == "click") {
      const Vec2 at = line_.position();
      gesture(at, at, line_.accept("for") ? line_.duration() : 0);
    } else if (name == "drag") {
      const Vec2 from = line_.position(), to = line_.position();
      line_.expect("for");
      gesture(from, to, line_.duration());
    } else if (name == "wheel") {
      event_.wheel = static_cast<float>(line_.number("the notches"));
      add(Kind::wheel, {});
    } else if (name == "key") {
      event_.key = line_.key();
      add(Kind::key, {});
    } else if (name == "text") {
      event_.text = line_.rest();
      add(Kind::text, {});
    } else {
      throw FormatError(fmt::format("there is no action \"{}\"", name));
    }
  }

  void gesture(Vec2 from, Vec2 to, double duration) {
    const double start = time_;
    add(Kind::press, from);
    if (from != to) {
      for (double passed = gestureStep; passed < duration; passed += gestureStep) {
        time_ = start + passed;
        add(Kind::move, glm::mix(from, to, static_cast<float>(passed / duration)));
      }
    }
    time_ = start + duration;
    add(Kind::release, to);
  }

  void add(Kind kind, std::optional<Vec2> position) {
    event_.kind = kind;
    event_.position = position;
    script_.steps.push_back({time_, event_});
  }

  ScriptLine line_;
  InputScript& script_;
  double time_ = 0;
  InputEvent event_;
};

}  // namespace

InputScript InputScript::parse(std::string_view text, std::string_view name) {
  InputScript script;
  for (int number = 1; !text.empty(); ++number) {
    const std::string_view line = text.substr(0, text.find('\n'));
    text.remove_prefix(std::min(line.size() + 1, text.size()));
    try {
      Reader(line, script).read();
    } catch (const FormatError& error) {
      throw FormatError(fmt::format("{}:{}: {}", name, number, error.what()));
    }
  }
  std::ranges::stable_sort(script.steps, {}, &Step::time);
  return script;
}

}  // namespace quav
