#pragma once

#include <cstddef>
#include <span>

#include "engine/graphics/picture.h"

namespace quav {

// Draws an SVG picture with so many pixels for each of its own units. Throws Error, which names the line
// where the picture is wrong if that is known.
Picture drawSvg(std::span<const std::byte> svg, float scale);

}  // namespace quav
