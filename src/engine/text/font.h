#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"

struct FT_FaceRec_;
struct FT_LibraryRec_;
struct hb_font_t;

namespace quav {

// A typeface, read from a TrueType or OpenType file. It needs no graphics: texts can be measured anywhere.
class Font final : public Asset {
 public:
  // None, with a log line, when the bytes are no font that can be drawn at any size.
  static std::shared_ptr<Font> decode(std::span<const std::byte> bytes, std::string_view name);
  ~Font() override;

  // Asked in this order for the letters that this font lacks; their own fallbacks are not asked. What nobody
  // has shows a box.
  const std::vector<std::shared_ptr<const Font>>& fallbacks() const { return fallbacks_; }
  // Another font of the same letters; none when this one was released.
  std::shared_ptr<Font> withFallbacks(std::vector<std::shared_ptr<const Font>> fallbacks) const;

  bool has(char32_t letter) const;

  // Above and below the baseline, as parts of the font size. Both are positive.
  float ascent() const { return ascent_; }
  float descent() const { return descent_; }
  float lineHeight() const { return ascent_ + descent_; }

  // For the layout: places glyphs in units of which `shapingScale` make up the font size.
  static constexpr int shapingScale = 1 << 14;
  hb_font_t* shaper() const { return shaper_.get(); }

  // One glyph as a picture. Its lower left pixel stands at `left`, `bottom` from the glyph's origin; the
  // first row is the highest.
  struct Picture {
    int left = 0, bottom = 0, width = 0, height = 0;
    std::vector<std::uint8_t> coverage;
  };
  struct Drawing {
    float pixels = 0;  // the font size
    float shift = 0;   // to the right, by part of a pixel
    bool bold = false;
  };
  Picture draw(std::uint32_t glyph, const Drawing& drawing) const;
  static constexpr std::uint32_t missingGlyph = 0;  // the box
  static constexpr float boxWidth = 0.6f;           // as a part of the font size
  // How much wider a glyph gets by being made bold, as a part of the font size.
  static constexpr float boldness = 1.0f / 24;

  // Differs from that of every other font that ever was, so that drawn glyphs can be kept by it.
  std::uint32_t id() const { return id_; }

 private:
  struct Deleter {
    void operator()(FT_LibraryRec_* library) const;
    void operator()(FT_FaceRec_* face) const;
    void operator()(hb_font_t* font) const;
  };

  Font() = default;
  void releaseContent() override;

  std::vector<std::byte> bytes_;  // read by all that follows
  std::unique_ptr<FT_LibraryRec_, Deleter> library_;
  std::unique_ptr<FT_FaceRec_, Deleter> face_;
  std::unique_ptr<hb_font_t, Deleter> shaper_;
  std::vector<std::shared_ptr<const Font>> fallbacks_;
  float ascent_ = 0, descent_ = 0;
  std::uint32_t id_ = 0;
};

}  // namespace quav
