#include "json/json_number.h"

#include <utility>

#include "base/numbers.h"

namespace quav {

std::int32_t JsonNumber::intValue() const {
  const std::int64_t number = longValue();
  if (!std::in_range<std::int32_t>(number)) throw OverflowError("the number does not fit 32 bits");
  return static_cast<std::int32_t>(number);
}

std::int64_t JsonNumber::longValue() const {
  switch (obj.kind()) {
    case Value::Kind::null:
      return 0;
    case Value::Kind::boolean:
      return obj.boolean();
    case Value::Kind::text:
      return parseNumber<std::int64_t>(obj.text(), NumberStyle::integer);
    case Value::Kind::float32:
    case Value::Kind::float64: {
      const double rounded = roundHalfEven(obj.number());
      constexpr double end = 0x1p63;
      if (!(rounded >= -end && rounded < end)) throw OverflowError("the number does not fit 64 bits");
      return truncateTo<std::int64_t>(rounded);
    }
    default:
      return obj.integer();
  }
}

double JsonNumber::doubleValue() const {
  switch (obj.kind()) {
    case Value::Kind::null:
      return 0;
    case Value::Kind::boolean:
      return obj.boolean();
    case Value::Kind::text:
      return parseNumber<double>(obj.text(), NumberStyle::real);
    default:
      return obj.number();
  }
}

}  // namespace quav
