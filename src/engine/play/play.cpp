#include "engine/play/play.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <map>

#include "base/numbers.h"
#include "engine/engine.h"
#include "engine/graphics/graphics.h"
#include "engine/input/input.h"
#include "engine/input/script_line.h"
#include "engine/scene/scene.h"

namespace quav {
namespace {

using Kind = InputEvent::Kind;

Actor::Place readPlace(ScriptLine& line) {
  if (auto name = line.acceptQuoted()) return {.name = std::move(*name)};
  return {.point = line.position()};
}

std::string readName(ScriptLine& line) {
  if (auto name = line.acceptQuoted()) return std::move(*name);
  throw FormatError(fmt::format("a name in quotes is expected, not \"{}\"", line.peek()));
}

double readDuration(ScriptLine& line, double usual) { return line.accept("for") ? line.duration() : usual; }

// "1d 2h 30m"
std::int64_t readMillis(ScriptLine& line) {
  constexpr std::string_view units = "smhd";
  constexpr std::int64_t seconds[] = {1, 60, 3600, 86400};
  std::int64_t sum = 0;
  do {
    const std::string_view word = line.word();
    const std::size_t unit = units.find(word.back());
    const auto count = readNumber<int>(word.substr(0, word.size() - 1), NumberStyle::integer);
    if (unit == std::string_view::npos || !count || *count < 0) {
      throw FormatError(fmt::format("a time such as 2h or 30m is expected, not \"{}\"", word));
    }
    sum += *count * seconds[unit] * 1000;
  } while (!line.peek().empty());
  return sum;
}

std::map<std::string, Play::Reader, std::less<>>& taughtActions() {
  static auto& actions = *new std::map<std::string, Play::Reader, std::less<>>;
  return actions;
}

}  // namespace

Play::Play(Engine& engine, std::string_view text, std::string name)
    : engine_(engine), actor_(engine), name_(std::move(name)) {
  std::string timed;  // the lines of InputScript, each in its place
  for (int number = 1; !text.empty(); ++number) {
    const std::string_view whole = text.substr(0, text.find('\n'));
    text.remove_prefix(std::min(whole.size() + 1, text.size()));
    ScriptLine line(whole);
    const std::string_view first = line.peek();
    if (first == "at") timed += whole;
    timed += '\n';
    if (first.empty() || first == "at" || first.starts_with('#')) continue;
    if (lines_.empty()) beginsWithScene_ = first == "scene";
    takesPictures_ |= first == "shot";
    try {
      const std::string_view action = line.word();
      Act act = readHands(action, line);
      if (!act) act = readEyes(action, line);
      if (!act) act = readWorld(action, line);
      if (!act) act = readTaught(action, line);
      if (!act) throw FormatError(fmt::format("there is no action \"{}\"", action));
      line.expectEnd();
      lines_.push_back({number, std::string(whole), std::move(act)});
    } catch (const FormatError& error) {
      throw FormatError(fmt::format("{}:{}: {}", name_, number, error.what()));
    }
  }
  timed_ = InputScript::parse(timed, name_);
}

// --- the actions

Play::Act Play::readHands(std::string_view action, ScriptLine& line) {
  Actor& actor = actor_;
  if (action == "click") return [&actor, at = readPlace(line)] { return actor.hold(at, 0); };
  if (action == "hold") {
    const auto at = readPlace(line);
    return [&actor, at, duration = readDuration(line, 1)] { return actor.hold(at, duration); };
  }
  if (action == "drag") {
    const auto from = readPlace(line);
    if (line.accept("by")) {
      const Vec2 way = line.position();
      return [&actor, from, way, duration = readDuration(line, 0.3)] {
        return actor.dragBy(from, way, duration);
      };
    }
    line.expect("to");
    const auto to = readPlace(line);
    return [&actor, from, to, duration = readDuration(line, 0.3)] { return actor.drag(from, to, duration); };
  }
  if (action == "pan") {
    const Vec2 way = line.position();
    return [&actor, way, duration = readDuration(line, 0.3)] { return actor.dragBy({}, way, duration); };
  }
  if (action == "pinch") {
    const auto factor = static_cast<float>(line.number("a factor"));
    if (!(factor > 0)) throw FormatError("a factor is above 0");
    const auto at = line.accept("on") ? readPlace(line) : Actor::Place{};
    return [&actor, at, factor, duration = readDuration(line, 0.3)] {
      return actor.pinch(at, factor, duration);
    };
  }
  if (action == "wheel") {
    const auto notches = static_cast<float>(line.number("the notches"));
    const auto at = line.accept("on") ? readPlace(line) : Actor::Place{};
    return [&actor, at, notches] { return actor.wheel(at, notches); };
  }
  if (action == "key") {
    return [&actor, key = line.key()] { return actor.type({.kind = Kind::key, .key = key}); };
  }
  if (action == "text") {
    return
        [&actor, text = std::string(line.rest())] { return actor.type({.kind = Kind::text, .text = text}); };
  }
  return {};
}

Play::Act Play::readEyes(std::string_view action, ScriptLine& line) {
  Actor& actor = actor_;
  if (action == "wait") {
    const bool isGone = line.accept("no");
    if (!isGone && !line.peek().starts_with('"')) {
      return [&actor, seconds = line.duration()] { return actor.pass(seconds); };
    }
    const std::string name = readName(line);
    return [&actor, isGone, name, patience = readDuration(line, 30)] {
      return isGone ? actor.awaitGone(name, patience) : actor.awaitSeen(name, patience);
    };
  }
  if (action != "expect") return {};
  if (line.accept("no")) return [&actor, name = readName(line)] { return actor.awaitGone(name); };
  if (const bool usable = line.accept("enabled"); usable || line.accept("disabled")) {
    return [&actor, usable, name = readName(line)] { return actor.awaitUsable(name, usable); };
  }
  if (!line.peek().starts_with('"')) {
    const int count = line.integer("a count before the name", 1'000'000);
    return [&actor, count, name = readName(line)] { return actor.awaitCount(name, count); };
  }
  const std::string name = readName(line);
  if (line.peek().empty()) return [&actor, name] { return actor.awaitSeen(name); };
  return [&actor, name, text = readName(line)] { return actor.awaitText(name, text); };
}

Play::Act Play::readWorld(std::string_view action, ScriptLine& line) {
  if (action == "scene") {
    return [this, name = std::string(line.word())] { return engine_.scene().load(name + "/scene"); };
  }
  if (action == "screen") return [this, shape = std::string(line.word())] { return resize(shape); };
  if (action == "pass") return [this, millis = readMillis(line)] { return passTime(millis); };
  if (action == "look") return [this] { return look(); };
  if (action == "shot") return [this, file = std::string(line.word())] { return shoot(file); };
  return {};
}

void Play::teach(std::string action, Reader reader) {
  taughtActions()[std::move(action)] = std::move(reader);
}

Play::Act Play::readTaught(std::string_view action, ScriptLine& line) {
  const auto known = taughtActions().find(action);
  if (known == taughtActions().end()) return {};
  return [this, deed = known->second(line)] { return actor_.until(deed); };
}

Routine<void> Play::resize(std::string shape) {
  resizeScreen(engine_, shape);
  co_await endOfFrame();
}

Routine<void> Play::passTime(std::int64_t millis) {
  engine_.passTime(millis);
  co_await endOfFrame();
}

Routine<void> Play::look() {
  std::fputs(Onlooker(engine_).touchable().c_str(), stdout);
  co_return;
}

Routine<void> Play::shoot(std::string file) {
  writePng(engine_.graphics().screenshot(), file);
  co_return;
}

// --- running

void Play::start() {
  engine_.input().play(timed_);
  running_ = engine_.routines().start(run());
}

const std::string& Play::finish(double frame) {
  start();
  while (!isOver()) engine_.frame(frame);
  return failure_;
}

Routine<void> Play::run() {
  const double end = engine_.time() + (timed_.steps.empty() ? 0 : timed_.steps.back().time);
  co_await endOfFrame();
  for (const Line& line : lines_) {
    try {
      co_await line.act();
    } catch (const std::exception& error) {
      failure_ = fmt::format("{}:{}: {}: {}", name_, line.number, line.text, error.what());
      co_return;
    }
  }
  while (engine_.time() < end) co_await endOfFrame();
  co_await endOfFrame();  // for what came last
}

// --- screens

void resizeScreen(Engine& engine, std::string_view shape) {
  IVec2 size{0};
  int notch = 0;
  if (shape == "phone") {
    size = {1600, 720}, notch = 70;
  } else if (shape == "wide") {
    size = {1280, 720};
  } else if (shape == "tablet") {
    size = {1024, 768};
  } else {
    const std::size_t cross = shape.find('x');
    const auto width = readNumber<int>(shape.substr(0, cross), NumberStyle::integer);
    const auto height =
        readNumber<int>(cross == std::string_view::npos ? "" : shape.substr(cross + 1), NumberStyle::integer);
    size = {width.value_or(0), height.value_or(0)};
  }
  constexpr int largest = 8192;
  if (size.x < 1 || size.y < 1 || size.x > largest || size.y > largest) {
    throw FormatError(
        fmt::format("a screen is phone, wide, tablet or a size like 1600x720, not \"{}\"", shape));
  }
  engine.input().resizeScreen(size);
  Screen screen = engine.input().screen();
  screen.safeArea.x += static_cast<float>(notch);
  screen.safeArea.width -= static_cast<float>(notch);
  engine.input().setScreen(screen);
}

}  // namespace quav
