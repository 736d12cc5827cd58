#include "localization/device_language.h"

#include "engine/engine.h"
#include "engine/platform/device.h"
#include "engine/platform/platform.h"
#include "localization/localization_manager.h"

namespace quav {

DeviceLanguage languageOfLocale(std::string_view locale) {
  const std::string_view code = locale.substr(0, locale.find_first_of("_-"));
  const auto names = [&](auto... parts) { return ((locale.find(parts) != std::string_view::npos) || ...); };
  if (code == "zh") {
    return names("Hans", "CN", "SG")         ? DeviceLanguage::ChineseSimplified
           : names("Hant", "TW", "HK", "MO") ? DeviceLanguage::ChineseTraditional
                                             : DeviceLanguage::Chinese;
  }
  if (code == "hi") return DeviceLanguage::Hindi;
  if (code == "no" || code == "nn") return DeviceLanguage::Norwegian;
  if (code == "sr" || code == "bs") return DeviceLanguage::SerboCroatian;
  const DeviceLanguage language = MTFLocalizationManager::GetLanguage(code);
  return language == DeviceLanguage::English && code != "en" ? DeviceLanguage::Unknown : language;
}

DeviceLanguage deviceLanguage() {
  if (!Engine::exists()) return DeviceLanguage::English;
  return languageOfLocale(Engine::current().platform().device().locale);
}

}  // namespace quav
