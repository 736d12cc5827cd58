#pragma once

#include <span>

#include "model/player/integer_decimal.h"

namespace quav {

// One change to an exact number. Layers apply one after another; within a layer the order means nothing.
class ValueModifier {
 public:
  enum class Operator : std::uint8_t {
    AdditiveAddition = 0,              // adds the amount
    AdditiveMultiplication = 1,        // adds so large a part of the value; parts are summed first
    MultiplicativeMultiplication = 2,  // the same, each on top of the other
  };

  ValueModifier() = default;
  ValueModifier(IntegerDecimal modifier, Operator op, std::uint8_t layer)
      : modifier(modifier), op(op), layer(layer) {}
  void jsonKeys(JsonKeys& json);
  JsonObjectBuilder toJsonObjectBuilder() const { return recordBuilder(*this); }

  // This one alone, which multiplies by the plain amount.
  IntegerDecimal Modify(const IntegerDecimal& value) const;
  static IntegerDecimal Modify(std::span<const ValueModifier> modifiers, IntegerDecimal value);

  IntegerDecimal modifier;
  Operator op = Operator::AdditiveAddition;
  std::uint8_t layer = 0;
};

}  // namespace quav
