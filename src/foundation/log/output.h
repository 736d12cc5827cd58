#pragma once

#include <fmt/format.h>

#include <exception>
#include <string_view>

#include "base/log.h"
#include "foundation/log/tag_settings.h"

namespace quav {

// The log by subject. Every line has a tag, such as "KQ.VFS", which settings in the content can make quieter;
// "" is a line without one, labelled "Undefined".
class Output {
 public:
  static constexpr std::string_view DEFAULT_TAG = "Undefined";

  template <class... Args>
  static void Log(std::string_view tag, fmt::format_string<Args...> format, Args&&... args) {
    write(LogKind::log, TagSettings::Info, tag, format, fmt::make_format_args(args...));
  }
  template <class... Args>
  static void LogWarning(std::string_view tag, fmt::format_string<Args...> format, Args&&... args) {
    write(LogKind::warning, TagSettings::Warning, tag, format, fmt::make_format_args(args...));
  }
  template <class... Args>
  static void LogError(std::string_view tag, fmt::format_string<Args...> format, Args&&... args) {
    write(LogKind::error, TagSettings::Error, tag, format, fmt::make_format_args(args...));
  }
  // The text, if there is one, stands on a line above the exception's.
  static void LogException(std::string_view tag, const std::exception& exception, std::string_view text = {});
  // Only writes when the condition does not hold.
  template <class... Args>
  static void Assert(bool condition, std::string_view tag, fmt::format_string<Args...> format,
                     Args&&... args) {
    if (!condition) LogError(tag, format, std::forward<Args>(args)...);
  }

  // A line of a kind that is only known at run time.
  template <class... Args>
  static void LogFormat(std::string_view tag, LogKind kind, fmt::format_string<Args...> format,
                        Args&&... args) {
    write(kind, levelOf(kind), tag, format, fmt::make_format_args(args...));
  }

  // Until settings are loaded every line is written. "TaggedLogger_User" goes before "TaggedLogger_Default".
  static void LoadTagSettings();
  static const TagSettings& Settings();
  static void SetSettings(TagSettings settings);

 private:
  static TagSettings::Level levelOf(LogKind kind);
  static void write(LogKind kind, TagSettings::Level level, std::string_view tag, fmt::string_view format,
                    fmt::format_args args);
};

}  // namespace quav
