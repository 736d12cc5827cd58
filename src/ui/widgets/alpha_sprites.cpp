#include "ui/widgets/alpha_sprites.h"

#include <cmath>

#include "base/numbers.h"
#include "engine/graphics/renderers/sprite_renderer.h"
#include "engine/scene/template.h"
#include "engine/ui/sprite_widget.h"
#include "media/anim2d/anim_2d_material_cache.h"

namespace quav {

// --- AlphaSpriteRenderer

void AlphaSpriteRenderer::describe(TypeBuilder<AlphaSpriteRenderer>& type) {
  type.base<Component>();
  type.fields<&AlphaSpriteRenderer::sprite_>();
}

void AlphaSpriteRenderer::setSprite(AlphaSprite sprite) {
  sprite_ = std::move(sprite);
  updateAlpha();
}

void AlphaSpriteRenderer::setShader(std::shared_ptr<const Shader> shader) {
  shader_ = std::move(shader);
  updateAlpha();
}

void AlphaSpriteRenderer::updateAlpha() {
  auto* renderer = object().get<SpriteRenderer>();
  if (!renderer) return;
  renderer->sprite = sprite_.sprite;
  std::shared_ptr<Material> material;
  if (isActive() && sprite_ && sprite_.sprite->texture && sprite_.alpha()) {
    material = Anim2DMaterialCache::CreateMaterial(
        {.shader = shader_, .texture = sprite_.sprite->texture, .alpha = sprite_.alpha(), .color = {}});
  }
  giveMaterial(std::move(material));
}

// Without one, those of the template stay.
void AlphaSpriteRenderer::giveMaterial(std::shared_ptr<Material> material) {
  auto* renderer = object().get<SpriteRenderer>();
  const bool hadOne = std::exchange(hasMaterial_, material != nullptr);
  if (renderer && (material || hadOne))
    renderer->setSharedMaterials(material ? Renderer::Materials{std::move(material)} : Renderer::Materials{});
}

// --- SpriteFrameAnimator

void SpriteFrameAnimator::describe(TypeBuilder<SpriteFrameAnimator>& type) {
  type.base<Component>();
  type.fields<&SpriteFrameAnimator::sprites_, &SpriteFrameAnimator::spriteValue_,
              &SpriteFrameAnimator::pixelPerfect_>();
}

void SpriteFrameAnimator::OnCreated() { spriteIndex_ = truncateTo<int>(std::floor(spriteValue_)); }

void SpriteFrameAnimator::OnFrame() {
  auto* widget = object().get<SpriteWidget>();
  const int index = truncateTo<int>(std::floor(spriteValue_));
  if (!widget || index < 0 || index == spriteIndex_ || index >= std::ssize(sprites_)) return;
  spriteIndex_ = index;
  widget->setSprite(sprites_[static_cast<std::size_t>(index)].sprite);
  if (pixelPerfect_) widget->makePixelPerfect();
}

}  // namespace quav
