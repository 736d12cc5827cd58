#pragma once

#include <array>
#include <optional>
#include <vector>

#include "base/field_traits.h"

namespace quav {

enum class Ease {
  linear,
  sineIn,
  sineOut,
  sineInOut,
  quadIn,
  quadOut,
  quadInOut,
  cubicIn,
  cubicOut,
  cubicInOut,
  backIn,
  backOut,
  backInOut,  // goes a little too far first
  elasticIn,
  elasticOut,
  elasticInOut,  // swings like a spring
  bounceIn,
  bounceOut,
  bounceInOut,
};
constexpr auto enumNames(Ease) {
  return std::array{"linear",       "sineIn",    "sineOut",   "sineInOut",  "quadIn",
                    "quadOut",      "quadInOut", "cubicIn",   "cubicOut",   "cubicInOut",
                    "backIn",       "backOut",   "backInOut", "elasticIn",  "elasticOut",
                    "elasticInOut", "bounceIn",  "bounceOut", "bounceInOut"};
}

// How far a movement is at each moment of its time, both counted from 0 to 1. It may pass 1 on the way.
class Curve {
 public:
  // Between two keys the curve is straight, except where a slope is given.
  struct Key {
    double time = 0, value = 0;
    std::optional<double> slopeIn{}, slopeOut{};
  };

  Curve(Ease ease = Ease::linear) : ease_(ease) {}
  explicit Curve(std::vector<Key> keys);  // throws when there is none, or their times go back

  double at(double time) const;

 private:
  friend struct FieldTraits<Curve>;
  Ease ease_;
  std::vector<Key> keys_;  // used instead of the ease when there are any
};

// Written as the name of an ease, or as keys: [[0, 0], [0.3, 1.2], [1, 1]]. A key may go on with its two
// slopes.
template <>
struct FieldTraits<Curve> {
  static void read(Curve& curve, const Value& value, FieldContext& context);
  static Value write(const Curve& curve, FieldContext& context);
};

}  // namespace quav
