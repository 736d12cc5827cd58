#include "engine/graphics/renderer.h"

namespace quav {

void Renderer::describe(TypeBuilder<Renderer>& type) {
  type.base<Component>();
  type.fields<&Renderer::sortingLayer, &Renderer::sortingOrder>();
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

}  // namespace quav
