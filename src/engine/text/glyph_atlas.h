#pragma once

#include <compare>
#include <deque>
#include <map>
#include <memory>

#include "engine/math.h"
#include "engine/text/font.h"

namespace quav {

class Texture;

// The letters on the screen as pictures, drawn when they are first needed and packed into pages that all
// texts share, so that neighbouring texts are drawn together.
//
// Each letter is drawn for the very size that it has in pixels: no other way is as sharp at the small sizes
// of which the game is full. The price is one picture for each size, so whoever changes its size all the time
// should make do with what it has for a while, as labels do.
class GlyphAtlas {
 public:
  struct Glyph {
    std::shared_ptr<const Texture> page;  // none for a blank
    Rect place;                           // in pixels, from the glyph's origin
    Rect uv;
  };

  // Half-way between two pixels a letter is drawn anew rather than smeared; that many places are told apart.
  static constexpr int shifts = 4;

  // `pixels` is the font size; `shift` counts from 0 to `shifts`.
  Glyph glyph(const Font& font, std::uint32_t index, float pixels, int shift, bool bold);
  // A place on the page that is filled, for lines.
  static Vec2 filledUv();

 private:
  struct Key {
    std::uint32_t font, index;
    int size;  // in 64ths of a pixel
    int shift;
    bool bold;
    friend auto operator<=>(const Key&, const Key&) = default;
  };
  struct Row {
    int bottom, height, used;
  };
  struct Page {
    std::shared_ptr<Texture> texture;
    std::vector<Row> rows;
    std::map<Key, Glyph> glyphs;
  };

  static std::optional<IVec2> reserve(Page& page, IVec2 size);
  static Page emptyPage();

  // A full atlas forgets its oldest page. Texts that still show it keep it until they change.
  std::deque<Page> pages_;
};

}  // namespace quav
