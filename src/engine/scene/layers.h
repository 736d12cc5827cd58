#pragma once

#include <array>
#include <string>
#include <string_view>

#include "base/error.h"

namespace quav {

// The layers that objects stand on, by number. Cameras and ray casts choose by them.
constexpr std::array<std::string_view, 6> layerNames{"Default",  "UI",           "HUD",
                                                     "Dragging", "GameEntities", "Camera Mesh"};

constexpr int layerNamed(std::string_view name) {
  for (std::size_t i = 0; i < layerNames.size(); ++i) {
    if (layerNames[i] == name) return static_cast<int>(i);
  }
  throw NotFoundError("there is no layer " + std::string(name));
}

// The set of one layer, to be joined with others by "|".
constexpr unsigned layerMask(std::string_view name) { return 1u << layerNamed(name); }
constexpr unsigned allLayers = ~0u;

}  // namespace quav
