#pragma once

#include <cmath>
#include <memory>
#include <vector>

#include "engine/graphics/shaders/material.h"
#include "engine/graphics/sprite.h"

namespace quav {

// Sprites that share one texture, drawn at another scale than the game's own.
class TexturePackerTPP : public Asset {
 public:
  enum class ReferenceSize { Quarter = -2, Half, One, Two, Four };
  static float GetReferenceScale(ReferenceSize size) { return std::ldexp(1.0f, static_cast<int>(size)); }

  static void describe(TypeBuilder<TexturePackerTPP>& type) {
    type.fields<&TexturePackerTPP::sprites, &TexturePackerTPP::texture, &TexturePackerTPP::alpha,
                &TexturePackerTPP::material, &TexturePackerTPP::scaleFactor>();
  }

  std::vector<std::shared_ptr<Sprite>> sprites;
  std::shared_ptr<Texture> texture, alpha;
  std::shared_ptr<Material> material;
  float scaleFactor = 1;
};

}  // namespace quav
