#include "engine/text/font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include <hb.h>

#include <algorithm>
#include <atomic>
#include <cmath>

#include "base/log.h"

namespace quav {
namespace {

// No letter on a screen is larger; a broken outline may claim to be.
constexpr int largestPicture = 1000;

// Fonts have all sorts of signs for a letter that is missing, some of them blank, so the box is our own.
Font::Picture drawBox(float pixels) {
  const int line = std::max(1, static_cast<int>(pixels / 14)),
            left = std::max(1, static_cast<int>(pixels / 16));
  Font::Picture box{
      left, 0, static_cast<int>(pixels * Font::boxWidth) - 2 * left, static_cast<int>(pixels * 0.7f), {}};
  if (box.width <= 0 || box.height <= 0) return {};
  for (int y = 0; y < box.height; ++y) {
    for (int x = 0; x < box.width; ++x) {
      const int toEdge = std::min({x, y, box.width - 1 - x, box.height - 1 - y});
      box.coverage.push_back(toEdge < line ? 255 : 0);
    }
  }
  return box;
}

}  // namespace

void Font::Deleter::operator()(FT_LibraryRec_* library) const { FT_Done_FreeType(library); }
void Font::Deleter::operator()(FT_FaceRec_* face) const { FT_Done_Face(face); }
void Font::Deleter::operator()(hb_font_t* font) const { hb_font_destroy(font); }

Font::~Font() = default;

std::shared_ptr<Font> Font::decode(std::span<const std::byte> bytes, std::string_view name) {
  const auto refuse = [&](std::string_view why) {
    Log::error("font {} is refused: {}", name, why);
    return nullptr;
  };
  std::shared_ptr<Font> font(new Font);
  font->setName(std::string(name));
  font->bytes_.assign(bytes.begin(), bytes.end());

  // A library of its own lets fonts be read on any thread.
  FT_Library library = nullptr;
  if (FT_Init_FreeType(&library)) return refuse("the font library does not start");
  font->library_.reset(library);
  FT_Face face = nullptr;
  if (FT_New_Memory_Face(library, reinterpret_cast<const FT_Byte*>(font->bytes_.data()),
                         static_cast<FT_Long>(font->bytes_.size()), 0, &face)) {
    return refuse("its bytes are no font");
  }
  font->face_.reset(face);
  if (!FT_IS_SCALABLE(face) || face->units_per_EM == 0) return refuse("it has no outlines");

  hb_blob_t* blob =
      hb_blob_create(reinterpret_cast<const char*>(font->bytes_.data()),
                     static_cast<unsigned>(font->bytes_.size()), HB_MEMORY_MODE_READONLY, nullptr, nullptr);
  hb_face_t* shapes = hb_face_create(blob, 0);
  font->shaper_.reset(hb_font_create(shapes));
  hb_font_set_scale(font->shaper_.get(), shapingScale, shapingScale);
  hb_face_destroy(shapes);
  hb_blob_destroy(blob);

  font->ascent_ = static_cast<float>(face->ascender) / face->units_per_EM;
  font->descent_ = static_cast<float>(-face->descender) / face->units_per_EM;
  if (font->lineHeight() <= 0 || font->lineHeight() > 10) return refuse("its lines have no height");

  static std::atomic<std::uint32_t> fonts = 0;
  font->id_ = ++fonts;
  return font;
}

std::shared_ptr<Font> Font::withFallbacks(std::vector<std::shared_ptr<const Font>> fallbacks) const {
  std::shared_ptr<Font> font = decode(bytes_, name());
  if (font) font->fallbacks_ = std::move(fallbacks);
  return font;
}

void Font::releaseContent() {
  shaper_.reset(hb_font_create(hb_face_get_empty()));
  face_.reset();
  library_.reset();
  bytes_ = {};
  fallbacks_.clear();
}

bool Font::has(char32_t letter) const {
  hb_codepoint_t glyph = 0;
  return hb_font_get_nominal_glyph(shaper_.get(), letter, &glyph) && glyph != 0;
}

Font::Picture Font::draw(std::uint32_t glyph, const Drawing& drawing) const {
  Picture picture;
  FT_Face face = face_.get();
  const float pixels = std::clamp(drawing.pixels, 1.0f, static_cast<float>(largestPicture));
  if (face && glyph == missingGlyph) return drawBox(pixels);
  const auto size = static_cast<FT_F26Dot6>(std::lround(pixels * 64));
  if (!face || FT_Set_Char_Size(face, size, size, 72, 72)) return picture;
  // Light hinting moves edges up and down only: even stems, and the spacing stays as it was laid out.
  if (FT_Load_Glyph(face, glyph, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP)) return picture;
  if (face->glyph->format != FT_GLYPH_FORMAT_OUTLINE) return picture;

  FT_Outline& outline = face->glyph->outline;
  if (drawing.bold) FT_Outline_EmboldenXY(&outline, std::lround(static_cast<float>(size) * boldness), 0);
  FT_Outline_Translate(&outline, std::lround(drawing.shift * 64), 0);

  FT_BBox box;
  FT_Outline_Get_CBox(&outline, &box);
  const FT_Pos left = box.xMin >> 6, bottom = box.yMin >> 6;
  const FT_Pos width = ((box.xMax + 63) >> 6) - left, height = ((box.yMax + 63) >> 6) - bottom;
  if (width <= 0 || height <= 0 || width > largestPicture || height > largestPicture) return picture;

  picture = {static_cast<int>(left),
             static_cast<int>(bottom),
             static_cast<int>(width),
             static_cast<int>(height),
             {}};
  picture.coverage.resize(static_cast<std::size_t>(width * height));
  FT_Outline_Translate(&outline, -left * 64, -bottom * 64);
  FT_Bitmap bitmap{};
  bitmap.width = static_cast<unsigned>(width);
  bitmap.rows = static_cast<unsigned>(height);
  bitmap.pitch = static_cast<int>(width);
  bitmap.buffer = picture.coverage.data();
  bitmap.num_grays = 256;
  bitmap.pixel_mode = FT_PIXEL_MODE_GRAY;
  if (FT_Outline_Get_Bitmap(library_.get(), &outline, &bitmap)) return {};
  return picture;
}

}  // namespace quav
