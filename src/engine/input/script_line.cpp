#include "engine/input/script_line.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>

#include "base/enum_names.h"
#include "base/error.h"

namespace quav {
namespace {

constexpr double longestGesture = 600;

}  // namespace

std::string_view ScriptLine::peek() {
  rest_.remove_prefix(std::min(rest_.find_first_not_of(" \t\r"), rest_.size()));
  return rest_.substr(0, rest_.find_first_of(" \t\r"));
}

std::string_view ScriptLine::word() {
  const std::string_view found = peek();
  if (found.empty()) throw FormatError("the line ends too early");
  rest_.remove_prefix(found.size());
  return found;
}

bool ScriptLine::accept(std::string_view expected) {
  if (peek() != expected) return false;
  word();
  return true;
}

void ScriptLine::expect(std::string_view expected) {
  if (!accept(expected)) throw FormatError(fmt::format("\"{}\" is expected, not \"{}\"", expected, peek()));
}

void ScriptLine::expectEnd() {
  if (!peek().empty()) throw FormatError(fmt::format("\"{}\" is too much", rest_));
}

std::string_view ScriptLine::rest() {
  peek();
  return std::exchange(rest_, {});
}

std::optional<std::string> ScriptLine::acceptQuoted() {
  if (!peek().starts_with('"')) return {};
  std::string text;
  for (std::size_t i = 1; i < rest_.size(); ++i) {
    if (rest_[i] == '"') {
      rest_.remove_prefix(i + 1);
      return text;
    }
    if (rest_.substr(i).starts_with("\\\"")) ++i;
    text += rest_[i];
  }
  throw FormatError("the closing quote is missing");
}

double ScriptLine::number(std::string_view what) {
  const std::string_view text = word();
  double value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size() || !(std::abs(value) <= 1e6)) {
    throw FormatError(fmt::format("{} is expected, not \"{}\"", what, text));
  }
  return value;
}

int ScriptLine::integer(std::string_view what, int highest) {
  const double value = number(what);
  if (value < 0 || value > highest || value != std::floor(value)) {
    throw FormatError(fmt::format("{} is a number from 0 to {}", what, highest));
  }
  return static_cast<int>(value);
}

double ScriptLine::duration() {
  const double value = number("a duration");
  if (value < 0 || value > longestGesture) {
    throw FormatError(fmt::format("this can last 0 to {} seconds", longestGesture));
  }
  return value;
}

Vec2 ScriptLine::position() {
  const double x = number("x"), y = number("y");
  return {static_cast<float>(x), static_cast<float>(y)};
}

Key ScriptLine::key() {
  const std::string_view name = word();
  if (const auto named = valueNamed<Key>(name)) return *named;
  throw FormatError(fmt::format("there is no key \"{}\"", name));
}

}  // namespace quav
