#include "engine/graphics/renderer.h"

#include "engine/scene/scene_object.h"

namespace quav {

void Renderer::describe(TypeBuilder<Renderer>& type) {
  type.base<Component>();
  type.field("sortingLayer", &Renderer::sortingLayer);
  type.field("sortingOrder", &Renderer::sortingOrder);
  type.field("materials", &Renderer::sharedMaterials, &Renderer::setSharedMaterials);
}

void Renderer::setSharedMaterials(Materials materials) {
  shared_ = std::move(materials);
  own_.clear();
}

const Renderer::Materials& Renderer::ownMaterials() {
  if (own_.empty()) {
    for (const auto& material : shared_) own_.push_back(material ? material->copy() : nullptr);
  }
  return own_;
}

Look Renderer::look(std::size_t material) const {
  const Materials& materials = own_.empty() ? shared_ : own_;
  Look look;
  if (!materials.empty()) look.material = materials[std::min(material, materials.size() - 1)].get();
  if (!properties.empty()) look.properties = &properties;
  return look;
}

DrawOrder Renderer::drawOrder() const {
  return {sortingLayer, sortingOrder, object().transform().worldPosition()};
}

}  // namespace quav
