#include "model/player/entities/value_modifier.h"

#include <map>

namespace quav {
namespace {

struct Changes {
  IntegerDecimal addition{0}, parts{0}, factor{1};
};

}  // namespace

void ValueModifier::jsonKeys(JsonKeys& json) {
  json.key("modifier", modifier, {});
  json.key("operator", op, Operator::AdditiveAddition);
  json.key("layer", layer, 0);
}

IntegerDecimal ValueModifier::Modify(const IntegerDecimal& value) const {
  switch (op) {
    case Operator::AdditiveAddition:
      return value.Add(modifier);
    case Operator::AdditiveMultiplication:
    case Operator::MultiplicativeMultiplication:
      return value.Multiply(modifier);
  }
  return value;
}

IntegerDecimal ValueModifier::Modify(std::span<const ValueModifier> modifiers, IntegerDecimal value) {
  std::map<std::uint8_t, Changes> layers;
  for (const ValueModifier& one : modifiers) {
    Changes& layer = layers[one.layer];
    switch (one.op) {
      case Operator::AdditiveAddition:
        layer.addition = layer.addition.Add(one.modifier);
        break;
      case Operator::AdditiveMultiplication:
        layer.parts = layer.parts.Add(one.modifier);
        break;
      case Operator::MultiplicativeMultiplication:
        layer.factor = layer.factor.Multiply(one.modifier.AddOneReturnPositive());
        break;
    }
  }
  for (const auto& [number, layer] : layers) {
    value = value.Add(layer.addition).Multiply(layer.parts.AddOneReturnPositive()).Multiply(layer.factor);
  }
  return value;
}

}  // namespace quav
