#pragma once

#include "engine/assets/asset.h"
#include "model/catalogue/islands/initial_entity_placement.h"
#include "model/player/entities/inventory_entity.h"

namespace quav {

// A rectangle of tiles, of which an island's ground is made up.
class GridStatic : public Asset {
 public:
  static std::shared_ptr<GridStatic> Create(int dataFormat, const JsonObject& json);
  void fromJson(int dataFormat, const JsonObject& json) { readRecord(*this, dataFormat, json); }
  JsonObjectBuilder toJsonObjectBuilder() const { return recordBuilder(*this); }
  JsonObject toJson() const { return toJsonObjectBuilder().build(); }
  void jsonKeys(JsonKeys& json);

  std::uint8_t gridId = 0;
  std::uint8_t saveId = 0;
  std::uint8_t width = 0;
  std::uint8_t height = 0;
  // In spite of the name, true means that nothing can be placed there.
  std::vector<bool> placeableTiles;
  std::vector<InitialEntityPlacement> initialEntities;
  std::int32_t UnlockAtLevel = 0;
  InventoryEntityList Requirements;  // what unlocking it costs
  std::shared_ptr<RecipeStatic> crystalRecipe;
};

}  // namespace quav
