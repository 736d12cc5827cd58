#include "media/anim2d/anim_data_2d.h"

#include "foundation/content/alpha_sprite.h"

namespace quav {
namespace {

AnimData2D::CachedImage cachedImage(const std::shared_ptr<Sprite>& sprite) {
  if (!sprite || !sprite->texture) return {};
  AnimData2D::CachedImage image;
  image.texture = sprite->texture;
  image.alpha = TextureExtensions::getAlpha(sprite);
  // Drawn smaller than painted, parts stay crisp.
  for (const auto& texture : {image.texture, image.alpha}) {
    if (texture) TextureExtensions::setupMip(*texture, -0.5f);
  }

  const Rect& visible = sprite->textureRect;
  image.size = {visible.width, visible.height};
  image.uv = sprite->uv();
  image.packOffset = Vec2(sprite->pivot.x, -sprite->pivot.y);
  if (sprite->packed) image.packOffset += (sprite->size() - image.size) * 0.5f - sprite->offset;
  return image;
}

}  // namespace

const std::vector<AnimData2D::CachedImage>& AnimData2D::InitCache() {
  if (cache_.size() != Images.size()) {
    cache_.clear();
    for (const auto& sprite : Images) cache_.push_back(cachedImage(sprite));
  }
  return cache_;
}

}  // namespace quav
