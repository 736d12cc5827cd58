#include "base/digits.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace quav {

Digits Digits::of(std::int64_t number) {
  Digits made;
  made.negative = number < 0;
  char buffer[24];
  made.digits.assign(buffer + made.negative, std::to_chars(buffer, std::end(buffer), number).ptr);
  made.point = static_cast<int>(made.digits.size());
  made.digits.resize(made.digits.find_last_not_of('0') + 1);
  return made;
}

Digits Digits::of(double number, int significant) {
  char buffer[32];  // "-d.ddde+xxx"
  const char* end =
      std::to_chars(buffer, std::end(buffer), number, std::chars_format::scientific, significant - 1).ptr;
  const char* exponent = std::find(buffer, const_cast<char*>(end), 'e') + 1;
  Digits made;
  made.negative = buffer[0] == '-';
  for (const char* at = buffer + made.negative; at != exponent - 1; ++at) {
    if (*at != '.') made.digits += *at;
  }
  made.digits.resize(made.digits.find_last_not_of('0') + 1);
  if (made.digits.empty()) return {};
  std::from_chars(*exponent == '+' ? exponent + 1 : exponent, end, made.point);
  ++made.point;
  return made;
}

void Digits::roundToDecimals(int decimals) {
  const auto kept = std::int64_t{point} + decimals;
  if (kept >= static_cast<std::int64_t>(digits.size())) return;
  const bool up = kept >= 0 && digits[static_cast<std::size_t>(kept)] >= '5';
  digits.resize(static_cast<std::size_t>(std::max<std::int64_t>(kept, 0)));
  if (up) {
    while (!digits.empty() && digits.back() == '9') digits.pop_back();
    if (digits.empty()) {
      digits = "1";
      ++point;
    } else {
      ++digits.back();
    }
  }
  digits.resize(digits.find_last_not_of('0') + 1);
  if (digits.empty()) *this = {};
}

std::string Digits::plain(int leastWhole, int leastDecimals, const Culture& culture, bool grouped) const {
  const int count = static_cast<int>(digits.size());
  const auto digitAt = [&](int at) {
    return at >= 0 && at < count ? digits[static_cast<std::size_t>(at)] : '0';
  };
  std::string text = negative ? "-" : "";
  const int whole = std::max(point, leastWhole);
  for (int left = whole; left > 0; --left) {
    text += digitAt(point - left);
    if (grouped && left > 1 && left % 3 == 1) text += culture.groupSeparator();
  }
  const int decimals = std::max(count - point, leastDecimals);
  if (decimals > 0) text += culture.decimalPoint();
  for (int at = 0; at < decimals; ++at) text += digitAt(point + at);
  return text;
}

}  // namespace quav
