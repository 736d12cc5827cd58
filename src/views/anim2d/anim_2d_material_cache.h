#pragma once

#include <memory>

#include "engine/graphics/material.h"
#include "views/anim2d/anim_view_2d.h"

namespace quav {

// One material for all that looks the same, so that it can be drawn together. Everybody who gets one returns
// it.
class Anim2DMaterialCache {
 public:
  // None without a shader or a texture.
  static std::shared_ptr<Material> CreateMaterial(const MaterialProperties& properties,
                                                  bool ignoreRenderQueue = false);
  // Does nothing for a material of somebody else.
  static void ReturnMaterial(const std::shared_ptr<Material>& material);
  static int ContainsTexture(const std::shared_ptr<Texture>& texture);  // how many use it
  static void Intialize();                                              // forgets all
};

}  // namespace quav
