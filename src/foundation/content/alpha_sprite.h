#pragma once

#include <memory>
#include <utility>

#include "engine/graphics/sprite.h"

namespace quav {

struct TextureExtensions {
  // The picture's transparency, when it has a texture of its own: the secondary texture "_Alpha".
  static std::shared_ptr<Texture> getAlpha(const std::shared_ptr<Sprite>& sprite);
  static void setupMip(Texture& texture, float bias) { texture.setMipBias(bias); }
};

// A sprite with its transparency, as the renderers of the views want them. In content it is written as the
// sprite.
class AlphaSprite {
 public:
  AlphaSprite() = default;
  // Without an alpha texture it takes the sprite's own.
  AlphaSprite(std::shared_ptr<Sprite> sprite, std::shared_ptr<Texture> alpha = nullptr)
      : sprite(std::move(sprite)),
        alpha_(alpha ? std::move(alpha) : TextureExtensions::getAlpha(this->sprite)) {}

  const std::shared_ptr<Texture>& alpha() const { return alpha_; }
  void clear() { *this = {}; }
  explicit operator bool() const { return sprite != nullptr; }
  friend bool operator==(const AlphaSprite&, const AlphaSprite&) = default;

  std::shared_ptr<Sprite> sprite;

 private:
  std::shared_ptr<Texture> alpha_;
};

template <>
struct FieldTraits<AlphaSprite> {
  static void read(AlphaSprite& field, const Value& value, FieldContext& context) {
    std::shared_ptr<Sprite> sprite;
    FieldTraits<std::shared_ptr<Sprite>>::read(sprite, value, context);
    field = AlphaSprite(std::move(sprite));
  }
  static Value write(const AlphaSprite& field, FieldContext& context) {
    return FieldTraits<std::shared_ptr<Sprite>>::write(field.sprite, context);
  }
};

}  // namespace quav
