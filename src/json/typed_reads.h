#pragma once

#include <optional>
#include <string>

#include "base/value.h"

namespace quav {

// What objects and arrays have in common when they read a member or an element.

inline std::optional<std::string> readString(const Value& value) {
  return value.isNull() ? std::nullopt : std::optional(value.text());
}

inline bool readBoolean(const Value& value) {
  if (value.isNull()) throw NullAccessError("a boolean was read where there is none");
  return value.boolean();
}

}  // namespace quav
