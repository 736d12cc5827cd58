#pragma once

namespace quav {

// The colour of a monster's variant, and of the fragments that such variants are made of.
enum class ChromaticColor : int {
  Original = 0,
  Red = 1,
  Blue = 2,
  Green = 3,
  Purple = 4,
  Orange = 5,
  Yellow = 6,
  Rainbow = 99,
};

}  // namespace quav
