#include "model/player/integer_decimal.h"

#include <cmath>

#include "json/json_reader.h"

namespace quav {

void PrintTo(IntegerDecimal number, std::ostream* out) {
  *out << number.RawNumber() << " with " << number.DecimalDigit() << " places";
}

namespace {

constexpr std::int64_t most = IntegerDecimal::MaxIntegerDecimal;

bool is(IntegerDecimal number, std::int64_t raw, std::int32_t digits) {
  if (number.RawNumber() == raw && number.DecimalDigit() == digits) return true;
  ADD_FAILURE() << testing::PrintToString(number);
  return false;
}

TEST(IntegerDecimal, HasOneFormForEachNumber) {
  EXPECT_TRUE(is({1500, 3}, 15, 1));
  EXPECT_TRUE(is({0, 5}, 0, 0));
  EXPECT_TRUE(is({-1200, 2}, -12, 0));
  EXPECT_TRUE(is({7, 300}, 7, 18));
  EXPECT_TRUE(is(std::numeric_limits<std::int64_t>::min(), -most, 0));
  EXPECT_EQ(IntegerDecimal(-1250, 2).IntegralPart(), -12);
}

TEST(IntegerDecimal, ComputesExactly) {
  const IntegerDecimal half(5, 1), oneAndHalf(15, 1), twoAndQuarter(225, 2), large(100000000000000000);
  EXPECT_TRUE(is(oneAndHalf.Add(twoAndQuarter), 375, 2));
  EXPECT_TRUE(is(oneAndHalf.Minus(3), -15, 1));
  EXPECT_TRUE(is(oneAndHalf.Multiply(twoAndQuarter), 3375, 3));
  EXPECT_TRUE(is(IntegerDecimal(most).Add(1), most, 0));
  EXPECT_TRUE(is(IntegerDecimal(123456789123456789, 9).Multiply({12345678, 4}), 15241567777351104, 5));
  EXPECT_TRUE(is(large.Multiply(half), most, 0));
  EXPECT_TRUE(is(large.Multiply({-5, 1}), -most, 0));
  EXPECT_TRUE(is(large.Multiply(0), 0, 0));
  EXPECT_TRUE(is(IntegerDecimal(-35, 1).AddOneReturnPositive(), 0, 0));
  EXPECT_TRUE(is(IntegerDecimal(-5, 1).AddOneReturnPositive(), 5, 1));
}

TEST(IntegerDecimal, ComesFromFloatingPoint) {
  EXPECT_TRUE(is(IntegerDecimal(0.5), 5, 1));
  EXPECT_TRUE(is(IntegerDecimal(2.675), 267499999999999968, 17));
  EXPECT_TRUE(is(IntegerDecimal(INFINITY), most, 0));
  EXPECT_TRUE(is(IntegerDecimal(-1e30), -most, 0));
  EXPECT_TRUE(is(IntegerDecimal(double{NAN}), 0, 0));
  EXPECT_EQ(IntegerDecimal(375, 2).Decimal(), 3.75);
}

TEST(IntegerDecimal, StandsInJson) {
  EXPECT_EQ(recordBuilder(IntegerDecimal(375, 2)).build().ToString(), R"({"decimalDigit":2, "integer":375})");
  IntegerDecimal number;
  readRecord(number, 0, JsonReader(R"({"decimalDigit":2, "integer":370})").readObject());
  EXPECT_TRUE(is(number, 37, 1));
  readRecord(number, 0, JsonReader("{}").readObject());
  EXPECT_TRUE(is(number, 0, 0));
}

}  // namespace
}  // namespace quav
