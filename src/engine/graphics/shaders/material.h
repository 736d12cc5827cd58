#pragma once

#include <memory>
#include <string_view>

#include "engine/assets/asset.h"
#include "engine/graphics/shaders/properties.h"
#include "engine/graphics/shaders/shader.h"

namespace quav {

// A shader and what it is given. Whatever is drawn with the same material can be drawn in one go.
class Material : public Asset {
 public:
  explicit Material(std::shared_ptr<const Shader> shader) : shader_(std::move(shader)) {}
  explicit Material(std::string_view shader) : Material(Shader::named(shader)) {}
  // The one that sprites have when nobody gave them another.
  static const std::shared_ptr<Material>& plain();
  std::shared_ptr<Material> copy() const;
  // {"shader": "Sprites/Glow", "values": {"_Color": [1, 0.5, 0], "_Speed": 2, "_Mask": "island/mask"}}
  static std::shared_ptr<Material> read(const Value& data, FieldContext& context);

  const std::shared_ptr<const Shader>& shader() const { return shader_; }
  void setShader(std::shared_ptr<const Shader> shader) { shader_ = std::move(shader); }  // keeps what is set

  // Whether the shader asks for it. Others can be set too and wait for another shader.
  bool has(std::string_view name) const { return shader_->hasProperty(name); }
  void set(std::string_view name, Property value) { values_.set(name, std::move(value)); }
  // material.get<Color>("_Color"); the shader's default when unset.
  template <class T>
  T get(std::string_view name) const {
    return (values_.find(name) ? values_ : shader_->defaults()).template get<T>(name);
  }
  const PropertyBlock& values() const { return values_; }

  // Among things of one sorting layer and order, the lower queue is drawn first.
  int renderQueue() const { return renderQueue_ >= 0 ? renderQueue_ : shader_->renderQueue(); }
  void setRenderQueue(int queue) { renderQueue_ = queue; }  // -1: the shader's own

 private:
  std::shared_ptr<const Shader> shader_;
  PropertyBlock values_;
  int renderQueue_ = -1;
};

}  // namespace quav
