#include "engine/input/input_script.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <fstream>
#include <iterator>

#include "base/error.h"

namespace quav {
namespace {

using Kind = InputEvent::Kind;

constexpr double gestureStep = 1.0 / 120;  // how often a finger that moves tells where it is
constexpr double longestGesture = 600;

// Reads one line, word by word.
class Line {
 public:
  Line(std::string_view text, InputScript& script) : rest_(text), script_(script) {}

  void read() {
    if (peek().empty() || peek().starts_with('#')) return;
    expect("at");
    time_ = number("a time");
    if (time_ < 0) throw FormatError("the time is before the start");
    if (accept("finger"))
      event_.finger = integer("a finger", 9);
    else if (accept("button"))
      event_.button = integer("a button", 2);
    action(word());
    if (!peek().empty()) throw FormatError(fmt::format("\"{}\" is too much", rest_));
  }

 private:
  void action(std::string_view name) {
    if (name == "press")
      add(Kind::press, position());
    else if (name == "move")
      add(Kind::move, position());
    else if (name == "release")
      add(Kind::release, {});
    else if (name == "cancel")
      add(Kind::cancel, {});
    else if (name == "click") {
      const Vec2 at = position();
      gesture(at, at, accept("for") ? duration() : 0);
    } else if (name == "drag") {
      const Vec2 from = position(), to = position();
      expect("for");
      gesture(from, to, duration());
    } else if (name == "wheel") {
      event_.wheel = static_cast<float>(number("the notches"));
      add(Kind::wheel, {});
    } else if (name == "key") {
      const std::string_view key = word();
      const auto names = enumNames(Key{});
      const auto found = std::ranges::find(names, key);
      if (found == names.end()) throw FormatError(fmt::format("there is no key \"{}\"", key));
      event_.key = static_cast<Key>(found - names.begin());
      add(Kind::key, {});
    } else if (name == "text") {
      skipSpaces();
      event_.text = std::exchange(rest_, {});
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

  // --- words
  void skipSpaces() { rest_.remove_prefix(std::min(rest_.find_first_not_of(" \t\r"), rest_.size())); }
  std::string_view peek() {
    skipSpaces();
    return rest_.substr(0, rest_.find_first_of(" \t\r"));
  }
  std::string_view word() {
    const std::string_view found = peek();
    if (found.empty()) throw FormatError("the line ends too early");
    rest_.remove_prefix(found.size());
    return found;
  }
  bool accept(std::string_view expected) {
    if (peek() != expected) return false;
    word();
    return true;
  }
  void expect(std::string_view expected) {
    if (!accept(expected)) throw FormatError(fmt::format("\"{}\" is expected, not \"{}\"", expected, peek()));
  }
  double number(std::string_view what) {
    const std::string_view text = word();
    double value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size() || !(std::abs(value) <= 1e6)) {
      throw FormatError(fmt::format("{} is expected, not \"{}\"", what, text));
    }
    return value;
  }
  int integer(std::string_view what, int highest) {
    const double value = number(what);
    if (value < 0 || value > highest || value != std::floor(value)) {
      throw FormatError(fmt::format("{} is a number from 0 to {}", what, highest));
    }
    return static_cast<int>(value);
  }
  double duration() {
    const double value = number("a duration");
    if (value < 0 || value > longestGesture) {
      throw FormatError(fmt::format("a gesture takes 0 to {} seconds", longestGesture));
    }
    return value;
  }
  Vec2 position() {
    const double x = number("x"), y = number("y");
    return {static_cast<float>(x), static_cast<float>(y)};
  }

  std::string_view rest_;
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
      Line(line, script).read();
    } catch (const FormatError& error) {
      throw FormatError(fmt::format("{}:{}: {}", name, number, error.what()));
    }
  }
  std::ranges::stable_sort(script.steps, {}, &Step::time);
  return script;
}

InputScript InputScript::read(const std::filesystem::path& file) {
  std::ifstream stream(file, std::ios::binary);
  if (!stream) throw NotFoundError("cannot read the input script " + file.string());
  const std::string text{std::istreambuf_iterator<char>(stream), {}};
  return parse(text, file.string());
}

}  // namespace quav
