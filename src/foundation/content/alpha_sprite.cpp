#include "foundation/content/alpha_sprite.h"

namespace quav {

std::shared_ptr<Texture> TextureExtensions::getAlpha(const std::shared_ptr<Sprite>& sprite) {
  if (!sprite || !sprite->texture) return nullptr;
  for (const NamedTexture& secondary : sprite->secondaryTextures) {
    if (secondary.name == "_Alpha" && secondary.texture) return secondary.texture;
  }
  return nullptr;
}

}  // namespace quav
