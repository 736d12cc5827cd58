#include "engine/text/label.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/numbers.h"
#include "engine/assets/assets.h"
#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/text/glyph_atlas.h"

namespace quav {
namespace {

constexpr float slantOfItalics = 0.2f;
constexpr float capitalHeight = 0.7f;  // as a part of the font size, about the same in most fonts

}  // namespace

// One letter or bar as it is drawn.
struct Label::Shape {
  Rect place, uv;
  float baseline;
  float slant;  // how far it leans to the right for each unit above the baseline
  Color color;
};
// All that comes from one page of the atlas.
struct Label::Sheet {
  std::shared_ptr<const Texture> page;
  std::vector<Shape> shapes;
};

void TextLook::describe(TypeBuilder<TextLook>& type) {
  type.fields<&TextLook::gradient, &TextLook::gradientTop, &TextLook::gradientBottom, &TextLook::effect,
              &TextLook::effectColor, &TextLook::effectDistance>();
}

void Label::describe(TypeBuilder<Label>& type) {
  type.base<Widget>();
  type.field("text", &Label::text, &Label::setText);
  type.field("style", &Label::style, &Label::setStyle);
  type.field("look", &Label::look, &Label::setLook);
  type.operation("SetText", &Label::setText);
  type.operation("RelayoutNow", &Label::relayoutNow);
}

// --- what it shows

void Label::setText(std::string text) {
  if (text == text_) return;
  text_ = std::move(text);
  changed();
}

void Label::setStyle(TextStyle style) {
  if (style == style_) return;
  style_ = std::move(style);
  changed();
}

void Label::setLook(TextLook look) {
  if (look == look_) return;
  look_ = look;
  markChanged();
}

void Label::setFontSize(float size) {
  TextStyle style = style_;
  style.size = size;
  setStyle(std::move(style));
}
void Label::setFont(std::shared_ptr<const Font> font) {
  TextStyle style = style_;
  style.font = std::move(font);
  setStyle(std::move(style));
}
void Label::setOverflow(Overflow overflow) {
  TextStyle style = style_;
  style.overflow = overflow;
  setStyle(std::move(style));
}
void Label::setEffectColor(Color color) {
  TextLook look = look_;
  look.effectColor = color;
  setLook(look);
}

void Label::setShownCharacters(std::optional<int> count) {
  if (count == shownCharacters_) return;
  shownCharacters_ = count;
  markChanged();
}

void Label::setCaret(std::optional<int> character) {
  if (character == caret_) return;
  caret_ = character;
  markChanged();
}

// --- layout

void Label::changed() {
  laidOut_ = false;
  markChanged();
  const bool resizes = style_.overflow == Overflow::resizeFreely || style_.overflow == Overflow::resizeHeight;
  if (resizes) relayoutNow();
}

const TextLayout& Label::layout() {
  if (!laidOut_ || laidOutSize_ != size() || laidOutPivot_ != pivot()) relayoutNow();
  return layout_;
}

void Label::relayoutNow() {
  TextStyle style = style_;
  if (!style.font && engine().assets().bundle("fonts"))
    style.font = engine().assets().find<Font>(standardFont);
  if (!style.alignment) {
    style.alignment = pivot().x < 0.25f   ? Alignment::left
                      : pivot().x > 0.75f ? Alignment::right
                                          : Alignment::center;
  }
  layout_ = layOutText(text_, style, Vec2(size()));
  if (style.font) {
    const IVec2 needed(truncateTo<int>(std::ceil(layout_.size.x)),
                       truncateTo<int>(std::ceil(layout_.size.y)));
    if (style.overflow == Overflow::resizeFreely) setSize(needed);
    if (style.overflow == Overflow::resizeHeight) setHeight(needed.y);
  }
  laidOut_ = true;
  laidOutSize_ = size();
  laidOutPivot_ = pivot();
  markChanged();
}

Rect Label::textBox() {
  const float height = layout().size.y;
  const Rect area = rect();
  return {area.x, area.y + (area.height - height) * pivot().y, area.width, height};
}

// --- drawing

bool Label::PixelGrid::isNear(const PixelGrid& other) const {
  const Vec2 moved = glm::abs(origin - other.origin);
  return upright == other.upright && std::max(moved.x, moved.y) < 0.02f &&
         std::abs(scale - other.scale) < 0.0005f * scale;
}

// The letters and bars that are shown, in the label's own space.
std::vector<Label::Sheet> Label::shapes() {
  const TextLayout& layout = this->layout();
  const Rect box = textBox();
  const PixelGrid& grid = drawnGrid_;
  const int shown = shownCharacters_.value_or(layout.characterCount());
  GlyphAtlas& atlas = engine().glyphs();

  std::vector<Sheet> sheets;
  const auto colorOf = [&](std::uint8_t look) {
    const auto& marked = layout.looks[look].color;
    return marked ? Color{marked->r, marked->g, marked->b, marked->a * alpha()} : color();
  };
  for (const TextLayout::Glyph& glyph : layout.glyphs) {
    if (glyph.character >= shown) continue;
    // Upright letters stand on whole pixels, and between two columns they are drawn anew: nothing is smeared.
    const Vec2 origin = Vec2(box.x, box.top()) + glyph.origin;
    Vec2 pixel = grid.origin + origin * grid.scale;
    int shift = 0;
    if (grid.upright) {
      const float steps = std::floor(pixel.x * GlyphAtlas::shifts + 0.5f);
      pixel = {std::floor(steps / GlyphAtlas::shifts), std::floor(pixel.y + 0.5f)};
      shift = static_cast<int>(steps - pixel.x * GlyphAtlas::shifts);
    }
    const MarkedText::Look& look = layout.looks[glyph.look];
    auto drawn = atlas.glyph(*glyph.font, glyph.index, layout.fontSize * grid.scale, shift, look.bold);
    if (!drawn.page) continue;
    const Vec2 corner = (pixel + Vec2(drawn.place.x, drawn.place.y) - grid.origin) / grid.scale;
    const Rect place{corner.x, corner.y, drawn.place.width / grid.scale, drawn.place.height / grid.scale};
    auto sheet = std::ranges::find(sheets, drawn.page, &Sheet::page);
    if (sheet == sheets.end()) sheet = sheets.insert(sheet, {std::move(drawn.page), {}});
    sheet->shapes.push_back(
        {place, drawn.uv, origin.y, look.italic ? slantOfItalics : 0, colorOf(glyph.look)});
  }
  for (const TextLayout::Bar& bar : layout.bars) {
    if (bar.character >= shown || sheets.empty()) continue;
    Rect place = bar.place;
    place.x += box.x, place.y += box.top();
    if (grid.upright) {
      const float bottom = std::floor(grid.origin.y + place.y * grid.scale + 0.5f);
      place.y = (bottom - grid.origin.y) / grid.scale;
      place.height = std::max(std::floor(place.height * grid.scale + 0.5f), 1.0f) / grid.scale;
    }
    const Vec2 filled = GlyphAtlas::filledUv();
    sheets.front().shapes.push_back({place, {filled.x, filled.y, 0, 0}, place.y, 0, colorOf(bar.look)});
  }
  return sheets;
}

void Label::fill(Quads& quads) {
  const std::vector<Sheet> sheets = shapes();
  const float letterSize = layout_.fontSize;
  const auto draw = [&](Vec2 offset, const auto& colorAt) {
    for (const Sheet& sheet : sheets) {
      quads.setPaint({.texture = sheet.page, .sprite = {}, .material = {}});
      for (const Shape& shape : sheet.shapes) {
        const auto corner = [&](float x, float y, float u, float v) {
          const float above = y - shape.baseline;
          const Vec2 position = Vec2(x + above * shape.slant, y) + offset;
          return Quads::Corner{position, {u, v}, colorAt(shape, above / (letterSize * capitalHeight))};
        };
        const Rect &place = shape.place, &uv = shape.uv;
        quads.add({corner(place.x, place.y, uv.x, uv.y), corner(place.right(), place.y, uv.right(), uv.y),
                   corner(place.right(), place.top(), uv.right(), uv.top()),
                   corner(place.x, place.top(), uv.x, uv.top())});
      }
    }
  };

  const auto effectColor = [&](const Shape& shape, float) {
    Color color = look_.effectColor;
    color.a *= shape.color.a;
    return color;
  };
  const Vec2 distance = look_.effectDistance * (letterSize / style_.size);
  if (look_.effect == TextLook::Effect::shadow) draw({distance.x, -distance.y}, effectColor);
  if (look_.effect == TextLook::Effect::outline) {
    constexpr float diagonal = std::numbers::sqrt2_v<float> / 2;
    for (const Vec2 direction :
         {Vec2(1, 0), Vec2(diagonal, diagonal), Vec2(0, 1), Vec2(-diagonal, diagonal), Vec2(-1, 0),
          Vec2(-diagonal, -diagonal), Vec2(0, -1), Vec2(diagonal, -diagonal)}) {
      draw(direction * distance, effectColor);
    }
  }
  draw({0, 0}, [&](const Shape& shape, float height) {
    if (!look_.gradient) return shape.color;
    return shape.color * mix(look_.gradientBottom, look_.gradientTop, std::clamp(height, 0.0f, 1.0f));
  });

  if (caret_ && *caret_ >= 0 && *caret_ <= layout_.characterCount()) {
    const Rect box = textBox();
    const Vec2 foot = Vec2(box.x, box.top()) + layout_.carets[*caret_];
    quads.setPaint({});
    quads.add({foot.x - letterSize / 24, foot.y - letterSize * 0.2f, letterSize / 12, letterSize}, {},
              color());
  }
}

Label::PixelGrid Label::gridOn(const Camera& camera) const {
  const Transform& place = object().transform();
  const Vec2 origin(camera.worldToScreen(place.worldPosition()));
  const Vec2 right = Vec2(camera.worldToScreen(place.pointToWorld({1, 0, 0}))) - origin;
  const Vec2 up = Vec2(camera.worldToScreen(place.pointToWorld({0, 1, 0}))) - origin;
  const float scale = glm::length(up);
  return {origin, scale,
          glm::length(right - Vec2(scale, 0)) + glm::length(up - Vec2(0, scale)) < 0.001f * scale};
}

void Label::OnBeforeDraw(Camera& camera) {
  if (!camera.sees(object())) return;
  const PixelGrid grid = gridOn(camera);
  if (!(grid.scale > 0)) return;
  // While it moves or grows it keeps the letters that it has, unless they are far too small or large by now.
  // Once it rests, they are drawn for exactly these pixels.
  const bool rests = !lastGrid_ || grid.isNear(*lastGrid_);
  const float growth = grid.scale / drawnGrid_.scale;
  if (!grid.isNear(drawnGrid_) && (rests || growth > 1.25f || growth < 0.5f)) {
    drawnGrid_ = grid;
    markChanged();
  }
  lastGrid_ = grid;
}

}  // namespace quav
