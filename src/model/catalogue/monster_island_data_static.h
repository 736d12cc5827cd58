#pragma once

#include "model/player/inventory_entity.h"

namespace quav {

// What is particular to a monster on one island: its size, price and description there.
class MonsterIslandDataStatic {
 public:
  void jsonKeys(JsonKeys& json);
  static void describe(TypeBuilder<MonsterIslandDataStatic>& type);

  std::int32_t Width = 0;
  std::int32_t Height = 0;
  InventoryEntityList cost;  // empty when it costs what it costs everywhere

  std::string DescriptionId;  // a localization key
};

}  // namespace quav
