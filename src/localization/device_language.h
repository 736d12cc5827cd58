#pragma once

#include <array>
#include <string>
#include <string_view>

namespace quav {

// A language as devices number them.
enum class DeviceLanguage {
  Afrikaans,
  Arabic,
  Basque,
  Belarusian,
  Bulgarian,
  Catalan,
  Chinese,
  Czech,
  Danish,
  Dutch,
  English,
  Estonian,
  Faroese,
  Finnish,
  French,
  German,
  Greek,
  Hebrew,
  Hungarian,
  Icelandic,
  Indonesian,
  Italian,
  Japanese,
  Korean,
  Latvian,
  Lithuanian,
  Norwegian,
  Polish,
  Portuguese,
  Romanian,
  Russian,
  SerboCroatian,
  Slovak,
  Slovenian,
  Spanish,
  Swedish,
  Thai,
  Turkish,
  Ukrainian,
  Vietnamese,
  ChineseSimplified,
  ChineseTraditional,
  Hindi,
  Unknown
};
constexpr auto enumNames(DeviceLanguage) {
  return std::array{"Afrikaans",
                    "Arabic",
                    "Basque",
                    "Belarusian",
                    "Bulgarian",
                    "Catalan",
                    "Chinese",
                    "Czech",
                    "Danish",
                    "Dutch",
                    "English",
                    "Estonian",
                    "Faroese",
                    "Finnish",
                    "French",
                    "German",
                    "Greek",
                    "Hebrew",
                    "Hungarian",
                    "Icelandic",
                    "Indonesian",
                    "Italian",
                    "Japanese",
                    "Korean",
                    "Latvian",
                    "Lithuanian",
                    "Norwegian",
                    "Polish",
                    "Portuguese",
                    "Romanian",
                    "Russian",
                    "SerboCroatian",
                    "Slovak",
                    "Slovenian",
                    "Spanish",
                    "Swedish",
                    "Thai",
                    "Turkish",
                    "Ukrainian",
                    "Vietnamese",
                    "ChineseSimplified",
                    "ChineseTraditional",
                    "Hindi",
                    "Unknown"};
}

// Of what a system calls its locale, such as "de_AT".
DeviceLanguage languageOfLocale(std::string_view locale);
// Of the device that the game runs on; English where no engine runs.
DeviceLanguage deviceLanguage();

}  // namespace quav
