#pragma once

#include <array>
#include <span>
#include <string>
#include <string_view>

#include "base/culture.h"
#include "base/value.h"

namespace quav {

// Fills "{0}" and "{1:00}" with the arguments of those numbers. Templates come from translators and servers,
// so nothing in one can fail: a part that makes no sense stays as it is. "{{" and "}}" give single braces.
// Patterns for numbers: "00" (at least two digits), "0.0" (one decimal), "#,##0" and "n0" (groups), "n2".
std::string formatValues(std::string_view pattern, std::span<const Value> arguments,
                         const Culture& culture = Culture::current());

template <class... Args>
std::string formatText(std::string_view pattern, const Args&... arguments) {
  return formatValues(pattern, std::array<Value, sizeof...(Args)>{Value(arguments)...});
}

}  // namespace quav
