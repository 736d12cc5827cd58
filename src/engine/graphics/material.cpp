#include "engine/graphics/material.h"

namespace quav {

std::shared_ptr<Material> Material::copy() const {
  auto made = std::make_shared<Material>(shader_);
  made->setName(name());
  made->values_ = values_;
  made->renderQueue_ = renderQueue_;
  return made;
}

const std::shared_ptr<Material>& Material::plain() {
  static const auto plain = std::make_shared<Material>("Sprites/Default");
  return plain;
}

}  // namespace quav
