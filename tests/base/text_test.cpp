#include "base/text.h"

#include <gtest/gtest.h>

#include "base/culture.h"
#include "base/error.h"

namespace quav {
namespace {

std::string decode(std::string_view bytes) { return decodeUtf8(std::as_bytes(std::span(bytes))); }

TEST(Text, ForeignBytesGiveOneReplacementForEachBrokenStart) {
  const std::string r = "\uFFFD";
  const struct {
    std::string bytes, text;
  } cases[] = {
      {"aé€😀", "aé€😀"},
      {"\x80"
       "a",
       r + "a"},                            // a follower alone
      {"\xC0\xAF", r + r},                  // overlong
      {"\xE0\x80\xAF", r + r + r},          // overlong
      {"\xED\xA0\x80", r + r + r},          // half of a pair
      {"\xF4\x90\x80\x80", r + r + r + r},  // beyond the last character
      {"\xF1\x80\x80\xE1\x80\xC2"
       "b",
       r + r + r + "b"},  // three starts cut short
      {"\xE2\x82", r},    // cut short by the end
      {std::string("\0\x7F", 2), std::string("\0\x7F", 2)},
  };
  for (const auto& [bytes, text] : cases) EXPECT_EQ(decode(bytes), text);
}

TEST(Text, Utf16UnitsSurviveThereAndBack) {
  const std::u16string pair = u"x\xD83D\xDE00", first = u"x\xD83D", last = u"\xDE00y";
  for (const auto& units : {pair, first, last, last + first, std::u16string(u"\0é\uFFFF", 3)}) {
    EXPECT_EQ(toUtf16(fromUtf16(units)), units);
    EXPECT_EQ(utf16Length(fromUtf16(units)), units.size());
  }
  EXPECT_EQ(fromUtf16(pair), "x😀");
  std::string joined = fromUtf16(first);
  appendUnit(joined, 0xDE00);
  EXPECT_EQ(joined, "x😀");
}

TEST(Text, CaseIsTheSameForEveryLanguage) {
  EXPECT_EQ(toLower("TITLE ÄÉΣ"), "title äéσ");
  EXPECT_EQ(toUpper("title äéß"), "TITLE ÄÉß");
}

TEST(Culture, WritesDatesAsItsReadersDo) {
  constexpr std::int64_t evening = 1'699'999'200'000;  // the 14th of November 2023, 22:00 in Greenwich
  const struct {
    const char *language, *march, *date;
  } cases[] = {{"en", "March", "14/11/2023"},
               {"de", "M\u00e4rz", "14.11.23"},
               {"ru", "\u043c\u0430\u0440\u0442", "14.11.2023"}};
  for (const auto& [language, march, date] : cases) {
    EXPECT_EQ(Culture(language).monthName(3), march);
    EXPECT_EQ(Culture(language).shortDate(evening), date);
  }
  EXPECT_EQ(Culture::invariant().monthName(3), "March");
  EXPECT_THROW(Culture("en").monthName(13), RangeError);
}

TEST(Culture, SortsAsItsReadersExpect) {
  const Culture root(""), swedish("sv"), unknown("no such language");
  EXPECT_LT(root.compare("apple", "Banana"), 0);
  EXPECT_LT(root.compare("ä", "b"), 0);
  EXPECT_GT(swedish.compare("ä", "z"), 0);
  EXPECT_LT(unknown.compare("ä", "b"), 0);
  EXPECT_EQ(root.compare("same", "same"), 0);
}

}  // namespace
}  // namespace quav
