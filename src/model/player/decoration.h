#pragma once

#include "model/player/world_entity.h"

namespace quav {

class Decoration : public WorldEntity {
 public:
  using WorldEntity::WorldEntity;

  std::uint8_t getScale() const { return scale; }  // not saved
  void setScale(std::uint8_t newScale) { scale = newScale; }

 private:
  std::uint8_t scale = 0;
};

}  // namespace quav
