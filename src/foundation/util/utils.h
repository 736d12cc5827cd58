#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/enum_names.h"
#include "engine/math.h"

namespace quav {

// Small tools that everybody needs.
struct Utils {
  // Both ends may come out, half as often as what lies between. Never for the rules, which have their own
  // generator.
  static std::int32_t RandomInt(std::int32_t min, std::int32_t max);
  // One of several files that differ in the number at their end.
  static std::string RandomFile(std::string_view base, std::int32_t min, std::int32_t max);

  static std::string FormatTimeHours(std::int64_t seconds);      // "00:05:09", "1d 01:01:01"
  static std::string FormatTimePXNFormat(std::int64_t seconds);  // "0h 5m 9s", "1d 1h 1m"

  static std::string ToBase64(std::span<const std::byte> bytes);
  static std::string ToBase64(std::string_view text) { return ToBase64(std::as_bytes(std::span(text))); }
  // White space does not matter; anything else that does not belong there throws FormatError.
  static std::vector<std::byte> ToBytesFromBase64(std::string_view text);
  static std::string ToStringFromBase64(std::string_view text);

  // Where the ray from the middle through that point leaves the rectangle.
  static Vec2 IntersectionWithRayFromCenter(const Rect& rect, Vec2 pointOnRay);

  static std::string_view StripExtension(std::string_view filename);  // what stands before the last "."

  // --- folders, ending with "/"; empty when the program runs without any
  static std::string GetResourceDir();  // what comes with the game
  // That of `file` in the folder for saves, or in the one that older versions used. Makes the folders before
  // its last "/" when asked, and throws Error when that fails.
  static std::string GetSavePath(std::string_view file, bool createDirs, bool legacy);

  // --- enumerations that have enumNames, as those have that content can name
  template <class T>
  static T GetEnumFromString(std::string_view name, T defaultValue = T{}) {
    return valueNamed<T>(name).value_or(defaultValue);
  }
  template <class T>
  static T GetEnumFromInt(std::int32_t value, T defaultValue) {
    return value >= 0 && value < std::ssize(enumNames(T{})) ? static_cast<T>(value) : defaultValue;
  }
  template <class T>
  static T GetFirstEnum() {
    static_assert(!enumNames(T{}).empty());
    return T{};
  }
};

}  // namespace quav
