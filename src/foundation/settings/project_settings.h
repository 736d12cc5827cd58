#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "base/ordered_map.h"
#include "engine/assets/asset.h"
#include "foundation/reflection/full_name.h"

namespace quav {

// Settings by name, each read with the value that counts when it is not set. What is set while the game runs
// lasts until it ends. Values of different types do not meet, even under the same name.
class ProjectSettings {
 public:
  static void describe(TypeBuilder<ProjectSettings>& type);

  // The content's "settings/NAME", or an empty one; everybody gets the same.
  static ProjectSettings& GetInstance(const std::string& name);
  static ProjectSettings& UserSettings() { return GetInstance("ProjectUserSettings"); }
  static ProjectSettings& GlobalSettings() { return GetInstance("ProjectGlobalSettings"); }

  // T is bool, std::string, std::int32_t, float or std::shared_ptr<Asset>.
  template <class T>
  bool hasSetting(std::string_view key) const {
    return values<T>(*this).contains(key);
  }
  template <class T>
  T getSetting(std::string_view key, T defaultValue) const {
    const T* found = values<T>(*this).find(key);
    return found ? *found : defaultValue;
  }
  std::string getSetting(std::string_view key, const char* defaultValue) const {
    return getSetting(key, std::string(defaultValue));
  }
  template <class T>
  void setSetting(std::string_view key, T value) {
    values<T>(*this)[key] = std::move(value);
  }
  void setSetting(std::string_view key, const char* value) { setSetting(key, std::string(value)); }

 private:
  template <class T>
  static auto& values(auto& self) {
    if constexpr (std::is_same_v<T, bool>)
      return self.boolValues;
    else if constexpr (std::is_same_v<T, std::string>)
      return self.stringValues;
    else if constexpr (std::is_same_v<T, std::int32_t>)
      return self.intValues;
    else if constexpr (std::is_same_v<T, float>)
      return self.floatValues;
    else {
      static_assert(std::is_same_v<T, std::shared_ptr<Asset>>, "there are no settings of this type");
      return self.objectValues;
    }
  }

  OrderedMap<std::string, bool> boolValues;
  OrderedMap<std::string, std::string> stringValues;
  OrderedMap<std::string, std::int32_t> intValues;
  OrderedMap<std::string, float> floatValues;
  OrderedMap<std::string, std::shared_ptr<Asset>> objectValues;
};

// Settings that belong to a class, whose name theirs begin with: "quav.Toolbar_width".
struct ProjectSettingsExtensions {
  // Made once, and kept.
  template <class TContainer>
  static const std::string& GetCachedKey(std::string_view key) {
    static auto& cached = *new std::map<std::string, std::string, std::less<>>;
    const auto found = cached.find(key);
    if (found != cached.end()) return found->second;
    return cached.emplace(key, fullNameOf(typeOf<TContainer>()) + "_" + std::string(key)).first->second;
  }
  template <class TValue, class TContainer>
  static TValue GetSetting(const ProjectSettings& settings, std::string_view key, TValue defaultValue) {
    return settings.getSetting<TValue>(GetCachedKey<TContainer>(key), std::move(defaultValue));
  }
  template <class TValue, class TContainer>
  static void SetSetting(ProjectSettings& settings, std::string_view key, TValue value) {
    settings.setSetting<TValue>(GetCachedKey<TContainer>(key), std::move(value));
  }
};

}  // namespace quav
