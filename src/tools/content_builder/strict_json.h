#pragma once

#include <cstddef>
#include <span>

#include "base/value.h"

namespace quav {

// The game's own reader forgives what a person who edits a file wants to know. This one throws FormatError,
// which names the line.
Value parseStrictJson(std::span<const std::byte> text);

}  // namespace quav
