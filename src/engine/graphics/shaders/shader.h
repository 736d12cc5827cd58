#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/graphics/shaders/properties.h"

namespace quav {

class ShaderProgram;

// How surfaces are coloured: a piece of GLSL with the function
//   vec4 shade()   // the pixel's colour, multiplied by its opacity; an opacity of 0 adds light
// It may use `_uv`, `_color` and `_world` of the point, `_Time` in seconds, `mainTexture(uv)`, the material's
// `_Color`, `_tint`, which is both colours in one and multiplied by its opacity, and whatever uniforms it
// declares: these are the properties of its materials.
class Shader : public Asset {
 public:
  enum class Surface { solid, transparent };

  struct Options {
    Surface surface = Surface::transparent;
    std::vector<std::string> tags{};  // such as "SelectPerPixel", for cameras that draw only what has a tag
    PropertyBlock defaults{};         // of properties that start as something else than 0 or white
  };
  Shader(std::string name, std::string source, Options options);
  ~Shader() override;

  // One of the built-in shaders, by name: "Sprites/Grey". `named` throws when there is none, `builtIn` gives
  // none.
  static std::shared_ptr<const Shader> named(std::string_view name);
  static std::shared_ptr<Shader> builtIn(std::string_view name);

  // From a file of content: the source, with its options in lines of their own.
  //   #pragma surface solid
  //   #pragma tag SelectPerPixel
  //   #pragma default _Speed 2
  static std::shared_ptr<Shader> read(std::string name, std::string source);

  const std::string& source() const { return source_; }
  bool isTransparent() const { return options_.surface == Surface::transparent; }
  int renderQueue() const { return isTransparent() ? 3000 : 2000; }
  bool hasTag(std::string_view tag) const;

  const std::vector<std::string>& properties() const { return properties_; }
  bool hasProperty(std::string_view name) const;
  const PropertyBlock& defaults() const { return options_.defaults; }

  // What the graphics card runs; clipping costs time, so it has a program of its own.
  const ShaderProgram& program(bool clipped) const;

 private:
  std::string source_;
  Options options_;
  std::vector<std::string> properties_;
  mutable std::unique_ptr<ShaderProgram> programs_[2];
};

}  // namespace quav
