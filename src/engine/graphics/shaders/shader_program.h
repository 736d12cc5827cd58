#pragma once

#include <string>
#include <vector>

#include "engine/graphics/gl_object.h"
#include "engine/graphics/renderers/render_queue.h"

namespace quav {

// A shader, translated for the graphics card.
class ShaderProgram {
 public:
  ShaderProgram(const Shader& shader, bool clipped);

  // Makes it current and gives it everything that the look holds, the game's time, and, if it asks for these,
  // the camera's view as "_Camera" and back as "_CameraInv". False when the shader is broken.
  bool use(const Look& look, const Mat4& viewProjection, const Mat4& view, float time) const;

 private:
  struct Uniform {
    std::string name;
    int location;
    unsigned type;
    int textureUnit;  // of samplers
  };

  const Property* valueOf(const std::string& name, const Look& look) const;
  const Texture* textureOf(const std::string& name, const Look& look) const;
  void setTexture(const Uniform& uniform, const Look& look) const;
  void build() const;

  const Shader& shader_;
  const bool clipped_;

  // Built when first used, and again for another display.
  mutable GlObject program_{GlObject::Kind::program};
  mutable std::vector<Uniform> uniforms_;
  mutable bool isGood_ = false;
  mutable bool hasMipBias_ = false;  // and heeds that of textures
  mutable bool knowsCamera_ = false;
};

}  // namespace quav
