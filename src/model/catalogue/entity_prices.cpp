#include "model/catalogue/entity_static.h"

namespace quav {

InventoryEntityList EntityStatic::getCost(std::int32_t /*islandId*/) const { return cost; }

}  // namespace quav
