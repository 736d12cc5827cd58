#include "model/player/integer_decimal.h"

#include <algorithm>

#include "base/numbers.h"

namespace quav {

IntegerDecimal::IntegerDecimal(std::int64_t raw, std::int32_t digits)
    : decimalDigit(std::min<std::uint8_t>(static_cast<std::uint8_t>(digits), Maxlong64Digits)),
      rawNumber(Constrain(raw)) {
  while (decimalDigit > 0 && rawNumber % 10 == 0) {
    rawNumber /= 10;
    --decimalDigit;
  }
}

IntegerDecimal::IntegerDecimal(double number) {
  const std::int32_t digits = Maxlong64Digits - Digit(Constrain(number));
  *this = IntegerDecimal(truncateTo<std::int64_t>(number * static_cast<double>(PowTen(digits))), digits);
}

void IntegerDecimal::jsonKeys(JsonKeys& json) {
  json.key("decimalDigit", decimalDigit, 0);
  json.key("integer", rawNumber, 0);
  if (json.reading()) *this = IntegerDecimal(rawNumber, decimalDigit);
}

std::int64_t IntegerDecimal::withDigits(std::int32_t digits) const {
  return digits < decimalDigit ? rawNumber / PowTen(decimalDigit - digits)
                               : rawNumber * PowTen(digits - decimalDigit);
}

// Places that would not fit beside the larger number's digits are cut off both numbers first.
IntegerDecimal IntegerDecimal::Add(IntegerDecimal other) const {
  const std::int32_t digits = std::min(Maxlong64Digits - std::max(IntegralDigit(), other.IntegralDigit()),
                                       std::max(DecimalDigit(), other.DecimalDigit()));
  return {withDigits(digits) + other.withDigits(digits), digits};
}

IntegerDecimal IntegerDecimal::Minus(IntegerDecimal other) const {
  return Add(IntegerDecimal(-other.rawNumber, other.decimalDigit));
}

IntegerDecimal IntegerDecimal::Multiply(IntegerDecimal other) const {
  if (rawNumber == 0 || other.rawNumber == 0) return 0;
  const std::int32_t room = Maxlong64Digits - IntegralDigit() - other.IntegralDigit();
  if (room <= 0) return (rawNumber > 0) == (other.rawNumber > 0) ? MaxIntegerDecimal : -MaxIntegerDecimal;

  // Places that do not fit are cut off one by one, from the number that has more of them.
  std::int32_t digits = decimalDigit, otherDigits = other.decimalDigit;
  while (digits + otherDigits > room) --(digits >= otherDigits ? digits : otherDigits);
  return {withDigits(digits) * other.withDigits(otherDigits), digits + otherDigits};
}

IntegerDecimal IntegerDecimal::AddOneReturnPositive() const {
  const IntegerDecimal sum = Add(1);
  return sum.rawNumber > 0 ? sum : 0;
}

std::int64_t IntegerDecimal::PowTen(std::int32_t exponent) {
  std::int64_t power = 1;
  for (; exponent > 0; --exponent) power = wrappingMultiply<std::int64_t>(power, 10);
  return power;
}

std::int32_t IntegerDecimal::Digit(std::int64_t number) {
  std::int32_t digits = 0;
  for (; number != 0; number /= 10) ++digits;
  return std::min(digits, Maxlong64Digits);
}

std::int64_t IntegerDecimal::Constrain(std::int64_t number) {
  return std::clamp(number, -MaxIntegerDecimal, MaxIntegerDecimal);
}
std::int64_t IntegerDecimal::Constrain(double number) { return Constrain(truncateTo<std::int64_t>(number)); }

}  // namespace quav
