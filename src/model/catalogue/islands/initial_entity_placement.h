#pragma once

#include "model/catalogue/db_ref.h"
#include "model/player/entities/entity_scale.h"

namespace quav {

// What stands on a grid when the player gets it.
class InitialEntityPlacement {
 public:
  InitialEntityPlacement() = default;
  InitialEntityPlacement(std::int32_t x, std::int32_t y, const EntityStatic* entity);
  void jsonKeys(JsonKeys& json);

  float GetScaleXAsFloat() const { return ScaleToFloat(scaleX); }
  float GetScaleYAsFloat() const { return ScaleToFloat(scaleY); }
  void SetScaleXAsFloat(float scale) { scaleX = FloatToScale(scale); }
  void SetScaleYAsFloat(float scale) { scaleY = FloatToScale(scale); }

  std::int32_t x = 0;  // the tile
  std::int32_t y = 0;
  std::uint8_t scaleX = 64;
  std::uint8_t scaleY = 64;
  bool flip = false;
  std::int32_t startingLevel = 0;
  EntityStaticDbRef entity;
};

}  // namespace quav
