#include "foundation/util/utils.h"

#include <array>

#include "foundation/foundation_test.h"
#include "foundation/util/regular_expression.h"
#include "foundation/util/word_filter.h"

namespace quav {
namespace {

class UtilsTest : public FoundationTest {};

TEST_F(UtilsTest, TimesAsClocksAndInUnits) {
  struct Case {
    std::int64_t seconds;
    std::string clock, units;
  };
  for (const auto& [seconds, clock, units] : {Case{0, "00:00:00", "0h 0m 0s"},
                                              {309, "00:05:09", "0h 5m 9s"},
                                              {86399, "23:59:59", "23h 59m 59s"},
                                              {86400, "1d 00:00:00", "1d 0h 0m"},
                                              {90061, "1d 01:01:01", "1d 1h 1m"},
                                              {-1, "00:00:-01", "0h 0m -1s"},
                                              {-90061, "-01:-01:-01", "-1h -1m -1s"}}) {
    EXPECT_EQ(Utils::FormatTimeHours(seconds), clock);
    EXPECT_EQ(Utils::FormatTimePXNFormat(seconds), units);
  }
}

TEST_F(UtilsTest, EachStartDrawsOtherNumbers) {
  const auto draw = [] { return std::pair(Utils::RandomInt(0, 1 << 20), Utils::RandomInt(0, 1 << 20)); };
  const auto first = draw();
  restart();
  EXPECT_NE(draw(), first);
}

TEST_F(UtilsTest, Base64) {
  for (const auto& [text, coded] :
       {std::pair{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\u00f6?>", "w7Y/Pg=="}}) {
    EXPECT_EQ(Utils::ToBase64(text), coded);
    EXPECT_EQ(Utils::ToStringFromBase64(coded), text);
  }
  EXPECT_EQ(Utils::ToStringFromBase64(" Zm\r\n9v "), "foo");
  for (const auto* bad : {"Z", "Zg", "Zg=", "Zg=a", "Z===", "====", "Zm9v=", "Zm9-"}) {
    EXPECT_THROW(Utils::ToBytesFromBase64(bad), FormatError) << bad;
  }
}

TEST_F(UtilsTest, RandomNumbersReachBothEnds) {
  std::array<int, 3> counts{};
  for (int i = 0; i < 4000; ++i) ++counts.at(static_cast<std::size_t>(Utils::RandomInt(-1, 1) + 1));
  EXPECT_NEAR(counts[0], 1000, 150);
  EXPECT_NEAR(counts[1], 2000, 150);
  EXPECT_EQ(Utils::RandomInt(7, 7), 7);
  EXPECT_EQ(Utils::RandomFile("tip", 7, 7), "tip7");
}

TEST_F(UtilsTest, NamesWithoutTheirEnding) {
  for (const auto& [file, name] :
       {std::pair{"a/b.c/d", "a/b"}, {"name.tar.gz", "name.tar"}, {".hidden", ""}, {"name", "name"}})
    EXPECT_EQ(Utils::StripExtension(file), name);
}

TEST_F(UtilsTest, RaysLeaveARectangleThroughItsNearestSide) {
  const auto leaves = [](Vec2 through) {
    return Utils::IntersectionWithRayFromCenter({0, 0, 4, 2}, through);
  };
  for (const auto& [through, at] : {std::pair<Vec2, Vec2>{{4, 1}, {4, 1}},
                                    {{2, 5}, {2, 2}},
                                    {{6, 3}, {4, 2}},  // a corner
                                    {{1, 1}, {0, 1}},
                                    {{2, 1}, {2, 1}}})
    EXPECT_EQ(leaves(through), at) << through.x << ", " << through.y;
}

enum class Shore { north, south };
constexpr auto enumNames(Shore) { return std::array{"north", "south"}; }

TEST_F(UtilsTest, EnumerationsByNameAndNumber) {
  EXPECT_EQ(Utils::GetEnumFromString<Shore>("south"), Shore::south);
  EXPECT_EQ(Utils::GetEnumFromString("South", Shore::north), Shore::north);
  EXPECT_EQ(Utils::GetEnumFromInt(1, Shore::north), Shore::south);
  EXPECT_EQ(Utils::GetFirstEnum<Shore>(), Shore::north);
  for (const int unknown : {-1, 2}) EXPECT_EQ(Utils::GetEnumFromInt(unknown, Shore::north), Shore::north);
}

TEST_F(UtilsTest, PatternsAreReplaced) {
  const RegularExpression ids("\\{(?<itemID>\\d+)\\}");
  const auto name = [](const RegularExpression::Match& match) {
    return "<" + std::string(match.group("itemID")) + ">";
  };
  EXPECT_EQ(ids.replace("Get {12} and {7}, not {x}", name), "Get <12> and <7>, not {x}");
  EXPECT_EQ(ids.replace("{1}", "$1 \\0"), "$1 \\0") << "as it is";
  EXPECT_EQ(RegularExpression("x*").replace("a\u00f6x", "-"), "-a-\u00f6--");
  EXPECT_THROW(ids.replace("{1}", [](const auto& match) { return std::string(match.group("id")); }),
               NotFoundError);
}

TEST_F(UtilsTest, BadWords) {
  EXPECT_FALSE(WordFilter::Instance()->IsBadString("anything"));
  restart();
  const auto filter = WordFilter::Instance();
  filter->wordsFile =
      std::make_shared<BytesAsset>(bytesOf("\\bdarn\\b\r\n(unclosed\n(a+)+$\rM\u00d6WE.gull\n"));
  filter->acceptedWords = std::make_shared<BytesAsset>(bytesOf("Darn Hill"));
  frames(1);
  for (const auto& [text, isBad] : {std::pair<std::string, bool>{"oh DARN it", true},
                                    {"darning", false},
                                    {"darn hill", false},
                                    {"darn hills", true},
                                    {"m\u00f6we\ngull", true},
                                    {"", false},
                                    {"\xff darn \xc3", true},
                                    {std::string(5000, 'a') + "!", true}}) {  // would take for ever
    EXPECT_EQ(filter->IsBadString(text), isBad) << text.substr(0, 20);
  }
}

}  // namespace
}  // namespace quav
