/*
 * Follows text from its markup to placed glyphs: bracket tags are stripped or read into looks,
 * then layOutText() breaks, shrinks, aligns and shapes the rest. The cases share no state; they
 * lay out their own strings, mostly with the 20 unit game font from style(), and read glyphs,
 * carets and sizes from the returned layout. Carets are indexed by character in the order of the
 * text, while glyphs skip what draws nothing. Where a width matters it is measured or compared, so
 * no advance of the font is written down here.
 */
#include "engine/text/text_layout.h"

#include "engine/text/fonts.h"

namespace quav {
namespace {

TextStyle style(Overflow overflow = Overflow::clamp) {
  TextStyle made;
  made.font = gameFont();
  made.size = 20;
  made.overflow = overflow;
  return made;
}

// How many letters stand on each line.
std::vector<int> lettersByLine(const TextLayout& layout) {
  std::vector<int> counts;
  // The start value must differ from the first glyph's baseline, because a change of y is what
  // pushes a counter and back() needs one. A line without glyphs gets no entry: "a\n\nb" gives {1,
  // 1} though it is three lines high.
  float baseline = 1;
  for (const auto& glyph : layout.glyphs) {
    if (glyph.origin.y != baseline) counts.push_back(0);
    baseline = glyph.origin.y;
    ++counts.back();
  }
  return counts;
}

TEST(MarkupTest, ReadsItsOwnBracketsAndLeavesTheOthers) {
  struct Case {
    std::string text, stripped;
  };
  // A colour is six or eight hex digits in either case; what doesn't parse, like "[GG0000]" or the
  // unclosed "[FF00", stays as text. Of "[[FF0000]]" the inner tag goes and "[]" is left. "ÄÄ0000"
  // is eight bytes in UTF-8, as long as a colour with alpha, so counting bytes is not enough to
  // tell a tag.
  for (const Case& c : std::vector<Case>{
           {"[FF0000]red[-] plain", "red plain"},
           {"[ff000080]half[-]", "half"},
           {"[s]10[/s] 5", "10 5"},
           {"[b][i][u]x[/u][/i][/b]", "x"},
           {"[Quav] [12] [] [GG0000] [/x] [FF00", "[Quav] [12] [] [GG0000] [/x] [FF00"},
           {"[[FF0000]]", "[]"},
           {"[-]no colour to end", "no colour to end"},
           {"a\r\nb\tc", "a\nb c"},
           {"[ÄÄ0000]", "[ÄÄ0000]"},
       }) {
    EXPECT_EQ(stripMarkup(c.text), c.stripped) << c.text;
  }
  // With markup off the brackets are letters like others, so "[s]x" counts four characters instead
  // of one.
  EXPECT_EQ(layOutText("[s]x", {.font = gameFont(), .markup = false}, {}).characterCount(), 4);
}

TEST(MarkupTest, ColoursEndWithTheOneBefore) {
  const MarkedText marked = readMarkup("a[FF0000]b[0000FF80]c[-]d[-]e", true);
  // A letter leads to its look in two steps: looks[i] is an index into used. Tags take no index,
  // so a to e are 0 to 4.
  const auto colorAt = [&](std::size_t i) { return marked.used[marked.looks[i]].color; };
  EXPECT_EQ(colorAt(0), std::nullopt);
  EXPECT_EQ(colorAt(1), (Color{1, 0, 0, 1}));
  EXPECT_EQ(colorAt(2), (Color{0, 0, 1, 128 / 255.0f}));
  // The first [-] takes away blue and uncovers red for d; the second leaves e with no colour of
  // its own, which is nullopt and not white.
  EXPECT_EQ(colorAt(3), (Color{1, 0, 0, 1}));
  EXPECT_EQ(colorAt(4), std::nullopt);
}

TEST(TextLayoutTest, BreaksBetweenWordsAndWhereToldTo) {
  const float word = layOutText("Monster", style(Overflow::resizeFreely), {}).size.x;
  // Room for 1.2 words: one "Monster" fits in a line, two never do.
  const Vec2 box(word * 1.2f, 500);
  EXPECT_EQ(lettersByLine(layOutText("Monster Monster", style(), box)), (std::vector{7, 7}));
  EXPECT_EQ(lettersByLine(layOutText("a\n\nb", style(), box)), (std::vector{1, 1}));
  // The empty line in the middle has no glyph but still takes its height, hence three lines here
  // and two entries above.
  EXPECT_FLOAT_EQ(layOutText("a\n\nb", style(), box).size.y, 3 * 20 * gameFont()->lineHeight());
  EXPECT_EQ(lettersByLine(layOutText("島の歌うモンスターたち", style(), box)).size(), 3u)
      << "no blanks needed";
  EXPECT_EQ(lettersByLine(layOutText("MonsterMonster", style(), box)).size(), 2u) << "a long word is cut";
}

TEST(TextLayoutTest, EachOverflowKeepsItsPromise) {
  const std::string text = "Feed your monsters to make them grow and sing";
  const Vec2 box(120, 50);

  const TextLayout shrunk = layOutText(text, style(Overflow::shrink), box);
  EXPECT_LT(shrunk.fontSize, 20);
  EXPECT_GE(shrunk.fontSize, 10);
  EXPECT_LE(shrunk.size.x, box.x);
  EXPECT_LE(shrunk.size.y, box.y);
  EXPECT_EQ(layOutText("Feed", style(Overflow::shrink), box).fontSize, 20) << "what fits stays";
  EXPECT_LT(layOutText("Unbreakablemonster", style(Overflow::shrink), box).fontSize, 20)
      << "rather than cut a word";

  const TextLayout clamped = layOutText(text, style(Overflow::clamp), box);
  EXPECT_EQ(clamped.fontSize, 20);
  EXPECT_LE(clamped.size.y, box.y);
  // Clamping keeps size 20 and drops the letters that find no room, so it places fewer than the
  // shrunk layout of the same text.
  EXPECT_LT(clamped.glyphs.size(), shrunk.glyphs.size());

  const TextLayout free = layOutText(text, style(Overflow::resizeFreely), box);
  EXPECT_EQ(lettersByLine(free).size(), 1u);
  EXPECT_GT(free.size.x, box.x);

  const TextLayout high = layOutText(text, style(Overflow::resizeHeight), box);
  EXPECT_LE(high.size.x, box.x);
  EXPECT_GT(high.size.y, box.y);

  TextStyle oneLine = style(Overflow::shrink);
  // The box is 500 high, so height can't be what holds the text to one line; the limit must do it,
  // both when shrinking and when clamping.
  oneLine.maxLines = 1;
  EXPECT_EQ(lettersByLine(layOutText("Feed your monsters", oneLine, {120, 500})).size(), 1u);
  oneLine.overflow = Overflow::clamp;
  EXPECT_EQ(lettersByLine(layOutText("Feed your monsters", oneLine, {120, 500})).size(), 1u);
}

TEST(TextLayoutTest, AlignsAndSpacesLines) {
  TextStyle right = style();
  right.alignment = Alignment::right;
  right.spacing = {0, 6};
  const TextLayout layout = layOutText("ab\nabcd ", right, {200, 200});
  // In "ab\nabcd " the newline is character 2 and the last blank is 7, so these carets stand
  // behind b and behind d. Both touch the right edge at 200.
  EXPECT_NEAR(layout.carets[2].x, 200, 0.01);
  EXPECT_NEAR(layout.carets[7].x, 200, 0.01) << "blanks at the end take no room";
  // y grows upwards, so the first line has the larger value; spacing.y is added to the line
  // height.
  EXPECT_NEAR(layout.carets[0].y - layout.carets[3].y, 20 * gameFont()->lineHeight() + 6, 0.01);
}

TEST(TextLayoutTest, KernsAndFallsBack) {
  const auto width = [](const char* text) {
    return layOutText(text, style(Overflow::resizeFreely), {}).size.x;
  };
  EXPECT_LT(width("AV"), width("A") + width("V"));

  const TextLayout mixed = layOutText("Aش島몬\U00013000", style(Overflow::resizeFreely), {});
  // The loop below indexes glyphs by position, so a wrong count has to stop the test here.
  ASSERT_EQ(mixed.glyphs.size(), 5u);
  const auto& fallbacks = gameFont()->fallbacks();
  const std::vector<const Font*> expected{gameFont().get(), fallbacks[0].get(), fallbacks[1].get(),
                                          fallbacks[2].get(), gameFont().get()};
  // The fallbacks are asked in their order, and the last character, which none of them has, comes
  // back to the first font as its missing glyph.
  for (std::size_t i = 0; i < expected.size(); ++i) EXPECT_EQ(mixed.glyphs[i].font, expected[i]) << i;
  EXPECT_EQ(mixed.glyphs[4].index, Font::missingGlyph);
  EXPECT_FALSE(gameFont()->draw(Font::missingGlyph, {.pixels = 20}).coverage.empty())
      << "a letter that nobody has shows a box";
}

TEST(TextLayoutTest, SetsRightToLeftScriptsFromTheRight) {
  const TextLayout layout = layOutText("abשלום12", style(Overflow::resizeFreely), {});
  // The Hebrew letters run leftwards, and the number after them stands on their left.
  for (int i = 2; i < 5; ++i) EXPECT_GT(layout.carets[i].x, layout.carets[i + 1].x);
  // The digits are characters 6 and 7. They stand left of the Hebrew word but run rightwards among
  // themselves, so caret 6 is left of both 5 and 7.
  EXPECT_LT(layout.carets[6].x, layout.carets[5].x);
  EXPECT_LT(layout.carets[6].x, layout.carets[7].x);
  // Joined letters have other forms than single ones.
  const auto glyph = [](const char* text, std::size_t i) {
    return layOutText(text, style(Overflow::resizeFreely), {}).glyphs.at(i).index;
  };
  EXPECT_NE(glyph("ببب", 1), glyph("ب", 0));
}

TEST(TextLayoutTest, TakesAnyText) {
  for (const char* text : {"", " ", "\n", "\n\n", "\xff\xfe", "\u0301", "[FF0000]", "\u200d\u200d",
                           "a\xed\xa0\x80", "\u2028", "שלום \n "}) {
    // Boxes of 0 and 1 have no room for a single letter of size 20, so breaking and shrinking must
    // end without one that fits. Among the texts are broken UTF-8, an encoded surrogate and marks
    // with nothing to stand on.
    for (const Vec2 box : {Vec2(0), Vec2(1), Vec2(100)}) {
      for (const Overflow overflow : {Overflow::shrink, Overflow::clamp, Overflow::resizeHeight}) {
        const TextLayout layout = layOutText(text, style(overflow), box);
        for (const Vec2 caret : layout.carets) EXPECT_TRUE(std::isfinite(caret.x)) << text;
      }
    }
  }
  EXPECT_EQ(layOutText("no font", {}, {100, 100}).characterCount(), 0);
}

}  // namespace
}  // namespace quav
