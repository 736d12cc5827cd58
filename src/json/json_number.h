#pragma once

#include <cstdint>

#include "base/value.h"

namespace quav {

// A value that is wanted as a number. Nothing is 0, booleans are 0 and 1, and texts are read: one that is no
// number throws FormatError. Tables and lists throw CastError.
class JsonNumber {
 public:
  explicit JsonNumber(Value value) : obj(std::move(value)) {}

  // Fractions are rounded, halves to the even neighbour. Throws OverflowError when the number does not fit.
  std::int32_t intValue() const;
  std::int64_t longValue() const;
  double doubleValue() const;

 private:
  Value obj;
};

}  // namespace quav
