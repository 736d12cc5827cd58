#include "engine/graphics/shaders/material.h"

namespace quav {

std::shared_ptr<Material> Material::copy() const {
  auto made = std::make_shared<Material>(shader_);
  made->setName(name());
  made->values_ = values_;
  made->renderQueue_ = renderQueue_;
  return made;
}

std::shared_ptr<Material> Material::read(const Value& data, FieldContext& context) {
  auto material = std::make_shared<Material>("Sprites/Default");
  for (const auto& [name, value] : data.table()) {
    if (name == "shader") {
      std::shared_ptr<const Shader> shader;
      FieldTraits<decltype(shader)>::read(shader, value, context);
      if (shader) material->setShader(std::move(shader));
    } else if (name == "renderQueue") {
      FieldTraits<int>::read(material->renderQueue_, value, context);
    } else if (name == "values") {
      for (const auto& [property, setting] : value.table())
        material->set(property, Property::read(setting, context));
    } else {
      throw NotFoundError("a material has no " + name);
    }
  }
  return material;
}

const std::shared_ptr<Material>& Material::plain() {
  static const auto plain = std::make_shared<Material>("Sprites/Default");
  return plain;
}

}  // namespace quav
