#pragma once

#include <filesystem>

#include "engine/assets/asset_kinds.h"
#include "engine/assets/files.h"
#include "engine/assets/json_text.h"
#include "engine/assets/plain_assets.h"
#include "engine/audio/audio_clip.h"
#include "engine/graphics/sprite.h"
#include "model/catalogue/all_data.h"

namespace quav {

// The content as its sources have it: plain data is read, and of pictures and sounds only their existence is
// checked. A folder of a test can have its own data in place of some.
class SourceContent : public ContentContext {
 public:
  explicit SourceContent(std::filesystem::path ownData = {}) : ownData_(std::move(ownData)) {}

  std::shared_ptr<Asset> asset(const std::string& path, const Type& kind) override {
    const auto source = [&](const char* ending) {
      return std::filesystem::path("content") / (path.substr(0, path.find('|')) + ending);
    };
    if (&kind == &typeOf<DataAsset>()) {
      const std::filesystem::path own = ownData_ / (path + ".json");
      const bool isOwn = !ownData_.empty() && std::filesystem::exists(own);
      return std::make_shared<DataAsset>(parseJson(readFile(isOwn ? own : source(".json"))));
    }
    if (&kind == &typeOf<Sprite>() && std::filesystem::exists(source(".svg")))
      return std::make_shared<Sprite>(nullptr);
    const auto voice =
        std::filesystem::path("content") / path.substr(0, path.rfind('/')).append(".voice.json");
    if (&kind == &typeOf<AudioClip>() &&
        (std::filesystem::exists(source(".ogg")) || std::filesystem::exists(voice)))
      return std::make_shared<AudioClip>(ClipSamples{48000, {0}, {}});
    throw NotFoundError("there is no " + path);
  }
  std::shared_ptr<AllData> allData() {
    return AllData::read(parseJson(readFile("content/catalogue/AllData.all_data.json")), *this);
  }

 private:
  std::filesystem::path ownData_;
};

}  // namespace quav
