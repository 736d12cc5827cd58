#include "engine/ui/sprite_widget.h"

#include <algorithm>
#include <cmath>

#include "base/containers.h"
#include "base/numbers.h"
#include "engine/graphics/shaders/material.h"
#include "engine/graphics/sprite.h"
#include "engine/scene/scene_object.h"

namespace quav {
namespace {

// A stretch of the widget and what it shows of the texture.
struct Area {
  Rect place, uv;

  // The part that begins at `from` and ends at `to`, both from 0 to 1.
  Area part(Vec2 from, Vec2 to) const {
    const auto cut = [&](const Rect& rect) {
      return Rect{rect.x + rect.width * from.x, rect.y + rect.height * from.y, rect.width * (to.x - from.x),
                  rect.height * (to.y - from.y)};
    };
    return {cut(place), cut(uv)};
  }
  Quads::Corner at(Vec2 part, Color color) const {
    return {{place.x + place.width * part.x, place.y + place.height * part.y},
            {uv.x + uv.width * part.x, uv.y + uv.height * part.y},
            color};
  }
};

// Where the visible part of the picture lies when the whole picture covers `area`.
Rect visiblePart(const Sprite& sprite, Rect area) {
  const Vec2 scale = Vec2(area.width, area.height) / glm::max(sprite.size(), Vec2(1));
  return {area.x + sprite.offset.x * scale.x, area.y + sprite.offset.y * scale.y,
          sprite.textureRect.width * scale.x, sprite.textureRect.height * scale.y};
}

void addSliced(Quads& quads, const Sprite& sprite, Rect area, Color color) {
  // Clear edges that were cut off stay clear, and belong to the frame.
  const Vec2 visible(sprite.textureRect.width, sprite.textureRect.height);
  const Vec2 cutLow = sprite.offset, cutHigh = glm::max(sprite.size() - cutLow - visible, Vec2(0));
  const float unit = 1 / sprite.density;  // of a pixel
  area = {area.x + cutLow.x * unit, area.y + cutLow.y * unit,
          std::max(area.width - (cutLow.x + cutHigh.x) * unit, 0.0f),
          std::max(area.height - (cutLow.y + cutHigh.y) * unit, 0.0f)};
  const Vec2 size(area.width, area.height);
  const Vec2 low = glm::clamp(Vec2(sprite.border.x, sprite.border.y) - cutLow, Vec2(0), visible);
  const Vec2 high = glm::clamp(Vec2(sprite.border.z, sprite.border.w) - cutHigh, Vec2(0), visible - low);

  const Rect uv = sprite.uv();
  float places[2][4], uvs[2][3], parts[2][3];  // where the picture's three parts begin, and how long they are
  for (int axis = 0; axis < 2; ++axis) {
    const float frame = (low[axis] + high[axis]) * unit;
    const float shrink =
        frame > size[axis] ? unit * size[axis] / frame : unit;  // too small for its whole frame
    const float start = axis == 0 ? area.x : area.y, uvStart = axis == 0 ? uv.x : uv.y;
    const float uvPerPixel = (axis == 0 ? uv.width : uv.height) / std::max(visible[axis], 1.0f);
    places[axis][0] = start;
    places[axis][1] = start + low[axis] * shrink;
    places[axis][2] = start + size[axis] - high[axis] * shrink;
    places[axis][3] = start + size[axis];
    // The middle may be stretched, but is cut where there is less room: squeezed, it would be blurred.
    const float middle = visible[axis] - low[axis] - high[axis];
    const float shown = std::min(middle, std::max(places[axis][2] - places[axis][1], 0.0f) / unit);
    uvs[axis][0] = uvStart;
    uvs[axis][1] = uvStart + (low[axis] + (middle - shown) / 2) * uvPerPixel;
    uvs[axis][2] = uvStart + (visible[axis] - high[axis]) * uvPerPixel;
    parts[axis][0] = low[axis] * uvPerPixel;
    parts[axis][1] = shown * uvPerPixel;
    parts[axis][2] = high[axis] * uvPerPixel;
  }
  const auto& [xs, ys] = places;
  const auto& [us, vs] = uvs;
  for (int y = 0; y < 3; ++y) {
    for (int x = 0; x < 3; ++x) {
      const Rect place{xs[x], ys[y], xs[x + 1] - xs[x], ys[y + 1] - ys[y]};
      if (place.width <= 0 || place.height <= 0) continue;
      quads.add(place, {us[x], vs[y], parts[0][x], parts[1][y]}, color);
    }
  }
  const Rect& opaque = sprite.opaque;
  const Rect middle{xs[1], ys[1], xs[2] - xs[1], ys[2] - ys[1]};
  if (opaque.width > 0 && opaque.x <= low.x && opaque.y <= low.y && opaque.right() >= visible.x - high.x &&
      opaque.top() >= visible.y - high.y)
    quads.addCover(middle, color);
}

void addTiled(Quads& quads, const Sprite& sprite, Rect area, Color color) {
  constexpr float mostTiles = 128;  // along an axis; smaller tiles are stretched
  const Vec2 size(area.width, area.height);
  const Vec2 picture = Vec2(sprite.textureRect.width, sprite.textureRect.height) / sprite.density;
  const Vec2 tile = glm::max(picture, size / mostTiles);
  if (tile.x <= 0 || tile.y <= 0) return;
  for (float y = 0; y < size.y; y += tile.y) {
    for (float x = 0; x < size.x; x += tile.x) {
      const Area whole{{area.x + x, area.y + y, tile.x, tile.y}, sprite.uv()};
      const Area seen = whole.part(Vec2(0), glm::min((size - Vec2(x, y)) / tile, Vec2(1)));
      quads.add(seen.place, seen.uv, color);
    }
  }
}

// From a point on or in the unit square to its edge.
Vec2 edgeOfSquare(Vec2 from, float degrees) {
  const Vec2 direction(std::cos(glm::radians(degrees)), std::sin(glm::radians(degrees)));
  float distance = 2;
  for (int axis = 0; axis < 2; ++axis) {
    if (direction[axis] > 1e-5f) distance = std::min(distance, (1 - from[axis]) / direction[axis]);
    if (direction[axis] < -1e-5f) distance = std::min(distance, -from[axis] / direction[axis]);
  }
  return glm::clamp(from + direction * distance, Vec2(0), Vec2(1));
}

struct Turn {
  Vec2 center;
  float start, sweep;  // degrees, clockwise
};

void addTurned(Quads& quads, const Area& area, Turn turn, float amount, bool backwards, Color color) {
  const float sign = backwards ? 1.0f : -1.0f;
  const float start = backwards ? turn.start - turn.sweep : turn.start;
  const float end = turn.sweep * amount;
  // The hand sweeps over these; each corner of the square bends the outline.
  std::vector<float> stops{0, end};
  for (const Vec2 corner : {Vec2(0, 0), Vec2(1, 0), Vec2(1, 1), Vec2(0, 1)}) {
    const Vec2 away = corner - turn.center;
    if (away == Vec2(0)) continue;
    const float angle = sign * (glm::degrees(std::atan2(away.y, away.x)) - start);
    const float swept = angle - 360 * std::floor(angle / 360);
    if (swept > 0 && swept < end) stops.push_back(swept);
  }
  std::ranges::sort(stops);
  for (std::size_t i = 1; i < stops.size(); ++i) {
    const Quads::Corner last = area.at(edgeOfSquare(turn.center, start + sign * stops[i]), color);
    quads.add({area.at(turn.center, color),
               area.at(edgeOfSquare(turn.center, start + sign * stops[i - 1]), color), last, last});
  }
}

void addFilled(Quads& quads, const Area& area, SpriteWidget::Fill style, float amount, bool backwards,
               Color color) {
  if (amount <= 0) return;
  switch (style) {
    case SpriteWidget::Fill::right:
    case SpriteWidget::Fill::up: {
      const int axis = style == SpriteWidget::Fill::right ? 0 : 1;
      Vec2 from(0), to(1);
      (backwards ? from : to)[axis] = backwards ? 1 - amount : amount;
      const Area seen = area.part(from, to);
      return quads.add(seen.place, seen.uv, color);
    }
    case SpriteWidget::Fill::quarterTurn:
      return addTurned(quads, area, {{0, 0}, 90, 90}, amount, backwards, color);
    case SpriteWidget::Fill::halfTurn:
      return addTurned(quads, area, {{0.5f, 0}, 180, 180}, amount, backwards, color);
    case SpriteWidget::Fill::fullTurn:
      return addTurned(quads, area, {{0.5f, 0.5f}, 90, 360}, amount, backwards, color);
  }
}

const std::shared_ptr<const Material>& maskedMaterial() {
  static const std::shared_ptr<const Material> material = std::make_shared<Material>("Sprites/AlphaMask");
  return material;
}

}  // namespace

void SpriteWidget::describe(TypeBuilder<SpriteWidget>& type) {
  type.base<Widget>();
  type.field("sprite", &SpriteWidget::sprite, &SpriteWidget::setSprite);
  type.field("material", &SpriteWidget::material, &SpriteWidget::setMaterial);
  type.field("mode", &SpriteWidget::mode, &SpriteWidget::setMode);
  type.field("fillStyle", &SpriteWidget::fillStyle, &SpriteWidget::setFillStyle);
  type.field("fillAmount", &SpriteWidget::fillAmount, &SpriteWidget::setFillAmount);
  type.field("fillsBackwards", &SpriteWidget::fillsBackwards, &SpriteWidget::setFillsBackwards);
  type.field("flipX", &SpriteWidget::flipX, &SpriteWidget::setFlipX);
  type.field("flipY", &SpriteWidget::flipY, &SpriteWidget::setFlipY);
  type.operation("SetFillAmount", &SpriteWidget::setFillAmount);
  type.operation("ResizeToPicture", &SpriteWidget::resizeToPicture);
  type.operation("MakePixelPerfect", &SpriteWidget::makePixelPerfect);
}

template <class T>
void SpriteWidget::change(T& member, T value) {
  if (member == value) return;
  member = std::move(value);
  markChanged();
}

void SpriteWidget::setSprite(std::shared_ptr<Sprite> sprite) { change(sprite_, std::move(sprite)); }
void SpriteWidget::setMaterial(std::shared_ptr<Material> material) { change(material_, std::move(material)); }
void SpriteWidget::setMode(Mode mode) { change(mode_, mode); }
void SpriteWidget::setFillStyle(Fill style) { change(fillStyle_, style); }
void SpriteWidget::setFillAmount(float amount) { change(fillAmount_, std::clamp(amount, 0.0f, 1.0f)); }
void SpriteWidget::setFillsBackwards(bool backwards) { change(fillsBackwards_, backwards); }
void SpriteWidget::setFlipX(bool flip) { change(flipX_, flip); }
void SpriteWidget::setFlipY(bool flip) { change(flipY_, flip); }

void SpriteWidget::resizeToPicture() {
  if (!sprite_ || !sprite_->texture) return;
  const Vec2 size = glm::round(sprite_->size() / sprite_->density);
  setSize({truncateTo<int>(size.x), truncateTo<int>(size.y)});
}

void SpriteWidget::makePixelPerfect() {
  resizeToPicture();
  Transform& place = object().transform();
  place.setPosition(glm::round(place.position()));
}

void SpriteWidget::fill(Quads& quads) {
  if (sprite_ && !sprite_->texture) return;
  quads.setPaint(paint());
  const Area whole =
      sprite_ ? Area{visiblePart(*sprite_, rect()), sprite_->uv()} : Area{rect(), {0, 0, 1, 1}};
  if (mode_ == Mode::filled) {
    addFilled(quads, whole, fillStyle_, fillAmount_, fillsBackwards_, color());
  } else if (mode_ == Mode::sliced && sprite_) {
    addSliced(quads, *sprite_, rect(), color());
  } else if (mode_ == Mode::tiled && sprite_) {
    addTiled(quads, *sprite_, rect(), color());
  } else {
    quads.add(whole.place, whole.uv, color());
    if (sprite_) {
      const Rect& opaque = sprite_->opaque;
      const Vec2 scale = Vec2(whole.place.width, whole.place.height) /
                         Vec2(sprite_->textureRect.width, sprite_->textureRect.height);
      quads.addCover({whole.place.x + opaque.x * scale.x, whole.place.y + opaque.y * scale.y,
                      opaque.width * scale.x, opaque.height * scale.y},
                     color());
    }
  }
  if (flipX_ || flipY_) quads.mirror(rect().center(), flipX_, flipY_);
}

Quads::Paint SpriteWidget::paint() const {
  if (!sprite_) return {nullptr, nullptr, material_};
  const auto& further = sprite_->secondaryTextures;
  const bool masked = contains(further, "_Alpha", &NamedTexture::name);
  return {sprite_->texture, further.empty() ? nullptr : sprite_,
          masked && !material_ ? maskedMaterial() : material_};
}

}  // namespace quav
