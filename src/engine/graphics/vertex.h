#pragma once

#include <cstdint>

#include "engine/math.h"

namespace quav {

// A colour as it is stored in pictures and vertices, not multiplied by its opacity.
struct Color32 {
  std::uint8_t r, g, b, a;
  friend bool operator==(const Color32&, const Color32&) = default;
};

// Here, and only here, colours are clamped.
inline Color32 toColor32(const Color& color) {
  const auto byte = [](float channel) {
    const float positive = channel > 0 ? channel : 0;  // "not a number" is 0 too
    return static_cast<std::uint8_t>((positive < 1 ? positive : 1) * 255 + 0.5f);
  };
  return {byte(color.r), byte(color.g), byte(color.b), byte(color.a)};
}

struct Vertex {
  Vec3 position;
  Vec2 uv;  // from the lower left corner of the texture
  Color32 color;
};

}  // namespace quav
