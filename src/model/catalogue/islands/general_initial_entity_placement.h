#pragma once

#include "model/catalogue/db_ref.h"

namespace quav {

class GridStatic;

// A place on an island, off the tiles, where an entity stands or may stand.
class GeneralInitialEntityPlacement {
 public:
  GeneralInitialEntityPlacement() = default;
  GeneralInitialEntityPlacement(const IslandStatic& island, const JsonObject& json);
  // Coordinates are written in thousandths, and are then exactly what was written.
  JsonObjectBuilder toJsonObjectBuilder();

  float x = 0;
  float y = 0;
  float z = 0;
  EntityStaticDbRef entity;
  std::shared_ptr<GridStatic> gridStatic;  // the island's grid that it belongs to, or none
};

}  // namespace quav
