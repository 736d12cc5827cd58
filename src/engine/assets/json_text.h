#pragma once

#include <cstddef>
#include <span>
#include <string>

#include "base/value.h"

namespace quav {

// JSON for files that must be whole: both throw FormatError where the serializer only gives none.
Value parseJson(std::span<const std::byte> text);
std::string writeJson(const Value& value);

}  // namespace quav
