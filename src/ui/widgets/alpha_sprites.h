#pragma once

#include <memory>
#include <vector>

#include "engine/scene/component.h"
#include "foundation/content/alpha_sprite.h"

namespace quav {

class Material;
class Shader;

// Gives the sprite renderer beside it a picture whose transparency is a texture of its own. Equal pictures
// share a material, so that they are drawn together.
class AlphaSpriteRenderer final : public Component {
 public:
  static void describe(TypeBuilder<AlphaSpriteRenderer>& type);

  const AlphaSprite& sprite() const { return sprite_; }
  void setSprite(AlphaSprite sprite);
  void setShader(std::shared_ptr<const Shader> shader);

  void OnActivated() override { updateAlpha(); }
  void OnDeactivated() override { giveMaterial(nullptr); }

 private:
  void updateAlpha();
  void giveMaterial(std::shared_ptr<Material> material);

  AlphaSprite sprite_;
  std::shared_ptr<const Shader> shader_;  // without one the picture has no material of its own
  bool hasMaterial_ = false;
};

// Flips through pictures on the widget beside it, as an animation changes the value.
class SpriteFrameAnimator final : public Component {
 public:
  static void describe(TypeBuilder<SpriteFrameAnimator>& type);

  void OnCreated() override;
  void OnFrame() override;

 private:
  std::vector<AlphaSprite> sprites_;
  float spriteValue_ = 0;
  bool pixelPerfect_ = false;
  int spriteIndex_ = 0;
};

}  // namespace quav
