#pragma once

#include "model/player/entities/world_entity.h"

namespace quav {

class Decoration final : public WorldEntity {
 public:
  using WorldEntity::WorldEntity;

  std::uint8_t scale = 0;  // not saved
};

}  // namespace quav
