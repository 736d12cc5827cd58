#include "engine/graphics/renderers/sprite_renderer.h"

#include "engine/scene/scene_object.h"

namespace quav {
namespace {

// Where the picture stands in the world.
struct Place {
  Vec3 corner, across, up;

  Vec3 at(Vec2 part) const { return corner + across * part.x + up * part.y; }
  std::array<Vec3, 4> part(const Rect& pixels, const Sprite& sprite) const {
    const Vec2 size(sprite.textureRect.width, sprite.textureRect.height);
    const Vec2 from = Vec2(pixels.x, pixels.y) / size, to = Vec2(pixels.right(), pixels.top()) / size;
    return {at(from), at({to.x, from.y}), at(to), at({from.x, to.y})};
  }
};

void addCells(RenderQueue& queue, const Look& look, const DrawOrder& order, const Sprite& sprite,
              const Place& place, Color32 tint) {
  if (!queue.isInView({place.at({0, 0}), place.at({1, 0}), place.at({1, 1}), place.at({0, 1})})) return;
  const Rect uv = sprite.uv();
  // Neighbours work out the corners that they share in the same way, so that no gap shows between them.
  const auto corner = [&](int column, int row) {
    const Vec2 part = Vec2(column, row) / Vec2(sprite.grid);
    return Vertex{place.at(part), {uv.x + uv.width * part.x, uv.y + uv.height * part.y}, tint};
  };
  auto vertex = queue.addQuads(sprite.cells.size(), look, order).begin();
  for (const int cell : sprite.cells) {
    const int column = cell % sprite.grid.x, row = cell / sprite.grid.x;
    *vertex++ = corner(column, row);
    *vertex++ = corner(column + 1, row);
    *vertex++ = corner(column + 1, row + 1);
    *vertex++ = corner(column, row + 1);
  }
}

}  // namespace

void SpriteRenderer::describe(TypeBuilder<SpriteRenderer>& type) {
  type.base<Renderer>();
  type.fields<&SpriteRenderer::sprite, &SpriteRenderer::color, &SpriteRenderer::flipX,
              &SpriteRenderer::flipY>();
}

Rect SpriteRenderer::area() const {
  const float unit = 1 / sprite->pixelsPerUnit;
  Rect area{(sprite->offset.x - sprite->pivot.x) * unit, (sprite->offset.y - sprite->pivot.y) * unit,
            sprite->textureRect.width * unit, sprite->textureRect.height * unit};
  // A negative size mirrors the picture as well.
  if (flipX) area.x = -area.x, area.width = -area.width;
  if (flipY) area.y = -area.y, area.height = -area.height;
  return area;
}

Bounds SpriteRenderer::bounds() const {
  if (!sprite) return {};
  const Rect area = this->area();
  const Vec3 corner(area.x, area.y, 0), opposite(area.right(), area.top(), 0);
  return Bounds{glm::min(corner, opposite), glm::max(corner, opposite)}.transformed(
      object().transform().toWorld());
}

void SpriteRenderer::OnDraw(RenderQueue& queue) {
  if (!sprite || !sprite->texture) return;
  Look look = this->look(queue);
  look.texture = sprite->texture.get();
  if (!sprite->secondaryTextures.empty()) look.secondaryTextures = &sprite->secondaryTextures;

  const Mat4& place = object().transform().toWorld();
  const Rect area = this->area();
  const Vec3 corner = Vec3(place[3]) + Vec3(place[0]) * area.x + Vec3(place[1]) * area.y;
  const Vec3 across = Vec3(place[0]) * area.width, up = Vec3(place[1]) * area.height;
  const Rect uv = sprite->uv();
  const Color32 tint = toColor32(color);
  if (!sprite->cells.empty()) {
    return addCells(queue, look, drawOrder(queue, place), *sprite, {corner, across, up}, tint);
  }

  const auto quad = queue.addQuads(1, look, drawOrder(queue, place));
  quad[0] = {corner, {uv.x, uv.y}, tint};
  quad[1] = {corner + across, {uv.right(), uv.y}, tint};
  quad[2] = {corner + across + up, {uv.right(), uv.top()}, tint};
  quad[3] = {corner + up, {uv.x, uv.top()}, tint};
  if (sprite->opaque.width > 0 && tint.a == 255 && !look.material && !look.properties)
    queue.addCover(Place{corner, across, up}.part(sprite->opaque, *sprite));
}

}  // namespace quav
