#include "base/numbers.h"

#include <gtest/gtest.h>

#include <bit>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <random>

#include "base/error.h"

namespace quav {
namespace {

constexpr auto least32 = std::numeric_limits<std::int32_t>::min();
constexpr auto most32 = std::numeric_limits<std::int32_t>::max();
constexpr auto least64 = std::numeric_limits<std::int64_t>::min();
constexpr auto most64 = std::numeric_limits<std::int64_t>::max();
constexpr double infinity = std::numeric_limits<double>::infinity();

TEST(Numbers, ArithmeticIsDefinedForAllOperands) {
  EXPECT_EQ(wrappingAdd(most32, 1), least32);
  EXPECT_EQ(wrappingSubtract(least64, std::int64_t{1}), most64);
  EXPECT_EQ(wrappingMultiply(65536, 65536), 0);
  EXPECT_EQ(wrappingMultiply(most64, std::int64_t{2}), -2);
  EXPECT_EQ(cut32(0x1'8000'0001), least32 + 1);
  EXPECT_EQ(guardedDivide(7, 0), 0);
  EXPECT_EQ(guardedRemainder(7, 0), 7);
  EXPECT_EQ(guardedDivide(least32, -1), least32);
  EXPECT_EQ(guardedRemainder(least64, std::int64_t{-1}), 0);
  EXPECT_EQ(guardedRemainder(-7, 3), -1);
}

TEST(Numbers, TruncationSaturates) {
  const struct {
    double number;
    std::int32_t to32;
    std::int64_t to64;
  } cases[] = {
      {2.9, 2, 2},
      {-2.9, -2, -2},
      {std::nan(""), 0, 0},
      {infinity, most32, most64},
      {-infinity, least32, least64},
      {2147483647.5, most32, 2147483647},
      {2147483648.0, most32, 2147483648},
      {-2147483648.5, least32, -2147483648},
      {9223372036854775808.0, most32, most64},
      {-9223372036854775808.0, least32, least64},
  };
  for (const auto& [number, to32, to64] : cases) {
    EXPECT_EQ(truncateTo<std::int32_t>(number), to32) << number;
    EXPECT_EQ(truncateTo<std::int64_t>(number), to64) << number;
    EXPECT_EQ(truncateInfinityToSmallest(number), number == infinity ? least32 : to32) << number;
  }
}

TEST(Numbers, HalvesGoToTheEvenNeighbour) {
  EXPECT_EQ(roundHalfEven(2.5), 2);
  EXPECT_EQ(roundHalfEven(3.5), 4);
  EXPECT_EQ(roundHalfEven(-0.5), 0);
  EXPECT_EQ(roundHalfEven(0.25, 1), 0.2);
  EXPECT_EQ(roundHalfEven(0.75, 1), 0.8);
}

TEST(Numbers, ReadsThePermissiveForm) {
  const struct {
    const char* text;
    std::optional<double> number;
  } cases[] = {
      {" \t12 ", 12},
      {"5-", -5},
      {"(1,234.5)", -1234.5},
      {"\u00A4 7", 7},
      {"-\u00A47", -7},
      {"1e3", 1000},
      {".5", 0.5},
      {"1.", 1},
      {"1,2,3", 123},
      {"0.1", 0.1},
      {"00012.5000", 12.5},
      {"1e-400", 0},
      {"0e999999999999", 0},
      {"4.9e-324", 4.9e-324},
      {"", {}},
      {" ", {}},
      {"-", {}},
      {".", {}},
      {"-5-", {}},
      {"1-2", {}},
      {"--1", {}},
      {"(5", {}},
      {"5)", {}},
      {"1e", {}},
      {",5", {}},
      {"1.2.3", {}},
      {"1.2,3", {}},
      {"- 5", {}},
      {"1 2", {}},
      {"0x10", {}},
      {"1e400", {}},
      {"nan", {}},
  };
  for (const auto& [text, number] : cases) EXPECT_EQ(readNumber<double>(text), number) << text;
  EXPECT_THROW(parseNumber<double>("5-", NumberStyle::real), FormatError);
  EXPECT_THROW(parseNumber<double>("(5)", NumberStyle::real), FormatError);
  EXPECT_EQ(parseNumber<double>(" -1,000.5e1", NumberStyle::real), -10005);
}

TEST(Numbers, ReadsIntegersToTheLastUnit) {
  EXPECT_EQ(readNumber<std::int64_t>("-9223372036854775808"), least64);
  EXPECT_EQ(readNumber<std::int64_t>("9223372036854775808"), std::nullopt);
  EXPECT_EQ(readNumber<std::int64_t>("12.50e1"), 125);
  EXPECT_EQ(readNumber<std::int64_t>("1e-2"), std::nullopt);
  EXPECT_EQ(readNumber<std::int32_t>("2.0"), 2);
  EXPECT_EQ(readNumber<std::uint32_t>("4294967295"), 4294967295u);
  EXPECT_EQ(readNumber<std::uint32_t>("-1"), std::nullopt);
  EXPECT_THROW(parseNumber<std::int32_t>("2147483648", NumberStyle::integer), OverflowError);
  for (const char* text : {"1.0", "1,0", "1e0", "1-", "x"}) {
    EXPECT_THROW(parseNumber<std::int32_t>(text, NumberStyle::integer), FormatError) << text;
  }
}

TEST(Numbers, PrintsSignificantDigits) {
  const std::pair<double, const char*> doubles[] = {
      {0.1, "0.1"},
      {1e15, "1E+15"},
      {123456789012345, "123456789012345"},
      {0.0001, "0.0001"},
      {0.00001, "1E-05"},
      {1, "1"},
      {-2.5, "-2.5"},
      {-0.0, "0"},
      {1.0 / 3, "0.333333333333333"},
      {999999999999999.9, "1E+15"},
      {1.5e-300, "1.5E-300"},
      {-infinity, "-Infinity"},
  };
  for (const auto& [number, text] : doubles) EXPECT_EQ(numberText(number), text);
  const std::pair<float, const char*> floats[] = {
      {0.1f, "0.1"},
      {1234567.f, "1234567"},
      {12345678.f, "1.234568E+07"},
      {9999999.5f, "1E+07"},
      {100.f, "100"},
      {0.00012345678f, "0.0001234568"},
      {-3.14159274f, "-3.141593"},
      {1e-45f, "1.401298E-45"},
      {16777216.f, "1.677722E+07"},
      {0.5f, "0.5"},
      {99999.995f, "99999.99"},
  };
  for (const auto& [number, text] : floats) EXPECT_EQ(numberText(number), text);
}

TEST(Numbers, PrintsEveryFloatAsTheLibraryRoundsIt) {
  std::mt19937 random(1);
  for (int i = 0; i < 100'000; ++i) {
    // All sizes, and many short fractions, whose digits often end in the middle of two results.
    const float number =
        i % 2 ? std::bit_cast<float>(static_cast<std::uint32_t>(random()))
              : static_cast<float>(random() % 100'000'000) / static_cast<float>(1 << random() % 12);
    if (!std::isfinite(number)) continue;
    char expected[32];
    std::snprintf(expected, sizeof expected, "%.6e", static_cast<double>(number));
    ASSERT_EQ(readNumber<double>(numberText(number)), std::strtod(expected, nullptr)) << expected;
  }
}

TEST(Numbers, GroupedTextsReadBack) {
  EXPECT_EQ(groupedNumber(-1234567), "-1,234,567");
  EXPECT_EQ(groupedNumber(100), "100");
  EXPECT_EQ(groupedNumber(least64), "-9,223,372,036,854,775,808");
  for (const char* language : {"de", "fr", "sv", "en", "de-CH"}) {
    const Culture culture(language);
    EXPECT_EQ(readNumber<std::int64_t>(groupedNumber(-1234567, culture), NumberStyle::any, culture), -1234567)
        << language;
  }
}

}  // namespace
}  // namespace quav
