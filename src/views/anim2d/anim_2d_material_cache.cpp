/*
 * Shares materials between callers that ask for equal MaterialProperties and counts how many hold
 * each one. CreateMaterial() finds or builds an entry and raises its count, ReturnMaterial()
 * lowers it and drops the entry at zero, and ContainsTexture() adds up counts. They all work on
 * one list kept per engine. An entry that is not returned as often as it was asked for stays until
 * Intialize().
 */
#include "views/anim2d/anim_2d_material_cache.h"

#include <algorithm>
#include <vector>

#include "foundation/singletons/per_engine.h"

namespace quav {
namespace {

struct MaterialCounter {
  MaterialProperties properties;
  std::shared_ptr<Material> material;
  int count = 0;
};
// A scene has a few dozen of them. Colours that are nearly equal rule out a table by hash.
std::vector<MaterialCounter>& materialCache() {
  // Allocated and never deleted, so no destructor runs for it at exit.
  static auto& cache = *new PerEngine<std::vector<MaterialCounter>>;
  return *cache;
}

}  // namespace

std::shared_ptr<Material> Anim2DMaterialCache::CreateMaterial(const MaterialProperties& properties,
                                                              bool ignoreRenderQueue) {
  if (!properties.shader || !properties.texture) return nullptr;
  auto& cache = materialCache();
  auto known = std::ranges::find(cache, properties, &MaterialCounter::properties);
  if (known == cache.end()) {
    const auto material = std::make_shared<Material>(properties.shader);
    material->set("_MainTex", properties.texture);
    if (properties.alpha && material->has("_Alpha")) material->set("_Alpha", properties.alpha);
    material->set("_Color", properties.color);
    material->setRenderQueue(properties.shader->renderQueue() +
                             (ignoreRenderQueue ? 0 : properties.renderQueue));
    // Enters with a count of 0; the increment after the branch makes it 1, just as it takes a
    // known entry from 1 to 2.
    known = cache.insert(cache.end(), {properties, material});
  }
  ++known->count;
  return known->material;
}

void Anim2DMaterialCache::ReturnMaterial(const std::shared_ptr<Material>& material) {
  auto& cache = materialCache();
  const auto known = std::ranges::find(cache, material, &MaterialCounter::material);
  if (known != cache.end() && --known->count == 0) cache.erase(known);
}

int Anim2DMaterialCache::ContainsTexture(const std::shared_ptr<Texture>& texture) {
  int users = 0;
  for (const MaterialCounter& entry : materialCache()) {
    const auto alpha = entry.material->get<std::shared_ptr<Texture>>("_Alpha");
    if (texture && (entry.properties.texture == texture || alpha == texture)) users += entry.count;
  }
  return users;
}

// Materials handed out before live on with their holders; returning one later finds no entry and
// changes nothing.
void Anim2DMaterialCache::Intialize() { materialCache().clear(); }

}  // namespace quav
