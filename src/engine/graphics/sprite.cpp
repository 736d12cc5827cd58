#include "engine/graphics/sprite.h"

namespace quav {

void NamedTexture::describe(TypeBuilder<NamedTexture>& type) {
  type.field("name", &NamedTexture::name);
  type.field("texture", &NamedTexture::texture);
}

Sprite::Sprite(std::shared_ptr<Texture> whole)
    : Sprite(whole, whole ? Rect{0, 0, float(whole->size().x), float(whole->size().y)} : Rect{}) {}

Sprite::Sprite(std::shared_ptr<Texture> texture, Rect area)
    : texture(std::move(texture)), rect(area), textureRect(area), pivot(area.width / 2, area.height / 2) {}

void Sprite::describe(TypeBuilder<Sprite>& type) {
  type.base<Asset>();
  type.field("texture", &Sprite::texture);
  type.field("rect", &Sprite::rect);
  type.field("textureRect", &Sprite::textureRect);
  type.field("offset", &Sprite::offset);
  type.field("pivot", &Sprite::pivot);
  type.field("packed", &Sprite::packed);
  type.field("border", &Sprite::border);
  type.field("pixelsPerUnit", &Sprite::pixelsPerUnit);
  type.field("density", &Sprite::density);
  type.field("secondaryTextures", &Sprite::secondaryTextures);
}

void Sprite::releaseContent() {
  texture.reset();
  secondaryTextures.clear();
}

}  // namespace quav
