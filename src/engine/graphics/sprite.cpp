#include "engine/graphics/sprite.h"

namespace quav {

void NamedTexture::describe(TypeBuilder<NamedTexture>& type) {
  type.fields<&NamedTexture::name, &NamedTexture::texture>();
}

Sprite::Sprite(std::shared_ptr<Texture> whole)
    : Sprite(whole, whole ? Rect{0, 0, float(whole->size().x), float(whole->size().y)} : Rect{}) {}

Sprite::Sprite(std::shared_ptr<Texture> texture, Rect area)
    : texture(std::move(texture)), rect(area), textureRect(area), pivot(area.width / 2, area.height / 2) {}

void Sprite::describe(TypeBuilder<Sprite>& type) {
  type.base<Asset>();
  type.fields<&Sprite::texture, &Sprite::rect, &Sprite::textureRect, &Sprite::offset, &Sprite::pivot,
              &Sprite::packed, &Sprite::border, &Sprite::pixelsPerUnit, &Sprite::density,
              &Sprite::secondaryTextures, &Sprite::opaque, &Sprite::grid, &Sprite::cells>();
}

void Sprite::releaseContent() {
  texture.reset();
  secondaryTextures.clear();
}

}  // namespace quav
