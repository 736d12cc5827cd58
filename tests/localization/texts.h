#pragma once

#include <filesystem>
#include <initializer_list>
#include <memory>
#include <string>
#include <utility>

#include "engine/assets/asset_kinds.h"
#include "engine/assets/files.h"
#include "localization/localization_manager.h"

namespace quav {

// Takes the place of the texts that it gave before.
inline void setTexts(std::initializer_list<std::pair<std::string, std::string>> texts) {
  const auto source = std::make_shared<MTFSourceString>();
  source->data.emplace_back(DeviceLanguage::English);
  for (const auto& [key, text] : texts) source->data.front().Add(key, text);
  MTFLocalizationGlobal::Manager().Load("test", {source}, true);
}

// Those of the game, as their sources have them.
inline MTFLocalizationManager::Sources contentTexts() {
  struct : ContentContext {
    std::shared_ptr<Asset> asset(const std::string&, const Type&) override { return nullptr; }
  } nothingElse;
  AssetKinds kinds;
  registerLocalizationKinds(kinds);
  MTFLocalizationManager::Sources sources;
  for (const auto& file : std::filesystem::directory_iterator("content/texts")) {
    const std::string path = file.path().filename().string();
    if (!path.ends_with(".texts.json")) continue;
    const auto bytes = readFile(file.path());
    const auto made = kinds.find("texts")->decode({path, bytes, Table(), nullptr, nothingElse});
    made->setPath(path);
    sources.push_back(std::dynamic_pointer_cast<MTFSourceString>(made));
  }
  return sources;
}

}  // namespace quav
