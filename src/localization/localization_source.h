#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/ordered_map.h"
#include "engine/assets/asset.h"
#include "localization/device_language.h"

namespace quav {

class AssetKinds;
class Font;
class MTFLocalizationManager;
class Sprite;
class Template;
class Texture;

// Values of one kind by localization key, in several languages.
class MTFSourceBase : public Asset {
 public:
  virtual std::vector<std::string> Keys() const = 0;
  virtual std::vector<DeviceLanguage> Languages() const = 0;
  virtual void addTo(MTFLocalizationManager& manager, std::string_view configuration, bool replace) const = 0;
};

template <class T>
class MTFSource : public MTFSourceBase {
 public:
  // All that it holds for one language.
  virtual std::vector<std::pair<std::string, T>> valuesIn(DeviceLanguage language) const = 0;
  virtual const T* tryGet(DeviceLanguage language, std::string_view id) const = 0;  // or none
  void addTo(MTFLocalizationManager& manager, std::string_view configuration, bool replace) const override;
};

// The texts of one language.
class MTFSourceStringLanguage {
 public:
  explicit MTFSourceStringLanguage(DeviceLanguage language = DeviceLanguage::English) : language(language) {}

  // Keys count as equal when their hashes are. Of two such the first stays.
  void Add(std::string id, std::string content);
  const std::string* find(std::string_view id) const;
  static std::int32_t getHash(std::string_view id);

  struct Entry {
    std::string ID, Content;
  };
  OrderedMap<std::int32_t, Entry> entries;
  DeviceLanguage language;
};

// As content, `name.texts.json`, by the codes of the languages:
//
//   { "BOMBU": { "en": "Bombu", "de": "Bombu" } }
class MTFSourceString final : public MTFSource<std::string> {
 public:
  std::vector<std::string> Keys() const override;  // in the order of the player's dictionary
  std::vector<DeviceLanguage> Languages() const override;
  std::vector<std::pair<std::string, std::string>> valuesIn(DeviceLanguage language) const override;
  const std::string* tryGet(DeviceLanguage language, std::string_view id) const override;
  std::string get(DeviceLanguage language, std::string_view id) const;  // the key itself when it has no text
  // The one table of that language, or none; throws ArgumentError when there are more.
  const MTFSourceStringLanguage* getLanguage(DeviceLanguage language) const;

  std::vector<MTFSourceStringLanguage> data;
};

// Fonts, pictures and objects that differ between languages. As content, `name.localized_sprites.json` and so
// on:
//
//   { "LOGO": { "English": "ui/logo", "Japanese": "ui/logo_japanese" } }
template <class T>
class MTFSourceAsset final : public MTFSource<std::shared_ptr<T>> {
 public:
  std::vector<std::string> Keys() const override;
  std::vector<DeviceLanguage> Languages() const override;
  std::vector<std::pair<std::string, std::shared_ptr<T>>> valuesIn(DeviceLanguage language) const override;
  const std::shared_ptr<T>* tryGet(DeviceLanguage language, std::string_view id) const override;

  OrderedMap<std::string, OrderedMap<DeviceLanguage, std::shared_ptr<T>>> lookups;
};
using MTFSourceFont = MTFSourceAsset<Font>;
using MTFSourceSprite = MTFSourceAsset<Sprite>;
using MTFSourceTexture = MTFSourceAsset<Texture>;
using MTFSourceSceneObject = MTFSourceAsset<Template>;

void registerLocalizationKinds(AssetKinds& kinds);

}  // namespace quav
