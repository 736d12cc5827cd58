#include "engine/assets/asset_kinds.h"

#include "engine/animator/animator_controller.h"
#include "engine/assets/json_text.h"
#include "engine/assets/manifest.h"
#include "engine/assets/plain_assets.h"
#include "engine/audio/audio_clip.h"
#include "engine/scene/template.h"

namespace quav {

Value AssetKinds::parse(const AssetSource& source) { return parseJson(source.bytes); }

void registerEngineKinds(AssetKinds& kinds, const ComponentTypes& types) {
  kinds.addJson<AnimatorController>("animator", [](const Value& data, const AssetSource& source) {
    return std::make_shared<AnimatorController>(source.path, data);
  });
  kinds.add<BytesAsset>("bytes", [](const AssetSource& source) {
    return std::make_shared<BytesAsset>(std::vector(source.bytes.begin(), source.bytes.end()));
  });
  kinds.addJson<DataAsset>("data", [](const Value& value, const AssetSource&) {
    return std::make_shared<DataAsset>(value);
  });
  kinds.addJson<Manifest>("manifest", [](const Value& value, const AssetSource&) { return Manifest::read(value); });
  kinds.add<AudioClip>("sound", [](const AssetSource& source) { return readAudioClip(source.bytes, source.path); });
  // Reading a template looks up the templates that it reuses.
  kinds.addJson<Template>(
      "template",
      [&types](const Value& tree, const AssetSource& source) {
        return std::make_shared<Template>(source.path, tree, types, source.content);
      },
      AssetKind::Thread::main);
}

}  // namespace quav
