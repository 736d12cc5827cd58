#pragma once

#include <cstdint>
#include <vector>

#include "engine/assets/asset.h"

namespace quav {

struct Position {
  std::int32_t x = 0;
  std::int32_t y = 0;
};

// Tiles of a grid that a fog hides until the player has a level.
class FogPatchStatic : public Asset {
 public:
  std::uint8_t level = 0;
  std::vector<Position> tiles;
};

}  // namespace quav
