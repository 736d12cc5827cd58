#include "base/format.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <optional>

#include "base/digits.h"
#include "base/numbers.h"

namespace quav {
namespace {

struct NumberPattern {
  int leastWhole = 1;
  int decimals = 0;
  bool grouped = false;
};

std::optional<NumberPattern> readPattern(std::string_view text) {
  constexpr int most = 20;
  if (text.starts_with('n') || text.starts_with('N')) {
    int decimals = 2;
    const char* end = text.data() + text.size();
    if (text.size() > 1) {
      const auto [stop, error] = std::from_chars(text.data() + 1, end, decimals);
      if (error != std::errc() || stop != end || decimals < 0 || decimals > most) return {};
    }
    return NumberPattern{1, decimals, true};
  }
  const std::string_view whole = text.substr(0, text.find('.'));
  const std::string_view decimals = text.substr(std::min(text.size(), whole.size() + 1));
  if (text.empty() || text.size() > most || whole.find_first_not_of("#,0") != whole.npos ||
      decimals.find_first_not_of('0') != decimals.npos) {
    return {};
  }
  return NumberPattern{static_cast<int>(std::ranges::count(whole, '0')), static_cast<int>(decimals.size()),
                       whole.find(',') != whole.npos};
}

// None when the pattern makes no sense.
std::optional<std::string> valueText(const Value& value, std::string_view pattern, const Culture& culture) {
  if (value.isNull()) return "";
  if (value.isText()) return value.text();
  if (value.kind() == Value::Kind::boolean) return value.boolean() ? "True" : "False";
  if (!value.isNumber()) return {};

  const bool isFloat = value.kind() == Value::Kind::float32;
  const bool isInteger = !isFloat && value.kind() != Value::Kind::float64;
  if (pattern.empty() || (!isInteger && !std::isfinite(value.number()))) {
    std::string text = isInteger ? numberText(value.integer())
                       : isFloat ? numberText(static_cast<float>(value.number()))
                                 : numberText(value.number());
    if (const auto point = text.find('.'); point != text.npos) text.replace(point, 1, culture.decimalPoint());
    return text;
  }
  const auto read = readPattern(pattern);
  if (!read) return {};
  Digits digits = isInteger ? Digits::of(value.integer()) : Digits::of(value.number(), isFloat ? 7 : 15);
  digits.roundToDecimals(read->decimals);
  return digits.plain(read->leastWhole, read->decimals, culture, read->grouped);
}

// The text for what stands between two braces, such as `1:00`.
std::optional<std::string> fill(std::string_view part, std::span<const Value> arguments,
                                const Culture& culture) {
  std::size_t number = 0;
  const char* end = part.data() + part.size();
  const auto [stop, error] = std::from_chars(part.data(), end, number);
  if (error != std::errc() || number >= arguments.size() || (stop != end && *stop != ':')) return {};
  return valueText(arguments[number], stop == end ? "" : std::string_view(stop + 1, end), culture);
}

}  // namespace

std::string formatValues(std::string_view pattern, std::span<const Value> arguments, const Culture& culture) {
  std::string text;
  while (true) {
    const std::size_t brace = pattern.find_first_of("{}");
    text += pattern.substr(0, brace);
    if (brace == pattern.npos) return text;
    pattern.remove_prefix(brace);

    std::size_t length = 1;
    if (pattern.size() > 1 && pattern[1] == pattern[0]) {
      text += pattern[0];
      length = 2;
    } else if (const std::size_t end = pattern.find_first_of("{}", 1);
               pattern[0] == '{' && end != pattern.npos && pattern[end] == '}') {
      length = end + 1;
      const auto filled = fill(pattern.substr(1, end - 1), arguments, culture);
      text += filled ? std::string_view(*filled) : pattern.substr(0, length);
    } else {
      text += pattern[0];
    }
    pattern.remove_prefix(length);
  }
}

}  // namespace quav
