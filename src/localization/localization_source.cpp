#include "localization/localization_source.h"

#include <algorithm>

#include "base/culture.h"
#include "base/text.h"
#include "engine/assets/asset_kinds.h"
#include "engine/graphics/sprite.h"
#include "engine/scene/template.h"
#include "engine/text/font.h"
#include "localization/localization_manager.h"

namespace quav {

// --- texts

// Part of stored tables, so it has to stay as it is.
std::int32_t MTFSourceStringLanguage::getHash(std::string_view id) {
  std::uint32_t sums[] = {5381, 5381};
  const std::u16string units = toUtf16(id.substr(0, id.find('\0')));
  for (std::size_t i = 0; i < units.size(); ++i) sums[i % 2] = sums[i % 2] * 33 ^ units[i];
  return static_cast<std::int32_t>(sums[0] + sums[1] * 1566083941);
}

void MTFSourceStringLanguage::Add(std::string id, std::string content) {
  const std::int32_t hash = getHash(id);
  if (!entries.contains(hash)) entries.add(hash, {std::move(id), std::move(content)});
}

const std::string* MTFSourceStringLanguage::find(std::string_view id) const {
  const Entry* entry = entries.find(getHash(id));
  return entry ? &entry->Content : nullptr;
}

std::vector<std::string> MTFSourceString::Keys() const {
  std::vector<std::string> keys;
  for (const auto& table : data) {
    for (const auto& [hash, entry] : table.entries) keys.push_back(entry.ID);
  }
  std::ranges::sort(keys);
  const auto repeated = std::ranges::unique(keys);
  keys.erase(repeated.begin(), repeated.end());
  std::ranges::stable_sort(keys,
                           [](const auto& a, const auto& b) { return Culture::current().compare(a, b) < 0; });
  return keys;
}

std::vector<DeviceLanguage> MTFSourceString::Languages() const {
  std::vector<DeviceLanguage> languages;
  for (const auto& table : data) languages.push_back(table.language);
  return languages;
}

std::vector<std::pair<std::string, std::string>> MTFSourceString::valuesIn(DeviceLanguage language) const {
  std::vector<std::pair<std::string, std::string>> values;
  for (const auto& table : data) {
    if (table.language != language) continue;
    for (const auto& [hash, entry] : table.entries) values.emplace_back(entry.ID, entry.Content);
  }
  return values;
}

const std::string* MTFSourceString::tryGet(DeviceLanguage language, std::string_view id) const {
  for (const auto& table : data) {
    const std::string* text = table.language == language ? table.find(id) : nullptr;
    if (text) return text;
  }
  return nullptr;
}
std::string MTFSourceString::get(DeviceLanguage language, std::string_view id) const {
  const std::string* text = tryGet(language, id);
  return text ? *text : std::string(id);
}

const MTFSourceStringLanguage* MTFSourceString::getLanguage(DeviceLanguage language) const {
  const auto isOne = [language](const auto& table) { return table.language == language; };
  const auto found = std::ranges::find_if(data, isOne);
  if (found == data.end()) return nullptr;
  if (std::any_of(found + 1, data.end(), isOne)) throw ArgumentError("a language has several tables");
  return &*found;
}

// --- assets

template <class T>
std::vector<std::string> MTFSourceAsset<T>::Keys() const {
  std::vector<std::string> keys;
  for (const auto& [key, values] : lookups) keys.push_back(key);
  return keys;
}

template <class T>
std::vector<DeviceLanguage> MTFSourceAsset<T>::Languages() const {
  std::vector<DeviceLanguage> languages;
  for (const auto& [key, values] : lookups) {
    for (const auto& [language, value] : values) languages.push_back(language);
  }
  return languages;
}

template <class T>
std::vector<std::pair<std::string, std::shared_ptr<T>>> MTFSourceAsset<T>::valuesIn(
    DeviceLanguage language) const {
  std::vector<std::pair<std::string, std::shared_ptr<T>>> found;
  for (const auto& [key, values] : lookups) {
    if (const auto* value = values.find(language)) found.emplace_back(key, *value);
  }
  return found;
}

template <class T>
const std::shared_ptr<T>* MTFSourceAsset<T>::tryGet(DeviceLanguage language, std::string_view id) const {
  const auto* values = lookups.find(id);
  return values ? values->find(language) : nullptr;
}

template class MTFSourceAsset<Font>;
template class MTFSourceAsset<Sprite>;
template class MTFSourceAsset<Texture>;
template class MTFSourceAsset<Template>;

// --- content

namespace {

std::shared_ptr<MTFSourceString> readTexts(const Value& data, const AssetSource&) {
  OrderedMap<std::string, MTFSourceStringLanguage> tables;
  for (const auto& [key, texts] : data.table()) {
    for (const auto& [code, text] : texts.table()) {
      MTFSourceStringLanguage& table = tables[code];
      table.language = MTFLocalizationManager::GetLanguage(code);
      table.Add(key, text.text());
    }
  }
  auto source = std::make_shared<MTFSourceString>();
  for (auto& [code, table] : tables) source->data.push_back(std::move(table));
  return source;
}

template <class T>
void addAssetKind(AssetKinds& kinds, std::string name) {
  const auto read = [](const Value& data, const AssetSource& source) {
    auto made = std::make_shared<MTFSourceAsset<T>>();
    for (const auto& [key, values] : data.table()) {
      for (const auto& [language, asset] : values.table()) {
        DeviceLanguage number{};
        FieldTraits<DeviceLanguage>::read(number, language, source.content);
        FieldTraits<std::shared_ptr<T>>::read(made->lookups[key][number], asset, source.content);
      }
    }
    return made;
  };
  kinds.addJson<MTFSourceAsset<T>>(std::move(name), read, AssetKind::Thread::main);  // it names other assets
}

}  // namespace

void registerLocalizationKinds(AssetKinds& kinds) {
  kinds.addJson<MTFSourceString>("texts", readTexts);
  addAssetKind<Font>(kinds, "localized_fonts");
  addAssetKind<Sprite>(kinds, "localized_sprites");
  addAssetKind<Texture>(kinds, "localized_textures");
  addAssetKind<Template>(kinds, "localized_objects");
}

}  // namespace quav
