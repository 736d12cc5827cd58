#pragma once

#include "model/json_keys.h"

namespace quav {

// A decimal number that client and server compute alike, without floating point: eighteen digits, of which
// some stand behind the point. Whatever is larger becomes the largest. Equal numbers have equal fields.
class IntegerDecimal {
 public:
  static constexpr std::int64_t MaxIntegerDecimal = 999999999999999999;
  static constexpr int Maxlong64Digits = 18;

  IntegerDecimal() = default;
  IntegerDecimal(std::int32_t number) : IntegerDecimal(number, 0) {}
  IntegerDecimal(std::int64_t number) : IntegerDecimal(number, 0) {}
  // That many of the number's digits stand behind the point; only the low 8 bits of `decimalDigit` count.
  IntegerDecimal(std::int64_t rawNumber, std::int32_t decimalDigit);
  explicit IntegerDecimal(double number);
  void jsonKeys(JsonKeys& json);

  std::int64_t RawNumber() const { return rawNumber; }
  std::int32_t DecimalDigit() const { return decimalDigit; }
  std::int64_t Augment() const { return PowTen(decimalDigit); }
  std::int64_t IntegralPart() const { return rawNumber / Augment(); }
  std::int32_t IntegralDigit() const { return Digit(IntegralPart()); }
  double Decimal() const { return static_cast<double>(rawNumber) / static_cast<double>(Augment()); }

  IntegerDecimal Add(IntegerDecimal other) const;
  IntegerDecimal Minus(IntegerDecimal other) const;
  IntegerDecimal Multiply(IntegerDecimal other) const;
  IntegerDecimal AddOneReturnPositive() const;  // 0 when one more is still below it
  friend bool operator==(IntegerDecimal, IntegerDecimal) = default;

  static std::int64_t PowTen(std::int32_t exponent);  // 1 for what is below 0; the exponent is 18 at most
  static std::int32_t Digit(std::int64_t number);     // how many it has, 18 at most; 0 has none
  static std::int64_t Constrain(std::int64_t number);
  static std::int64_t Constrain(double number);

 private:
  std::int64_t withDigits(std::int32_t digits) const;  // the raw number it would have

  std::uint8_t decimalDigit = 0;
  std::int64_t rawNumber = 0;
};

}  // namespace quav
