#include "engine/graphics/renderers/renderer.h"

#include "engine/ui/panel.h"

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

const Clip* Renderer::clipOfPanel() const {
  const Panel* panel = object().getInParents<Panel>();
  return panel ? panel->clip() : nullptr;
}

DrawOrder Renderer::orderOnPanel() const {
  const Panel* panel = object().getInParents<Panel>();
  return panel ? panel->orderOfContent(sortingOrder) : DrawOrder{sortingLayer, sortingOrder};
}

}  // namespace quav
