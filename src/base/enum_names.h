#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <optional>
#include <string_view>
#include <type_traits>

namespace quav {

// Data, servers and logs know an enumeration by the names that stand beside it, by value, from 0:
//   constexpr auto enumNames(Side) { return std::array{"left", "right"}; }
// These find them by argument-dependent look-up.

// Throws when the value has no name.
template <class T>
  requires std::is_enum_v<T>
constexpr const char* nameOf(T value) {
  return enumNames(value).at(static_cast<std::size_t>(value));
}

// None when there is no such name.
template <class T>
  requires std::is_enum_v<T>
constexpr std::optional<T> valueNamed(std::string_view name) {
  const auto names = enumNames(T{});
  const auto found = std::ranges::find(names, name);
  return found == names.end() ? std::nullopt : std::optional(static_cast<T>(found - names.begin()));
}

}  // namespace quav
