#pragma once

#include <cstdint>

#include "base/numbers.h"

namespace quav {

// How many stacks of that capacity hold so many items.
constexpr std::int32_t stacks(std::int64_t count, std::int32_t capacity) {
  return cut32(guardedDivide(wrappingAdd(count, std::int64_t{capacity} - 1), std::int64_t{capacity}));
}

}  // namespace quav
