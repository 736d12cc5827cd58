#pragma once

#include <array>

#include "base/type.h"
#include "engine/math.h"

namespace quav {

// How menus write about a catalogue entry, where it has a style of its own.
struct FontProperties {
  enum class ColorType { Solid, Gradient };

  static void describe(TypeBuilder<FontProperties>& type);

  bool useCustom = false;
  ColorType colorType = ColorType::Solid;
  Color solidColor, gradientColorTop, gradientColorBot;
  bool outline = false;
  Color outlineColor{0, 0, 0, 1};
};
constexpr auto enumNames(FontProperties::ColorType) { return std::array{"Solid", "Gradient"}; }

}  // namespace quav
