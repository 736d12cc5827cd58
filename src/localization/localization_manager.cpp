#include "localization/localization_manager.h"

#include <set>

#include "base/culture.h"
#include "base/log.h"
#include "engine/assets/assets.h"
#include "engine/engine.h"
#include "engine/platform/device.h"
#include "engine/platform/platform.h"
#include "engine/platform/preferences.h"
#include "foundation/singletons/per_engine.h"

namespace quav {
namespace {

// By the number of the language. Hindi has none.
constexpr std::string_view codes[] = {"af", "ar", "eu", "be", "bg", "ca", "zh", "cs", "da", "nl", "en",
                                      "et", "fo", "fi", "fr", "de", "el", "he", "hu", "is", "id", "it",
                                      "ja", "ko", "lv", "lt", "nb", "pl", "pt", "ro", "ru", "hr", "sk",
                                      "sl", "es", "sv", "th", "tr", "uk", "vi", "zh", "zh", "",   "UNKNOWN"};

struct Global {
  Global() {
    if (!Engine::exists()) return;
    load<MTFSourceString>();  // first, as the first source decides the language
    load<MTFSourceFont>();
    load<MTFSourceSprite>();
    load<MTFSourceTexture>();
    load<MTFSourceSceneObject>();
  }
  template <class T>
  void load() {
    Assets& assets = Engine::current().assets();
    const auto bundle = assets.bundle("texts");
    if (!bundle) return;
    MTFLocalizationManager::Sources sources;
    for (const std::string& path : bundle->paths()) {
      if (!bundle->contains(path, typeOf<T>())) continue;
      if (auto source = assets.find<T>(path)) sources.push_back(std::move(source));
    }
    manager.Load(MTFLocalizationManager::STARTUP_DATA_NAME, sources, false);
  }
  MTFLocalizationManager manager;
};

PerEngine<Global>& global() {
  static auto& global = *new PerEngine<Global>;
  return global;
}

constexpr const char* languageSetting = "language";

}  // namespace

MTFLocalizationManager& MTFLocalizationGlobal::Manager() { return global()->manager; }

void speakChosenLanguage() {
  Platform& platform = Engine::current().platform();
  const std::string code = platform.preferences().get(languageSetting, "").text();
  // A device that speaks it anyway also knows how people write numbers there.
  if (!code.empty() && languageOfLocale(code) != deviceLanguage()) platform.device().locale = code;
}

void chooseLanguage(const std::string& code) {
  Engine::current().platform().preferences().set(languageSetting, code);
  speakChosenLanguage();
  readTextsAgain();
  Culture::setCurrent(playersCulture());
}

void readTextsAgain() { *global() = Global(); }

std::string playersCulture() {
  const MTFLocalizationManager& manager = MTFLocalizationGlobal::Manager();
  if (manager.CurrentLanguage() != deviceLanguage()) return manager.CurrentLanguageString();
  std::string locale = Engine::current().platform().device().locale;
  std::ranges::replace(locale, '_', '-');
  return locale;
}

// Of several languages with one code the last counts: "zh" is traditional Chinese.
DeviceLanguage MTFLocalizationManager::GetLanguage(std::string_view code) {
  const auto found = std::find(std::rbegin(codes), std::rend(codes), code);
  if (code.empty() || found == std::rend(codes)) return DeviceLanguage::English;
  return static_cast<DeviceLanguage>(std::rend(codes) - found - 1);
}

std::string MTFLocalizationManager::GetLanguage(DeviceLanguage language) {
  const std::string_view code = codes[static_cast<std::size_t>(language)];
  return std::string(code.empty() ? "en" : code);
}

void MTFLocalizationManager::Load(std::string_view configuration, const Sources& sources, bool replace) {
  for (const auto& source : sources) {
    if (source) {
      source->addTo(*this, configuration, replace);
    } else {
      Log::error("Missing Source");
    }
  }
}

bool MTFLocalizationManager::CheckDuplicateSources(const Sources& sources) {
  return std::set(sources.begin(), sources.end()).size() == sources.size();
}

std::string MTFLocalizationManager::get(std::string_view key) const {
  const std::string* text = find<std::string>(key);
  return text ? *text : std::string(key);
}
std::string MTFLocalizationManager::getWithSource(std::string_view configuration,
                                                  std::string_view key) const {
  const std::string* text = tryGet<std::string>(configuration, key);
  return text ? *text : std::string(key);
}

}  // namespace quav
