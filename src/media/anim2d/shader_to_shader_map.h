#pragma once

#include <memory>
#include <string>

#include "base/ordered_map.h"
#include "base/type.h"
#include "engine/graphics/shaders/shader.h"

namespace quav {

// Which shader takes the place of which while something looks otherwise than usual, as when it is selected.
// As content, `name.shader_map.json`:
//
//   { "map": { "Anim2D/Normal": "world/selected" } }
struct ShaderToShaderMap : Asset {
  static void describe(TypeBuilder<ShaderToShaderMap>& type) { type.fields<&ShaderToShaderMap::map>(); }

  // None when that one stays.
  std::shared_ptr<const Shader> Get(const Shader& shader) const {
    const std::shared_ptr<Shader>* found = map.find(shader.name());
    return found ? *found : nullptr;
  }

  OrderedMap<std::string, std::shared_ptr<Shader>> map;  // by the names of the others
};

}  // namespace quav
