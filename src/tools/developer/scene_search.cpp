#include "tools/developer/scene_search.h"

#include <fmt/format.h>

#include <map>
#include <set>

#include "base/text.h"
#include "engine/assets/assets.h"
#include "engine/audio/audio_clip.h"
#include "engine/audio/audio_source.h"
#include "engine/engine.h"
#include "engine/graphics/renderers/sprite_renderer.h"
#include "engine/graphics/shaders/material.h"
#include "engine/scene/scene.h"
#include "engine/ui/play_sound.h"
#include "engine/ui/sprite_widget.h"
#include "engine/ui/texture_widget.h"

namespace quav {
namespace {

constexpr std::string_view mainTexture = "_MainTex";

std::shared_ptr<Texture> textureOf(const Material& material) {
  return material.has(mainTexture) ? material.get<std::shared_ptr<Texture>>(mainTexture) : nullptr;
}

// Calls with each asset that the component shows or plays; some may be none.
template <class Use>
void visitResources(const Component& component, const Use& use) {
  const auto usePicture = [&](const std::shared_ptr<Sprite>& sprite) {
    use(sprite.get());
    if (sprite) use(sprite->texture.get());
  };
  const auto useMaterial = [&](const std::shared_ptr<Material>& material) {
    use(material.get());
    if (material) use(textureOf(*material).get());
  };
  if (const auto* renderer = dynamic_cast<const Renderer*>(&component)) {
    for (const auto& material : renderer->sharedMaterials()) useMaterial(material);
  }
  if (const auto* renderer = dynamic_cast<const SpriteRenderer*>(&component)) {
    usePicture(renderer->sprite);
  } else if (const auto* widget = dynamic_cast<const SpriteWidget*>(&component)) {
    usePicture(widget->sprite());
    useMaterial(widget->material());
  } else if (const auto* shown = dynamic_cast<const TextureWidget*>(&component)) {
    use(shown->texture().get());
    useMaterial(shown->material());
  } else if (const auto* source = dynamic_cast<const AudioSource*>(&component)) {
    use(source->clip.get());
  } else if (const auto* sound = dynamic_cast<const PlaySound*>(&component)) {
    use(sound->clip.get());
  }
}

bool isOf(const Asset& asset, Subject subject) {
  switch (subject) {
    case Subject::pictures:
      return dynamic_cast<const Sprite*>(&asset) || dynamic_cast<const Texture*>(&asset);
    case Subject::materials:
      return dynamic_cast<const Material*>(&asset);
    case Subject::sounds:
      return dynamic_cast<const AudioClip*>(&asset);
    case Subject::classes:
      break;
  }
  return false;
}

std::string nameOf(const Asset& asset) {
  const std::string& name = asset.path().empty() ? asset.name() : asset.path();
  return name.empty() ? "(made by code)" : name;
}

std::string searchedText(const Asset& asset) {
  std::string text = nameOf(asset);
  if (const auto* material = dynamic_cast<const Material*>(&asset)) {
    if (const auto texture = textureOf(*material)) text += '\n' + nameOf(*texture);
  }
  return toLower(text);
}

}  // namespace

std::vector<Found> searchScene(Scene& scene, Subject subject, std::string_view filter,
                               const SceneObject* except) {
  const std::string wanted = toLower(filter);
  std::map<const Asset*, Found> assets;
  std::map<std::string, Found> classes;
  const auto entry = [&](const Asset& asset) -> Found* {
    if (!isOf(asset, subject)) return nullptr;
    const auto [at, isNew] = assets.try_emplace(&asset);
    if (isNew && searchedText(asset).find(wanted) != std::string::npos) at->second.name = nameOf(asset);
    return at->second.name.empty() ? nullptr : &at->second;
  };
  const auto add = [](Found& found, SceneObject& user) {
    if (found.users.empty() || found.users.back().get() != &user) found.users.emplace_back(user);
  };

  const auto loaded = scene.engine().assets().loaded<Asset>();
  for (const auto& asset : loaded) entry(*asset);
  for (Component* component : scene.all<Component>(Inactive::include)) {
    SceneObject& object = component->object();
    if (except && object.isBelow(*except)) continue;
    if (subject == Subject::classes) {
      const std::string& name = component->type().name();
      if (toLower(name).find(wanted) != std::string::npos) add(classes[name], object);
      continue;
    }
    visitResources(*component, [&](const Asset* asset) {
      if (Found* found = asset ? entry(*asset) : nullptr) add(*found, object);
    });
  }

  std::vector<Found> all;
  for (auto& [name, found] : classes) all.push_back({name, std::move(found.users)});
  for (auto& [asset, found] : assets) {
    if (!found.name.empty()) all.push_back(std::move(found));
  }
  std::ranges::stable_sort(all, {}, &Found::name);
  return all;
}

std::string listTextures(Scene& scene) {
  std::set<int> listed;
  std::string lines;
  const auto list = [&](const Texture* texture) {
    if (!texture || !listed.insert(texture->id()).second) return;
    if (nameOf(*texture).find("-fmt") != std::string::npos) return;  // keeps its number
    lines += fmt::format("texture,{},{},{},RGBA32,{},4\n", listed.size() - 1, texture->size().x,
                         texture->size().y, nameOf(*texture));
  };
  for (const auto& asset : scene.engine().assets().loaded<Asset>()) {
    list(dynamic_cast<const Texture*>(asset.get()));
    if (const auto* sprite = dynamic_cast<const Sprite*>(asset.get())) list(sprite->texture.get());
  }
  return lines;
}

}  // namespace quav
