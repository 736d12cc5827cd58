#include "engine/graphics/renderers/sprite_renderer.h"

#include "engine/scene/scene_object.h"

namespace quav {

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

  const auto quad = queue.addQuads(1, look, drawOrder(queue, place));
  quad[0] = {corner, {uv.x, uv.y}, tint};
  quad[1] = {corner + across, {uv.right(), uv.y}, tint};
  quad[2] = {corner + across + up, {uv.right(), uv.top()}, tint};
  quad[3] = {corner + up, {uv.x, uv.top()}, tint};
}

}  // namespace quav
