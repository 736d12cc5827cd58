#include "engine/text/glyph_atlas.h"

#include <cmath>

#include "engine/graphics/texture.h"

namespace quav {
namespace {

constexpr int pageSize = 1024;
constexpr std::size_t mostPages = 6;
constexpr int filledSize = 4;  // the corner of each page that is filled
constexpr int gap = 1;         // between letters, which show half a pixel of it where they lie askew

}  // namespace

Vec2 GlyphAtlas::filledUv() { return Vec2(filledSize * 0.5f / pageSize); }

GlyphAtlas::Page GlyphAtlas::emptyPage() {
  // White, so that the letters take any colour; their form is the opacity.
  Picture picture{IVec2(pageSize),
                  std::vector<Color32>(std::size_t{pageSize} * pageSize, {255, 255, 255, 0})};
  for (int i = 0; i < filledSize * filledSize; ++i) picture.at(i % filledSize, i / filledSize).a = 255;
  Page page{std::make_shared<Texture>(std::move(picture)), {{0, filledSize + gap, filledSize + gap}}, {}};
  page.texture->setMipMaps(false);
  return page;
}

std::optional<IVec2> GlyphAtlas::reserve(Page& page, IVec2 size) {
  for (Row& row : page.rows) {
    const bool suits = size.y <= row.height && size.y * 3 >= row.height * 2;
    if (suits && row.used + size.x <= pageSize)
      return IVec2(std::exchange(row.used, row.used + size.x), row.bottom);
  }
  const int bottom = page.rows.back().bottom + page.rows.back().height;
  const int height = (size.y + 3) / 4 * 4;
  if (bottom + height > pageSize || size.x > pageSize) return {};
  page.rows.push_back({bottom, height, size.x});
  return IVec2(0, bottom);
}

GlyphAtlas::Glyph GlyphAtlas::glyph(const Font& font, std::uint32_t index, float pixels, int shift,
                                    bool bold) {
  const Key key{font.id(), index, static_cast<int>(std::lround(pixels * 64)), shift, bold};
  for (const Page& page : pages_) {
    if (const auto found = page.glyphs.find(key); found != page.glyphs.end()) return found->second;
  }

  const Font::Picture drawn =
      font.draw(index, {static_cast<float>(key.size) / 64, static_cast<float>(shift) / shifts, bold});
  // A clear border keeps the edges soft where the letter does not lie exactly on pixels.
  const IVec2 size(drawn.width + 2, drawn.height + 2);
  if (pages_.empty()) pages_.push_back(emptyPage());
  if (drawn.coverage.empty()) return pages_.back().glyphs[key] = {};

  auto corner = reserve(pages_.back(), size + gap);
  if (!corner) {
    if (pages_.size() == mostPages) pages_.pop_front();
    pages_.push_back(emptyPage());
    corner = reserve(pages_.back(), size + gap);
    if (!corner) return {};
  }
  Picture picture{size, std::vector<Color32>(static_cast<std::size_t>(size.x) * size.y, {255, 255, 255, 0})};
  for (int y = 0; y < drawn.height; ++y) {
    for (int x = 0; x < drawn.width; ++x) {
      picture.at(x + 1, drawn.height - y).a = drawn.coverage[static_cast<std::size_t>(y) * drawn.width + x];
    }
  }
  Page& page = pages_.back();
  page.texture->setPixels(*corner, picture);
  constexpr float pixel = 1.0f / pageSize;
  const Rect place{static_cast<float>(drawn.left - 1), static_cast<float>(drawn.bottom - 1),
                   static_cast<float>(size.x), static_cast<float>(size.y)};
  const Rect uv{static_cast<float>(corner->x) * pixel, static_cast<float>(corner->y) * pixel,
                place.width * pixel, place.height * pixel};
  return page.glyphs[key] = {page.texture, place, uv};
}

}  // namespace quav
