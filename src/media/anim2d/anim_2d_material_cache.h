#pragma once

#include <memory>

#include "engine/graphics/shaders/material.h"
#include "media/anim2d/anim_view_2d.h"

namespace quav {

// One material for all that looks the same, so that it can be drawn together. It is forgotten when nobody
// uses it any more.
class Anim2DMaterialCache {
 public:
  // None without a shader or a texture.
  static std::shared_ptr<Material> CreateMaterial(const MaterialProperties& properties,
                                                  bool ignoreRenderQueue = false);
  static int ContainsTexture(const std::shared_ptr<Texture>& texture);  // how many use it
  static void Intialize();                                              // forgets all
};

}  // namespace quav
