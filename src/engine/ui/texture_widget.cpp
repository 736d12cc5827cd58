#include "engine/ui/texture_widget.h"

#include "engine/graphics/shaders/material.h"
#include "engine/graphics/texture.h"

namespace quav {

void TextureWidget::describe(TypeBuilder<TextureWidget>& type) {
  type.base<Widget>();
  type.field("texture", &TextureWidget::texture, &TextureWidget::setTexture);
  type.field("material", &TextureWidget::material, &TextureWidget::setMaterial);
  type.field("uv", &TextureWidget::uv, &TextureWidget::setUv);
  type.operation("ResizeToPicture", &TextureWidget::resizeToPicture);
}

void TextureWidget::setTexture(std::shared_ptr<Texture> texture) {
  texture_ = std::move(texture);
  markChanged();
}
void TextureWidget::setMaterial(std::shared_ptr<Material> material) {
  material_ = std::move(material);
  markChanged();
}
void TextureWidget::setUv(Rect uv) {
  uv_ = uv;
  markChanged();
}

void TextureWidget::resizeToPicture() {
  if (texture_) setSize(texture_->size());
}

void TextureWidget::fill(Quads& quads) {
  if (!texture_) return;
  quads.setPaint({texture_, nullptr, material_});
  quads.add(rect(), uv_, color());
}

}  // namespace quav
