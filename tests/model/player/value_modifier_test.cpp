#include "model/player/entities/value_modifier.h"

namespace quav {
namespace {

using enum ValueModifier::Operator;

TEST(ValueModifier, LayersApplyOneAfterAnother) {
  const IntegerDecimal half(5, 1), quarter(25, 2);
  struct Case {
    std::vector<ValueModifier> modifiers;
    IntegerDecimal result;
  };
  const Case cases[] = {
      {{}, 100},
      {{{20, AdditiveAddition, 0}}, 120},
      {{{half, AdditiveMultiplication, 0}, {quarter, AdditiveMultiplication, 0}}, 175},
      {{{half, AdditiveMultiplication, 0}, {quarter, AdditiveMultiplication, 1}}, IntegerDecimal(1875, 1)},
      {{{half, MultiplicativeMultiplication, 0}, {quarter, MultiplicativeMultiplication, 0}},
       IntegerDecimal(1875, 1)},
      {{{IntegerDecimal(-25, 2), MultiplicativeMultiplication, 1},
        {half, AdditiveMultiplication, 0},
        {20, AdditiveAddition, 0}},
       135},
      {{{IntegerDecimal(-15, 1), AdditiveMultiplication, 0}}, 0},  // never below 0
      {{{half, static_cast<ValueModifier::Operator>(9), 0}}, 100},
  };
  for (const Case& one : cases) EXPECT_EQ(ValueModifier::Modify(one.modifiers, 100), one.result);
}

}  // namespace
}  // namespace quav
