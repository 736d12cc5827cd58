#include "model/catalogue/islands/grid_static.h"

#include "model/catalogue/recipes/recipe_static.h"

namespace quav {

InitialEntityPlacement::InitialEntityPlacement(std::int32_t x, std::int32_t y, const EntityStatic* entity)
    : x(x), y(y), entity(entity) {}

void InitialEntityPlacement::jsonKeys(JsonKeys& json) {
  json.key("x", x);
  json.key("y", y);
  json.key("scaleX", scaleX);
  json.key("scaleY", scaleY);
  json.key("flip", flip);
  json.key("starting_level", startingLevel);
  json.key("entity_id", entity);
}

std::shared_ptr<GridStatic> GridStatic::Create(int dataFormat, const JsonObject& json) {
  return createFromJson<GridStatic>(dataFormat, json);
}

void GridStatic::jsonKeys(JsonKeys& json) {
  json.key("database_id", gridId);
  json.key("saveId", saveId, gridId);
  json.key("width", width);
  json.key("height", height);
  json.key("unlockLevel", UnlockAtLevel);
  json.key("requirements", Requirements);

  std::vector<std::int32_t> tiles(placeableTiles.begin(), placeableTiles.end());
  json.key("tiles", tiles);
  if (json.reading()) {
    placeableTiles.assign(width * height, false);
    if (tiles.size() > placeableTiles.size())
      throw RangeError(fmt::format("grid {} has too many tiles", gridId));
    for (std::size_t i = 0; i < tiles.size(); ++i) placeableTiles[i] = tiles[i] > 0;
  }

  json.keyUnless("crystal_recipe", crystalRecipe, nullptr);
  json.key("initial_entities", initialEntities);
}

}  // namespace quav
