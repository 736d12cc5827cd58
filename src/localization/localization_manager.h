#pragma once

#include <cstddef>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

#include "base/containers.h"
#include "localization/localization_source.h"

namespace quav {

// Everything that is looked up by a localization key, in the one language that the game has chosen: that of
// the device if the first source offers it, else English.
//
// Sources are added under the name of a configuration. Configurations are asked in the order in which they
// came, and inside one the source added last comes first.
class MTFLocalizationManager {
 public:
  using Sources = std::vector<std::shared_ptr<const MTFSourceBase>>;
  static constexpr std::string_view STARTUP_DATA_NAME = "start";

  static DeviceLanguage GetLanguage(std::string_view code);  // English for a code that nobody knows
  static std::string GetLanguage(DeviceLanguage language);   // "en" for a language without a code

  // What the sources hold now is copied. With `replace` each one takes the place of all values of its kind
  // under that name.
  void Load(std::string_view configuration, const Sources& sources, bool replace);
  template <class T>
  void addSource(std::string_view configuration, const MTFSource<T>& source, bool replace);
  // With all its values of that kind. The next new configuration is asked in its turn.
  template <class T>
  void removeConfiguration(std::string_view configuration);
  static bool CheckDuplicateSources(const Sources& sources);  // true when none is there twice

  DeviceLanguage CurrentLanguage() const { return currentLanguage_; }
  std::string CurrentLanguageString() const { return GetLanguage(currentLanguage_); }

  // None when nothing has that key.
  template <class T>
  const T* find(std::string_view key) const;
  // The text, or the key itself.
  std::string get(std::string_view key) const;
  // The same from one configuration alone.
  template <class T>
  const T* tryGet(std::string_view configuration, std::string_view key) const;
  std::string getWithSource(std::string_view configuration, std::string_view key) const;

 private:
  template <class T>
  struct Configuration {
    std::optional<std::string> name;  // none once it is removed
    std::vector<OrderedMap<std::string, T>> snapshots;

    const T* find(std::string_view key) const;
  };
  template <class T>
  struct Configurations {
    std::vector<Configuration<T>> all;
    std::vector<std::size_t> free;  // the places of those removed; the last one is taken first
  };
  static auto isCalled(std::string_view name) {
    return [name](const auto& configuration) { return configuration.name == name; };
  }

  std::tuple<Configurations<std::string>, Configurations<std::shared_ptr<Font>>,
             Configurations<std::shared_ptr<Sprite>>, Configurations<std::shared_ptr<Texture>>,
             Configurations<std::shared_ptr<Template>>>
      values_;
  DeviceLanguage currentLanguage_ = DeviceLanguage::Unknown;
};

// The one manager of the game. It starts with all texts of the content's folder "texts".
struct MTFLocalizationGlobal {
  static MTFLocalizationManager& Manager();
};

// The player's choice of a language, by its code, goes before that of the device, in later runs too. What is
// shown already stays as it is: a choice is best followed by a game reset.
void chooseLanguage(const std::string& code);
void speakChosenLanguage();  // when the program starts

// Once the bundle "texts" is another one, because the content server had newer ones.
void readTextsAgain();

// How the player writes numbers and dates: as the device says, if that speaks the language of the texts.
std::string playersCulture();

inline std::string Localize_Get(std::string_view key) { return MTFLocalizationGlobal::Manager().get(key); }
inline std::string Localize_GetWithSource(std::string_view key, std::string_view configuration) {
  return MTFLocalizationGlobal::Manager().getWithSource(configuration, key);
}
template <class T>
std::shared_ptr<T> Localize_Get(std::string_view key) {
  const auto* found = MTFLocalizationGlobal::Manager().find<std::shared_ptr<T>>(key);
  return found ? *found : nullptr;
}

// --------------------------------------------------------------------------------------------------------------

template <class T>
void MTFLocalizationManager::addSource(std::string_view configuration, const MTFSource<T>& source,
                                       bool replace) {
  if (currentLanguage_ == DeviceLanguage::Unknown) {
    const auto offered = source.Languages();
    const bool isOffered = contains(offered, deviceLanguage());
    currentLanguage_ = isOffered ? deviceLanguage() : DeviceLanguage::English;
  }
  auto& [all, free] = std::get<Configurations<T>>(values_);
  auto place = std::ranges::find_if(all, isCalled(configuration));
  if (place == all.end()) {
    if (free.empty()) {
      free.push_back(all.size());
      all.emplace_back();
    }
    place = all.begin() + static_cast<std::ptrdiff_t>(free.back());
    free.pop_back();
    place->name = configuration;
  }
  if (replace) place->snapshots.clear();
  auto& snapshot = place->snapshots.emplace_back();
  for (auto& [key, value] : source.valuesIn(currentLanguage_)) snapshot[key] = std::move(value);
}

template <class T>
void MTFLocalizationManager::removeConfiguration(std::string_view configuration) {
  auto& [all, free] = std::get<Configurations<T>>(values_);
  const auto place = std::ranges::find_if(all, isCalled(configuration));
  if (place == all.end()) return;
  *place = {};
  free.push_back(static_cast<std::size_t>(place - all.begin()));
}

template <class T>
const T* MTFLocalizationManager::Configuration<T>::find(std::string_view key) const {
  for (auto snapshot = snapshots.rbegin(); snapshot != snapshots.rend(); ++snapshot) {
    if (const T* found = snapshot->find(key)) return found;
  }
  return nullptr;
}

template <class T>
const T* MTFLocalizationManager::find(std::string_view key) const {
  for (const auto& configuration : std::get<Configurations<T>>(values_).all) {
    if (const T* found = configuration.find(key)) return found;
  }
  return nullptr;
}

template <class T>
const T* MTFLocalizationManager::tryGet(std::string_view configuration, std::string_view key) const {
  const auto& all = std::get<Configurations<T>>(values_).all;
  const auto found = std::ranges::find_if(all, isCalled(configuration));
  return found == all.end() ? nullptr : found->find(key);
}

template <class T>
void MTFSource<T>::addTo(MTFLocalizationManager& manager, std::string_view configuration,
                         bool replace) const {
  manager.addSource(configuration, *this, replace);
}

}  // namespace quav
