#pragma once

#include <algorithm>
#include <memory>
#include <vector>

#include "engine/graphics/renderers/render_queue.h"
#include "engine/graphics/shaders/material.h"
#include "engine/scene/scene_object.h"

namespace quav {

// The base of everything that is drawn with materials. A derived class adds its triangles in `OnDraw`.
class Renderer : public Component {
 public:
  using Materials = std::vector<std::shared_ptr<Material>>;

  static void describe(TypeBuilder<Renderer>& type);

  SortingLayer sortingLayer = SortingLayer::standard;
  int sortingOrder = 0;

  // Wins over the materials; empty to take it off.
  PropertyBlock properties;

  // Shared with whoever else uses them: a change shows on all.
  const Materials& sharedMaterials() const { return shared_; }
  void setSharedMaterials(Materials materials);
  std::shared_ptr<Material> sharedMaterial() const { return shared_.empty() ? nullptr : shared_.front(); }
  void setSharedMaterial(std::shared_ptr<Material> material) { setSharedMaterials({std::move(material)}); }
  // This renderer's own, copied from the shared ones when first asked for, and used in their place until
  // other shared ones are set.
  const Materials& ownMaterials();

  virtual Bounds bounds() const { return {}; }  // in the world

 protected:
  // For `OnDraw`: the look with one of the materials, of which the last serves all beyond it, and the order
  // of something at that place. On a flat user interface the nearest panel above decides: it is drawn over
  // the panel's widgets, below the panels inside, and clipped with them.
  Look look(const RenderQueue& queue, std::size_t material = 0) const {
    const Materials& materials = own_.empty() ? shared_ : own_;
    return {
        .material = materials.empty() ? nullptr : materials[std::min(material, materials.size() - 1)].get(),
        .properties = properties.empty() ? nullptr : &properties,
        .clip = queue.isFlat() ? clipOfPanel() : nullptr};
  }
  DrawOrder drawOrder(const RenderQueue& queue, const Mat4& place) const {
    return queue.isFlat() ? orderOnPanel() : DrawOrder{sortingLayer, sortingOrder, Vec3(place[3])};
  }

 private:
  const Clip* clipOfPanel() const;
  DrawOrder orderOnPanel() const;

  Materials shared_, own_;
};

}  // namespace quav
