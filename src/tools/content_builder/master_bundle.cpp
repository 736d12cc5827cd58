#include "tools/content_builder/master_bundle.h"

#include <algorithm>

#include "engine/assets/archive.h"
#include "engine/assets/bundle_writer.h"
#include "engine/assets/files.h"
#include "engine/assets/json_text.h"
#include "tools/content_builder/source_error.h"
#include "tools/content_builder/strict_json.h"

namespace quav {

void MasterBundle::Settings::describe(TypeBuilder<Settings>& type) {
  type.base<GlobalBundleData::BundleProperty>();
  type.fields<&Settings::preload>();
}

MasterBundle::MasterBundle(const std::filesystem::path& sources) : file_(sources / "delivery.json") {
  if (!std::filesystem::exists(file_)) return;
  const std::vector<std::byte> bytes = readFile(file_);
  text_.assign(reinterpret_cast<const char*>(bytes.data()), bytes.size());
  try {
    FieldContext plain;
    const Value settings = parseStrictJson(bytes);
    for (const auto& [key, value] : settings.table()) {
      if (key == "version")
        FieldTraits<std::uint32_t>::read(lookup_.version, value, plain);
      else if (key == "bundles")
        FieldTraits<decltype(settings_)>::read(settings_, value, plain);
      else
        throw NotFoundError("there is no setting " + key);
    }
  } catch (const std::exception& error) {
    throw SourceError(file_, text_, error);
  }
}

void MasterBundle::add(const std::string& folder, const std::string& file,
                       std::span<const std::byte> bundle) {
  const Settings* settings = settings_.find(folder);
  const auto index = static_cast<std::int32_t>(lookup_.bundleInfo.size());
  lookup_.bundleInfo.push_back({file, settings && settings->preload});
  if (settings) properties_.bundleProperties.add(file, *settings);

  const auto addAsset = [&](const Value& asset) {
    const std::string& path = asset.table().find("path")->text();
    // A sprite and a template of the same path are one entry: what asks for it knows which it wants.
    lookup_.GUIDS[path] = {path, path, index};
  };
  const Value content = parseJson(Archive({bundle.begin(), bundle.end()}).read("index.json"));
  for (const Value& asset : content.table().find("assets")->list()) {
    addAsset(asset);
    if (const Value* sprites = asset.table().find("sprites")) {
      for (const Value& sprite : sprites->list()) addAsset(sprite);
    }
  }
}

std::vector<std::byte> MasterBundle::write() const {
  for (const auto& [folder, settings] : settings_) {
    const auto isOfFolder = [&](const BundleInfo& bundle) { return bundle.bundleName == folder + ".bundle"; };
    if (std::ranges::any_of(lookup_.bundleInfo, isOfFolder)) continue;
    throw SourceError::atWord(file_, text_, folder, "there is no folder " + folder);
  }
  FieldContext plain;
  BundleWriter master("Assets");
  const auto add = [&](std::string_view path, const Value& record) {
    const std::string text = writeJson(record);
    const auto bytes = std::as_bytes(std::span(text));
    master.add(std::string(path), "data", {bytes.begin(), bytes.end()});
  };
  add(lookupDataPath, FieldTraits<GlobalLookupData>::write(lookup_, plain));
  add(bundleDataPath, FieldTraits<GlobalBundleData>::write(properties_, plain));
  return master.write();
}

}  // namespace quav
