#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/text/font.h"
#include "engine/text/markup.h"

namespace quav {

// What happens to a text that is larger than its box, and to the box.
enum class Overflow {
  shrink,        // a smaller font size, until all of it fits without breaking words
  clamp,         // lines that do not fit are left out
  resizeFreely,  // the box takes the size of the text, which breaks only where it says so
  resizeHeight,  // the box takes the height of the text
};
constexpr auto enumNames(Overflow) { return std::array{"shrink", "clamp", "resizeFreely", "resizeHeight"}; }

enum class Alignment { left, center, right };
constexpr auto enumNames(Alignment) { return std::array{"left", "center", "right"}; }

struct TextStyle {
  static void describe(TypeBuilder<TextStyle>& type);
  friend bool operator==(const TextStyle&, const TextStyle&) = default;

  std::shared_ptr<const Font> font{};
  float size = 24;
  Overflow overflow = Overflow::shrink;
  std::optional<Alignment> alignment{};  // left when unset; labels then go by their pivot
  Vec2 spacing{0};                       // added between letters and between lines; shrinks with them
  int maxLines = 0;                      // as many as there are when 0
  bool markup = true;
};

// A text with a place for each glyph. Places count from the upper left corner of the box; y grows upwards, so
// that it is negative here.
struct TextLayout {
  struct Glyph {
    const Font* font;  // the style's font or one of its fallbacks
    std::uint32_t index;
    Vec2 origin;    // on the baseline
    int character;  // which of the text's characters, as a reader counts them, it belongs to
    std::uint8_t look;
  };
  struct Bar {  // strikes out or underlines one character
    Rect place;
    int character;
    std::uint8_t look;
  };

  std::vector<Glyph> glyphs;
  std::vector<Bar> bars;
  std::vector<MarkedText::Look> looks;
  std::vector<Vec2> carets;  // on the baseline before each character, and one after the last
  Vec2 size{0};              // that the text takes
  float fontSize = 0;        // after shrinking

  int characterCount() const { return static_cast<int>(carets.size()) - 1; }
};

// Lays out a text in a box. A box without width never breaks lines; one without height holds any number.
TextLayout layOutText(std::string_view text, const TextStyle& style, Vec2 box);

}  // namespace quav
