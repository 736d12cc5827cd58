#pragma once

#include "engine/ui/widget.h"

namespace quav {

// Shows a whole texture or a part of it: a downloaded picture, what a camera has drawn.
class TextureWidget : public Widget {
 public:
  static void describe(TypeBuilder<TextureWidget>& type);

  const std::shared_ptr<Texture>& texture() const { return texture_; }
  void setTexture(std::shared_ptr<Texture> texture);  // nothing is drawn while there is none
  const std::shared_ptr<Material>& material() const { return material_; }
  void setMaterial(std::shared_ptr<Material> material);
  // Its corners run from 0 to 1 over the texture; beyond, it repeats if the texture does. A negative width or
  // height mirrors it.
  Rect uv() const { return uv_; }
  void setUv(Rect uv);

  void resizeToPicture();  // a pixel a unit

  void fill(Quads& quads) override;

 private:
  std::shared_ptr<Texture> texture_;
  std::shared_ptr<Material> material_;
  Rect uv_{0, 0, 1, 1};
};

}  // namespace quav
