#pragma once

#include "engine/graphics/renderers/renderer.h"
#include "engine/graphics/sprite.h"

namespace quav {

// Shows a sprite in the world, its pivot at the object's origin.
class SpriteRenderer : public Renderer {
 public:
  static void describe(TypeBuilder<SpriteRenderer>& type);

  std::shared_ptr<Sprite> sprite;
  Color color;
  bool flipX = false, flipY = false;  // about the pivot

  Bounds bounds() const override;
  void OnDraw(RenderQueue& queue) override;

 private:
  Rect area() const;  // of the visible part, in the object's space
};

}  // namespace quav
