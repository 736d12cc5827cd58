#pragma once

#include "localization/localization_manager.h"

namespace quav {

// The texts of the game, by key, in the player's language. Placeholders such as "{COST}" stay for the caller
// to fill in.
struct VykLocalization {
  static std::string getString(std::string_view key) { return Localize_Get(key); }  // or the key itself
  static bool hasString(std::string_view key) {
    return MTFLocalizationGlobal::Manager().find<std::string>(key) != nullptr;
  }
  static std::string CurrentLanguage() { return MTFLocalizationGlobal::Manager().CurrentLanguageString(); }
};

}  // namespace quav
