#pragma once

#include "localization/localization_manager.h"
#include "localization/placeholders.h"

namespace quav {

// The texts of the game, by key, in the player's language. Values for its placeholders go along:
// getString("LABEL_RANK", {{"{RANK}", rank}}).
struct VykLocalization {
  static std::string getString(std::string_view key) { return Localize_Get(key); }  // or the key itself
  static std::string getString(std::string_view key, Placeholders values) {
    return filled(getString(key), values);
  }
  static bool hasString(std::string_view key) {
    return MTFLocalizationGlobal::Manager().find<std::string>(key) != nullptr;
  }
  static std::string CurrentLanguage() { return MTFLocalizationGlobal::Manager().CurrentLanguageString(); }

  static std::string LookupLanguageName(DeviceLanguage language) {  // its code
    return MTFLocalizationManager::GetLanguage(language);
  }
  static DeviceLanguage ReverseLookupLanguageName(std::string_view code) {
    return MTFLocalizationManager::GetLanguage(code);
  }
};

}  // namespace quav
