#include "base/numbers.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "base/digits.h"
#include "base/error.h"

namespace quav {
namespace {

constexpr std::string_view invariantCurrency = "\u00A4";

// Reads a text from left to right; every piece that is asked for is taken when it stands there.
class NumberReader {
 public:
  NumberReader(std::string_view text, NumberStyle style, const Culture& culture)
      : rest_(text), style_(style), culture_(culture) {}

  std::optional<Digits> read() {
    readFront();
    if (!readDigits()) return {};
    if (style_ != NumberStyle::integer) readExponent();
    readBack();
    if (!rest_.empty() || parenthesis_) return {};
    if (made_.digits.empty()) return Digits{};
    return std::move(made_);
  }

 private:
  bool take(std::string_view piece) {
    if (piece.empty() || !rest_.starts_with(piece)) return false;
    rest_.remove_prefix(piece.size());
    return true;
  }
  bool takeSpace() {
    if (rest_.empty() || !(rest_[0] == ' ' || (rest_[0] >= '\t' && rest_[0] <= '\r'))) return false;
    rest_.remove_prefix(1);
    return true;
  }
  bool takeSign() {
    if (signed_) return false;
    if (take("-")) return signed_ = made_.negative = true;
    return signed_ = take("+");
  }
  bool takeCurrency() { return !currency_ && (currency_ = take(invariantCurrency)); }

  void readFront() {
    const bool any = style_ == NumberStyle::any;
    while (true) {
      // "- 5" is no number, but a currency sign may stand apart.
      if ((!signed_ || currency_) && takeSpace()) continue;
      if (takeSign()) continue;
      if (any && !signed_ && take("(")) {
        signed_ = parenthesis_ = made_.negative = true;
        continue;
      }
      if (any && takeCurrency()) continue;
      return;
    }
  }

  bool readDigits() {
    bool found = false, decimals = false;
    while (!rest_.empty()) {
      const char digit = rest_[0];
      if (digit >= '0' && digit <= '9') {
        rest_.remove_prefix(1);
        found = true;
        const bool leadingZero = digit == '0' && made_.digits.empty();
        if (!leadingZero) made_.digits += digit;
        made_.point += decimals ? -leadingZero : !leadingZero;
      } else if (style_ == NumberStyle::integer) {
        break;
      } else if (!decimals && take(culture_.decimalPoint())) {
        decimals = true;
      } else if (decimals || !found || !take(culture_.groupSeparator())) {
        break;
      }
    }
    made_.digits.resize(made_.digits.find_last_not_of('0') + 1);
    return found;
  }

  void readExponent() {
    if (rest_.empty() || (rest_[0] | 0x20) != 'e') return;
    std::string_view after = rest_.substr(1);
    const bool negative = after.starts_with('-');
    if (negative || after.starts_with('+')) after.remove_prefix(1);
    if (after.empty() || after[0] < '0' || after[0] > '9') return;
    constexpr int beyondEverything = 100'000'000;
    int exponent = 0;
    while (!after.empty() && after[0] >= '0' && after[0] <= '9') {
      exponent = std::min(exponent * 10 + (after[0] - '0'), beyondEverything);
      after.remove_prefix(1);
    }
    made_.point += negative ? -exponent : exponent;
    rest_ = after;
  }

  void readBack() {
    const bool any = style_ == NumberStyle::any;
    while (true) {
      if (takeSpace()) continue;
      if (any && takeSign()) continue;
      if (parenthesis_ && take(")")) {
        parenthesis_ = false;
        continue;
      }
      if (any && takeCurrency()) continue;
      return;
    }
  }

  std::string_view rest_;
  const NumberStyle style_;
  const Culture& culture_;
  Digits made_;
  bool signed_ = false, parenthesis_ = false, currency_ = false;
};

// None when the number does not fit T.
template <class T>
std::optional<T> convert(const Digits& number) {
  if (number.digits.empty()) return T{0};
  const std::size_t length = number.digits.size();
  std::string text = number.negative ? "-" : "";
  text += number.digits;
  if constexpr (std::integral<T>) {
    constexpr int longest = std::numeric_limits<T>::digits10 + 1;
    if (number.point > longest || number.point < static_cast<std::int64_t>(length)) return {};
    text.append(static_cast<std::size_t>(number.point) - length, '0');
  } else {
    text += 'e';
    text += std::to_string(number.point - static_cast<std::int64_t>(length));
  }
  T result{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), result);
  if (error == std::errc()) {
    if constexpr (std::floating_point<T>) {
      if (std::isinf(result)) return {};
    }
    return result;
  }
  if constexpr (std::floating_point<T>) {
    if (number.point < 0) return number.negative ? -T{0} : T{0};  // too small to tell from 0
  }
  return {};
}

template <class T>
void appendGeneral(std::string& text, T number, int significant) {
  if (std::isnan(number)) return void(text += "NaN");
  if (std::isinf(number)) return void(text += number < 0 ? "-Infinity" : "Infinity");
  if (number == 0) return void(text += '0');
  const Digits made = Digits::of(static_cast<double>(number), significant);
  const int exponent = made.point - 1;
  if (exponent > -5 && exponent < significant) return void(text += made.plain(1, 0, Culture::invariant()));
  if (made.negative) text += '-';
  text += made.digits[0];
  if (made.digits.size() > 1) text.append(".").append(made.digits, 1);
  text += exponent < 0 ? "E-" : "E+";
  if (std::abs(exponent) < 10) text += '0';
  text += std::to_string(std::abs(exponent));
}

// The digits of a usual float fit a double with room to spare, which is many times faster. Only what lies
// close to the middle of two results needs the exact way.
bool appendUsual(std::string& text, float number) {
  constexpr std::int64_t powers[] = {
      1, 10, 100, 1'000, 10'000, 100'000, 1'000'000, 10'000'000, 100'000'000, 1'000'000'000, 10'000'000'000};
  const double size = std::abs(double{number});
  if (!(size >= 1e-4 && size < 1e7)) return false;
  int decimals = 0;
  while (size * static_cast<double>(powers[decimals]) < 1e6) ++decimals;
  const double shifted = size * static_cast<double>(powers[decimals]), below = std::floor(shifted);
  if (std::abs(shifted - below - 0.5) <= 1e-6) return false;
  std::int64_t digits = static_cast<std::int64_t>(below) + (shifted - below > 0.5);
  for (; decimals > 0 && digits % 10 == 0; --decimals) digits /= 10;

  char buffer[24] = "-";
  char* const whole = buffer + (number < 0);
  char* end = std::to_chars(whole, std::end(buffer), digits / powers[decimals]).ptr;
  if (decimals > 0) {
    char* const point = end;
    end = std::to_chars(point, std::end(buffer), digits % powers[decimals] + powers[decimals]).ptr;
    *point = '.';  // in place of the 1 that has kept the zeros
  }
  text.append(buffer, end);
  return true;
}

}  // namespace

// The processor's rounding, which nothing in this program changes, is this one.
double roundHalfEven(double number) { return std::nearbyint(number); }

double roundHalfEven(double number, int decimals) {
  const double scale = std::pow(10.0, decimals);
  return std::nearbyint(number * scale) / scale;
}

template <class T>
T parseNumber(std::string_view text, NumberStyle style, const Culture& culture) {
  const auto digits = NumberReader(text, style, culture).read();
  if (!digits) throw FormatError("the text is not a number");
  const auto number = convert<T>(*digits);
  if (!number) throw OverflowError("the number in the text does not fit");
  return *number;
}

template <class T>
std::optional<T> readNumber(std::string_view text, NumberStyle style, const Culture& culture) {
  const auto digits = NumberReader(text, style, culture).read();
  return digits ? convert<T>(*digits) : std::nullopt;
}

template std::int32_t parseNumber(std::string_view, NumberStyle, const Culture&);
template std::int64_t parseNumber(std::string_view, NumberStyle, const Culture&);
template std::uint32_t parseNumber(std::string_view, NumberStyle, const Culture&);
template float parseNumber(std::string_view, NumberStyle, const Culture&);
template double parseNumber(std::string_view, NumberStyle, const Culture&);
template std::optional<std::int32_t> readNumber(std::string_view, NumberStyle, const Culture&);
template std::optional<std::int64_t> readNumber(std::string_view, NumberStyle, const Culture&);
template std::optional<std::uint32_t> readNumber(std::string_view, NumberStyle, const Culture&);
template std::optional<float> readNumber(std::string_view, NumberStyle, const Culture&);
template std::optional<double> readNumber(std::string_view, NumberStyle, const Culture&);

void appendNumber(std::string& text, float number) {
  if (!appendUsual(text, number)) appendGeneral(text, number, 7);
}
void appendNumber(std::string& text, double number) { appendGeneral(text, number, 15); }
void appendNumber(std::string& text, std::int64_t number) {
  char buffer[24];
  text.append(buffer, std::to_chars(buffer, std::end(buffer), number).ptr);
}

std::string groupedNumber(std::int64_t number, const Culture& culture) {
  return Digits::of(number).plain(1, 0, culture, true);
}

}  // namespace quav
