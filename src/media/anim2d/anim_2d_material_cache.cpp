#include "media/anim2d/anim_2d_material_cache.h"

#include <vector>

#include "foundation/singletons/per_engine.h"

namespace quav {
namespace {

struct CachedMaterial : Material {
  explicit CachedMaterial(const MaterialProperties& properties)
      : Material(properties.shader), properties(properties) {}
  const MaterialProperties properties;
};

// A scene has a few dozen of them. Colours that are nearly equal rule out a table by hash.
std::vector<std::weak_ptr<CachedMaterial>>& materialCache() {
  static auto& cache = *new PerEngine<std::vector<std::weak_ptr<CachedMaterial>>>;
  return *cache;
}

}  // namespace

std::shared_ptr<Material> Anim2DMaterialCache::CreateMaterial(const MaterialProperties& properties,
                                                              bool ignoreRenderQueue) {
  if (!properties.shader || !properties.texture) return nullptr;
  auto& cache = materialCache();
  std::erase_if(cache, [](const auto& material) { return material.expired(); });
  for (const auto& known : cache) {
    if (auto material = known.lock(); material->properties == properties) return material;
  }
  const auto material = std::make_shared<CachedMaterial>(properties);
  material->set("_MainTex", properties.texture);
  if (properties.alpha && material->has("_Alpha")) material->set("_Alpha", properties.alpha);
  material->set("_Color", properties.color);
  material->setRenderQueue(properties.shader->renderQueue() +
                           (ignoreRenderQueue ? 0 : properties.renderQueue));
  cache.push_back(material);
  return material;
}

int Anim2DMaterialCache::ContainsTexture(const std::shared_ptr<Texture>& texture) {
  int users = 0;
  for (const auto& known : materialCache()) {
    const int count = static_cast<int>(known.use_count());
    if (!texture || count == 0) continue;
    const auto material = known.lock();
    const auto alpha = material->get<std::shared_ptr<Texture>>("_Alpha");
    if (material->properties.texture == texture || alpha == texture) users += count;
  }
  return users;
}

void Anim2DMaterialCache::Intialize() { materialCache().clear(); }

}  // namespace quav
