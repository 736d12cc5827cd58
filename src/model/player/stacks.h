#pragma once

#include <cstdint>

#include "base/numbers.h"

namespace quav {

// How many stacks of that capacity hold so many items.
constexpr std::int32_t calcStackCount(std::int64_t count, std::int32_t capacity) {
  return cut32(guardedDivide(wrappingAdd(count, std::int64_t{capacity} - 1), std::int64_t{capacity}));
}
// How many more stacks hold count2 than hold count1.
constexpr std::int32_t calcIncreasedStackCount(std::int64_t count1, std::int64_t count2,
                                               std::int32_t capacity) {
  return wrappingSubtract(calcStackCount(count2, capacity), calcStackCount(count1, capacity));
}
// How many more fit into the last stack.
constexpr std::int32_t calcLastStackRemainingSpace(std::int64_t count, std::int32_t capacity) {
  return cut32(wrappingSubtract(std::int64_t{calcStackCount(count, capacity)} * capacity, count));
}

}  // namespace quav
