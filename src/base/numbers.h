#pragma once

#include <concepts>
#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

#include "base/culture.h"

namespace quav {

// The arithmetic that client and server must agree on to the unit, whatever the numbers.

// Sums and products that go on from the other end when they leave their type.
template <std::signed_integral T>
constexpr T wrappingAdd(T a, T b) {
  return static_cast<T>(static_cast<std::make_unsigned_t<T>>(a) + static_cast<std::make_unsigned_t<T>>(b));
}
template <std::signed_integral T>
constexpr T wrappingSubtract(T a, T b) {
  return static_cast<T>(static_cast<std::make_unsigned_t<T>>(a) - static_cast<std::make_unsigned_t<T>>(b));
}
template <std::signed_integral T>
constexpr T wrappingMultiply(T a, T b) {
  return static_cast<T>(static_cast<std::make_unsigned_t<T>>(a) * static_cast<std::make_unsigned_t<T>>(b));
}
// The lower half.
constexpr std::int32_t cut32(std::int64_t number) { return static_cast<std::int32_t>(number); }

// Division that never fails: by 0 it gives 0, and leaves the whole number as the remainder.
template <std::signed_integral T>
constexpr T guardedDivide(T a, T b) {
  return b == 0 ? 0 : b == -1 ? wrappingSubtract(T{0}, a) : static_cast<T>(a / b);
}
template <std::signed_integral T>
constexpr T guardedRemainder(T a, T b) {
  return b == 0 ? a : b == -1 ? T{0} : static_cast<T>(a % b);
}

// Cuts the fraction off. What lies outside the type gives its nearest end; what is no number gives 0.
template <std::signed_integral T>
constexpr T truncateTo(double number) {
  constexpr double end = -static_cast<double>(std::numeric_limits<T>::min());
  if (number != number) return 0;
  if (number >= end) return std::numeric_limits<T>::max();
  return number < -end ? std::numeric_limits<T>::min() : static_cast<T>(number);
}
// For the rules in which infinity turned into the smallest number on every device.
constexpr std::int32_t truncateInfinityToSmallest(double number) {
  constexpr double infinity = std::numeric_limits<double>::infinity();
  return number == infinity ? std::numeric_limits<std::int32_t>::min() : truncateTo<std::int32_t>(number);
}

// To the nearest whole number, or to so many decimals; halves go to the even neighbour.
double roundHalfEven(double number);
double roundHalfEven(double number, int decimals);

// What a text may hold around its digits. White space around it and a sign before it always may be there.
enum class NumberStyle {
  integer,  // nothing else
  real,     // a decimal point, groups, an exponent
  any,      // also a sign behind, parentheses for a negative number, the currency sign
};

// T is float, double or an integer of 32 or 64 bits with a sign, or of 32 bits without. A fraction or
// exponent suits an integer when the result is whole. Throws FormatError, and OverflowError when the number
// does not fit.
template <class T>
T parseNumber(std::string_view text, NumberStyle style = NumberStyle::any,
              const Culture& culture = Culture::invariant());
// The same, with none for a text that does not read or does not fit.
template <class T>
std::optional<T> readNumber(std::string_view text, NumberStyle style = NumberStyle::any,
                            const Culture& culture = Culture::invariant());

// The shortest usual form: 7 significant digits of a float and 15 of a double, such as 0.1, 1234567, 1E+15.
void appendNumber(std::string& text, float number);
void appendNumber(std::string& text, double number);
void appendNumber(std::string& text, std::int64_t number);
template <class T>
std::string numberText(T number) {
  std::string text;
  appendNumber(text, number);
  return text;
}

// Whole numbers in groups of three, as the player's language writes them.
std::string groupedNumber(std::int64_t number, const Culture& culture = Culture::current());

}  // namespace quav
