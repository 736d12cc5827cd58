#pragma once

#include "base/type.h"
#include "foundation/content/object_ref.h"
#include "model/player/entities/inventory_entity.h"

namespace quav {

class MonsterDataIsland;

// What is particular to a monster on one island: its size, price and description there.
class MonsterIslandDataStatic {
 public:
  void jsonKeys(JsonKeys& json);
  static void describe(TypeBuilder<MonsterIslandDataStatic>& type);

  std::int32_t Width = 0;
  std::int32_t Height = 0;
  InventoryEntityList cost;  // empty when it costs what it costs everywhere

  std::string DescriptionId;  // a localization key
  ObjectRef<MonsterDataIsland> IslandMonsterData;
};

}  // namespace quav
