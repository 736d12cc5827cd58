#pragma once

#include <cstddef>
#include <span>
#include <string>
#include <vector>

#include "engine/graphics/picture.h"

namespace quav {

// Draws an SVG picture with so many pixels for each of its own units, or only the group of that id. Throws
// Error, which names the line where the picture is wrong if that is known.
Picture drawSvg(std::span<const std::byte> svg, float scale, const std::string& group = {});

// The ids of the drawing's groups, in order.
std::vector<std::string> groupsOf(std::span<const std::byte> svg);

}  // namespace quav
