#include "engine/assets/engine_kinds.h"

#include "engine/animator/animator_controller.h"
#include "engine/assets/manifest.h"
#include "engine/assets/plain_assets.h"
#include "engine/audio/audio_clip.h"
#include "engine/graphics/shaders/material.h"
#include "engine/graphics/sprite.h"
#include "engine/scene/template.h"
#include "engine/text/font.h"

namespace quav {
namespace {

std::shared_ptr<Texture> readTexture(const AssetSource& source, Unpack unpack) {
  // Where others wait, it can as well be unpacked when it is drawn, if it ever is.
  const bool isUnpacked = unpack == Unpack::ahead && source.isAhead;
  const auto texture = isUnpacked ? Texture::decode(source.bytes) : Texture::packed(source.bytes);
  if (!texture) return nullptr;
  const auto apply = [&](std::string_view name, auto value, auto set) {
    const Value* setting = source.settings.table().find(name);
    if (!setting) return;
    FieldTraits<decltype(value)>::read(value, *setting, source.content);
    (*texture.*set)(value);
  };
  apply("filter", texture->filter(), &Texture::setFilter);
  apply("wrap", texture->wrap(), &Texture::setWrap);
  apply("mipMaps", texture->hasMipMaps(), &Texture::setMipMaps);
  apply("mipBias", texture->mipBias(), &Texture::setMipBias);
  if (isUnpacked) texture->prepare();
  return texture;
}

std::shared_ptr<Sprite> readSprite(const AssetSource& source) {
  auto sprite = std::make_shared<Sprite>(std::dynamic_pointer_cast<Texture>(source.whole));
  FieldTraits<Sprite>::read(*sprite, source.settings, source.content);
  return sprite;
}

// A font with others behind it: { "font": "fonts/title", "fallbacks": ["fonts/greek", "fonts/korean"] }.
std::shared_ptr<Font> readTypeface(const Value& data, const AssetSource& source) {
  const Value* path = data.table().find("font");
  const Value* fallbackPaths = data.table().find("fallbacks");
  if (!path || !fallbackPaths) throw FormatError("a typeface needs a font and its fallbacks");
  std::shared_ptr<const Font> font;
  std::vector<std::shared_ptr<const Font>> fallbacks;
  FieldTraits<decltype(font)>::read(font, *path, source.content);
  FieldTraits<decltype(fallbacks)>::read(fallbacks, *fallbackPaths, source.content);
  if (!font) throw FormatError("a typeface needs a font");
  return font->withFallbacks(std::move(fallbacks));
}

}  // namespace

void registerEngineKinds(AssetKinds& kinds, const ComponentTypes& types, Unpack pictures) {
  kinds.add<BytesAsset>("bytes", [](const AssetSource& source) {
    return std::make_shared<BytesAsset>(std::vector(source.bytes.begin(), source.bytes.end()));
  });
  kinds.add<Texture>("texture",
                     [pictures](const AssetSource& source) { return readTexture(source, pictures); });
  // Its secondary textures are other assets.
  kinds.add<Sprite>("sprite", readSprite, AssetKind::Thread::main);
  kinds.add<Shader>("shader", [](const AssetSource& source) {
    const auto* text = reinterpret_cast<const char*>(source.bytes.data());
    return Shader::read(source.path, {text, source.bytes.size()});
  });
  kinds.add<AudioClip>("sound",
                       [](const AssetSource& source) { return readAudioClip(source.bytes, source.path); });
  kinds.add<Font>("font", [](const AssetSource& source) { return Font::decode(source.bytes, source.path); });
  kinds.addJson<DataAsset>(
      "data", [](const Value& value, const AssetSource&) { return std::make_shared<DataAsset>(value); });
  kinds.addJson<Manifest>("manifest",
                          [](const Value& value, const AssetSource&) { return Manifest::read(value); });
  kinds.addJson<AnimatorController>("animator", [](const Value& data, const AssetSource& source) {
    return std::make_shared<AnimatorController>(source.path, data);
  });
  kinds.addJson<Material>(
      "material",
      [](const Value& data, const AssetSource& source) { return Material::read(data, source.content); },
      AssetKind::Thread::main);  // its textures are other assets
  kinds.addJson<Font>("typeface", readTypeface, AssetKind::Thread::main);
  // Reading a template looks up the templates that it reuses.
  kinds.addJson<Template>(
      "template",
      [&types](const Value& tree, const AssetSource& source) {
        return std::make_shared<Template>(source.path, tree, types, source.content);
      },
      AssetKind::Thread::main);
}

}  // namespace quav
