#pragma once

#include <algorithm>
#include <cstdint>

namespace quav {

// Placed things keep their scale in one byte, in which 64 is 1.
constexpr float ScaleToFloat(std::uint8_t scale) { return static_cast<float>(scale) / 64; }
constexpr std::uint8_t FloatToScale(float scale) {
  const float steps = scale * 64;
  return steps > 0 ? static_cast<std::uint8_t>(std::min(steps, 255.0f)) : 0;  // no number is 0 too
}

}  // namespace quav
