#include "engine/text/text_layout.h"

#include <hb.h>
#include <unicode/ubidi.h>
#include <unicode/uchar.h>
#include <unicode/uscript.h>
#include <unicode/utf16.h>

#include <algorithm>
#include <cmath>
#include <limits>

#include "base/error.h"
#include "engine/text/characters.h"

namespace quav {
namespace {

// Letters that can be shaped together: one font, one script, one direction.
struct Run {
  const Font* font;
  UScriptCode script;
  UBiDiLevel level;
  bool bold;
  int start, end;

  bool continues(const Run& other) const {
    return font == other.font && script == other.script && level == other.level && bold == other.bold;
  }
  bool rightToLeft() const { return level & 1; }
};

struct ShapedGlyph {
  std::uint32_t index;
  int unit;  // the first of the text that it stands for
  Vec2 offset;
  float advance;
};

struct ShapedRun : Run {
  std::vector<ShapedGlyph> glyphs;  // from left to right
};

struct Line {
  int start, end;  // without the blanks at its end
};

// A text whose glyphs are known for a font size of 1. It can be cut into lines at any size.
class ShapedText {
 public:
  ShapedText(const MarkedText& marked, const TextStyle& style)
      : marked_(marked), font_(*style.font), spacing_(style.spacing.x / style.size) {
    lineEnds_ = lineEnds(marked.text);
    characters_ = characterStarts(marked.text);

    advances_.resize(marked.text.size());
    for (const Line& paragraph : paragraphs()) {
      if (paragraph.start < paragraph.end) shapeParagraph(paragraph);
    }
    widths_.assign(1, 0);
    for (const float advance : advances_) widths_.push_back(widths_.back() + advance);
  }

  float width(const Line& line) const { return static_cast<float>(widths_[line.end] - widths_[line.start]); }

  // Words wider than the limit are cut, and `cutsWords` tells.
  std::vector<Line> lines(float limit, bool& cutsWords) const {
    cutsWords = false;
    std::vector<Line> lines;
    for (const Line& paragraph : paragraphs()) {
      int start = paragraph.start;
      do {
        int next = lastFitting(lineEnds_, start, paragraph.end, limit);
        if (next == start && start < paragraph.end) {
          cutsWords = true;
          next = std::max(lastFitting(characters_, start, paragraph.end, limit),
                          std::min(*std::ranges::upper_bound(characters_, start), paragraph.end));
        }
        lines.push_back(trimmed({start, next}));
        start = next;
      } while (start < paragraph.end);
    }
    return lines;
  }

  // Adds the glyphs of a line that begins at `origin`, on the baseline.
  void place(const Line& line, Vec2 origin, float size, TextLayout& layout) const {
    layout.carets[characterAt(line.start)] = origin;
    std::vector<const ShapedRun*> runs;
    std::vector<UBiDiLevel> levels;
    for (const ShapedRun& run : runs_) {
      if (run.start >= line.end || run.end <= line.start) continue;
      runs.push_back(&run);
      levels.push_back(run.level);
    }
    std::vector<std::int32_t> order(runs.size());
    ubidi_reorderVisual(levels.data(), static_cast<std::int32_t>(levels.size()), order.data());

    Vec2 pen = origin;
    for (const std::int32_t place : order) {
      const ShapedRun& run = *runs[place];
      for (const ShapedGlyph& glyph : run.glyphs) {
        if (glyph.unit < line.start || glyph.unit >= line.end) continue;
        const int character = characterAt(glyph.unit);
        const std::uint8_t look = marked_.looks[glyph.unit];
        layout.glyphs.push_back({run.font, glyph.index, pen + glyph.offset * size, character, look});
        if (glyph.advance == 0) continue;
        const Vec2 after = pen + Vec2(glyph.advance * size, 0);
        addBars(look, character, {pen.x, pen.y, after.x - pen.x, size}, layout);
        layout.carets[character] = run.rightToLeft() ? after : pen;
        Vec2& next = layout.carets[character + 1];
        if (std::isnan(next.x)) next = run.rightToLeft() ? pen : after;
        pen = after;
      }
    }
  }

  // Blanks at the end of a line have no glyphs, but a caret can stand behind them.
  void completeCarets(float size, TextLayout& layout) const {
    for (std::size_t i = 1; i < layout.carets.size(); ++i) {
      if (!std::isnan(layout.carets[i].x)) continue;
      layout.carets[i] = layout.carets[i - 1] + Vec2(width({characters_[i - 1], characters_[i]}) * size, 0);
    }
  }

  std::size_t characterCount() const { return characters_.size() - 1; }

 private:
  int length() const { return static_cast<int>(marked_.text.size()); }
  int characterAt(int unit) const {
    return static_cast<int>(std::ranges::upper_bound(characters_, unit) - characters_.begin()) - 1;
  }

  std::vector<Line> paragraphs() const {
    std::vector<Line> found;
    int start = 0;
    for (int i = 0; i < length(); ++i) {
      if (marked_.text[i] == u'\n') found.push_back({std::exchange(start, i + 1), i});
    }
    found.push_back({start, length()});
    return found;
  }

  Line trimmed(Line line) const {
    while (line.end > line.start && u_isUWhiteSpace(marked_.text[line.end - 1])) --line.end;
    return line;
  }

  // The last of these places up to which the line fits, or its start.
  int lastFitting(const std::vector<int>& places, int start, int end, float limit) const {
    int fitting = start;
    for (auto place = std::ranges::upper_bound(places, start); fitting < end && place != places.end();
         ++place) {
      const int stop = std::min(*place, end);
      if (width(trimmed({start, stop})) > limit) break;
      fitting = stop;
    }
    return fitting;
  }

  const Font& fontFor(char32_t letter, const Run* before) const {
    // Marks and joiners shape the letter before them, so they stay with it.
    const bool ignorable =
        u_hasBinaryProperty(static_cast<UChar32>(letter), UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
    const bool mark = U_GET_GC_MASK(static_cast<UChar32>(letter)) & U_GC_M_MASK;
    if (before && (ignorable || (mark && before->font->has(letter)))) return *before->font;
    if (font_.has(letter)) return font_;
    for (const auto& fallback : font_.fallbacks()) {
      if (fallback && fallback->has(letter)) return *fallback;
    }
    return font_;
  }

  void shapeParagraph(const Line& paragraph) {
    UErrorCode error = U_ZERO_ERROR;
    const std::unique_ptr<UBiDi, decltype(&ubidi_close)> bidi(ubidi_open(), ubidi_close);
    ubidi_setPara(bidi.get(), marked_.text.data() + paragraph.start, paragraph.end - paragraph.start,
                  UBIDI_DEFAULT_LTR, nullptr, &error);
    const UBiDiLevel* levels = ubidi_getLevels(bidi.get(), &error);
    if (U_FAILURE(error)) throw Error("the direction of a text cannot be told");

    std::vector<Run> runs;
    for (int i = paragraph.start; i < paragraph.end;) {
      const int start = i;
      UChar32 letter;
      U16_NEXT(marked_.text.data(), i, paragraph.end, letter);
      Run* before = runs.empty() ? nullptr : &runs.back();
      UScriptCode script = uscript_getScript(letter, &error);
      // Blanks, digits and marks belong to the script around them.
      if (script == USCRIPT_COMMON || script == USCRIPT_INHERITED) {
        script = before ? before->script : USCRIPT_COMMON;
      } else if (before && before->script == USCRIPT_COMMON) {
        before->script = script;
      }
      const Run run{&fontFor(static_cast<char32_t>(letter), before), script, levels[start - paragraph.start],
                    marked_.used[marked_.looks[start]].bold,         start,  i};
      if (before && run.continues(*before)) {
        before->end = i;
      } else {
        runs.push_back(run);
      }
    }
    for (const Run& run : runs) shape(run, paragraph);
  }

  void shape(const Run& run, const Line& paragraph) {
    const std::unique_ptr<hb_buffer_t, decltype(&hb_buffer_destroy)> buffer(hb_buffer_create(),
                                                                            hb_buffer_destroy);
    // The rest of the paragraph goes along as context, since letters join across runs.
    hb_buffer_add_utf16(buffer.get(),
                        reinterpret_cast<const std::uint16_t*>(marked_.text.data()) + paragraph.start,
                        paragraph.end - paragraph.start, static_cast<unsigned>(run.start - paragraph.start),
                        run.end - run.start);
    hb_buffer_set_script(buffer.get(), hb_script_from_string(uscript_getShortName(run.script), -1));
    hb_buffer_set_direction(buffer.get(), run.rightToLeft() ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_shape(run.font->shaper(), buffer.get(), nullptr, 0);

    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer.get(), &count);
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer.get(), &count);
    const auto scaled = [](hb_position_t units) { return static_cast<float>(units) / Font::shapingScale; };
    ShapedRun shaped{run, {}};
    for (unsigned i = 0; i < count; ++i) {
      const int unit = static_cast<int>(infos[i].cluster) + paragraph.start;
      const bool missing = infos[i].codepoint == Font::missingGlyph;
      float advance = missing ? Font::boxWidth : scaled(positions[i].x_advance);
      if (advance != 0) advance += spacing_ + (run.bold ? Font::boldness : 0);
      const Vec2 offset(scaled(positions[i].x_offset), scaled(positions[i].y_offset));
      shaped.glyphs.push_back({infos[i].codepoint, unit, offset, advance});
      advances_[unit] += advance;
    }
    runs_.push_back(std::move(shaped));
  }

  void addBars(std::uint8_t look, int character, const Rect& em, TextLayout& layout) const {
    const auto bar = [&](float height) {
      const float thickness = em.height / 14;
      const Rect place{em.x, em.y + height * em.height - thickness / 2, em.width, thickness};
      layout.bars.push_back({place, character, look});
    };
    if (marked_.used[look].strike) bar(0.27f);
    if (marked_.used[look].underline) bar(-0.12f);
  }

  const MarkedText& marked_;
  const Font& font_;
  const float spacing_;
  std::vector<int> lineEnds_, characters_;  // where a line may end; where characters begin, and the end
  std::vector<float> advances_;             // of each unit
  std::vector<double> widths_;              // of all before each unit
  std::vector<ShapedRun> runs_;
};

}  // namespace

void TextStyle::describe(TypeBuilder<TextStyle>& type) {
  type.fields<&TextStyle::font, &TextStyle::size, &TextStyle::overflow, &TextStyle::alignment,
              &TextStyle::spacing, &TextStyle::maxLines, &TextStyle::markup>();
}

TextLayout layOutText(std::string_view text, const TextStyle& style, Vec2 box) {
  TextLayout layout;
  if (!style.font || !(style.size > 0)) {
    layout.carets.emplace_back(0);
    return layout;
  }
  MarkedText marked = readMarkup(text, style.markup);
  const ShapedText shaped(marked, style);
  const bool growsWide = style.overflow == Overflow::resizeFreely || box.x <= 0;
  const bool growsHigh = growsWide || style.overflow == Overflow::resizeHeight || box.y <= 0;
  const float lineHeight = style.font->lineHeight(), lineStep = lineHeight + style.spacing.y / style.size;

  // Half a thousandth of a unit is rounding, not overflow.
  constexpr float tolerance = 0.0005f;
  const auto heightOf = [&](std::size_t lines) {
    return lineHeight + lineStep * static_cast<float>(lines - 1);
  };
  std::vector<Line> lines;
  const auto fits = [&](float size) {
    bool cutsWords = false;
    lines = shaped.lines(growsWide ? std::numeric_limits<float>::infinity() : (box.x + tolerance) / size,
                         cutsWords);
    return !cutsWords && (style.maxLines <= 0 || lines.size() <= static_cast<std::size_t>(style.maxLines)) &&
           (growsHigh || heightOf(lines.size()) * size <= box.y + tolerance);
  };

  layout.fontSize = style.size;
  if (!fits(style.size) && style.overflow == Overflow::shrink) {
    // Whole sizes, so that similar texts get the same one.
    int fitting = 1, tooLarge = static_cast<int>(std::ceil(std::min(style.size, 1000.0f)));
    while (tooLarge - fitting > 1) {
      const int middle = (fitting + tooLarge) / 2;
      (fits(static_cast<float>(middle)) ? fitting : tooLarge) = middle;
    }
    layout.fontSize = std::min(static_cast<float>(fitting), style.size);
    fits(layout.fontSize);
  }
  if (style.maxLines > 0 && lines.size() > static_cast<std::size_t>(style.maxLines)) {
    lines.resize(static_cast<std::size_t>(style.maxLines));
  }
  while (!growsHigh && lines.size() > 1 && heightOf(lines.size()) * layout.fontSize > box.y + tolerance) {
    lines.pop_back();
  }

  for (const Line& line : lines)
    layout.size.x = std::max(layout.size.x, shaped.width(line) * layout.fontSize);
  layout.size.y = heightOf(lines.size()) * layout.fontSize;
  layout.carets.assign(shaped.characterCount() + 1, Vec2(std::numeric_limits<float>::quiet_NaN()));
  const float space = growsWide ? layout.size.x : box.x;
  const float indent = static_cast<float>(style.alignment.value_or(Alignment::left)) / 2;
  float baseline = -style.font->ascent() * layout.fontSize;
  for (const Line& line : lines) {
    const float left = (space - shaped.width(line) * layout.fontSize) * indent;
    shaped.place(line, {left, baseline}, layout.fontSize, layout);
    baseline -= lineStep * layout.fontSize;
  }
  shaped.completeCarets(layout.fontSize, layout);
  layout.looks = std::move(marked.used);
  return layout;
}

}  // namespace quav
