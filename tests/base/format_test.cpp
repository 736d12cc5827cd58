#include "base/format.h"

#include <gtest/gtest.h>

namespace quav {
namespace {

TEST(Format, FillsNumberedPlaces) {
  const std::string name = "Ann";
  EXPECT_EQ(formatText("{1} has {0} of {0}", 5, name), "Ann has 5 of 5");
  EXPECT_EQ(formatText("{0}|{1}|{2}|{3}", true, 0.1, 0.1f, nullptr), "True|0.1|0.1|");
  EXPECT_EQ(formatText("{0}", "{1}", "never looked at again"), "{1}");
  EXPECT_EQ(formatText("{{0}} {{{0}}}", 1), "{0} {1}");
}

TEST(Format, FollowsPatterns) {
  const struct {
    const char* pattern;
    Value value;
    const char* text;
  } cases[] = {
      {"{0:00}", 5, "05"},
      {"{0:00}", -1, "-01"},
      {"{0:00}", 123, "123"},
      {"{0:00}", 9.5, "10"},
      {"{0:0.0}", 2, "2.0"},
      {"{0:0.0}", 0.25, "0.3"},
      {"{0:0.0}", 1.45, "1.5"},
      {"{0:0.0}", -0.04, "0.0"},
      {"{0:0.0}", 99.96f, "100.0"},
      {"{0:0.0}", 0.05, "0.1"},
      {"{0:n0}", 1234567, "1,234,567"},
      {"{0:N0}", 999.5, "1,000"},
      {"{0:#,###0}", 1234, "1,234"},
      {"{0:#,##0}", 0, "0"},
      {"{0:n2}", 1234.5, "1,234.50"},
      {"{0:00}", "text", "text"},
      {"{0:0}", 1e20, "100000000000000000000"},
  };
  for (const auto& [pattern, value, text] : cases) EXPECT_EQ(formatText(pattern, value), text) << pattern;

  const Value arguments[] = {1234.5};
  EXPECT_EQ(formatValues("{0:n1} {0}", arguments, Culture("de")), "1.234,5 1234,5");
}

TEST(Format, LeavesWhatMakesNoSense) {
  for (const char* bad : {"{", "}", "{0", "0}", "{}", "{x}", "{1}", "{-1}", "{99999999999999999999}", "{0 }",
                          "{0:x}", "{0:n999999999}", "{0:", "{:0}", "%s %n", "{0:0.0%}"}) {
    EXPECT_EQ(formatText(bad, 5), bad);
  }
  EXPECT_EQ(formatText("{ {0} }", 5), "{ 5 }");
  EXPECT_EQ(formatText("{0}", List{}), "{0}");
}

}  // namespace
}  // namespace quav
