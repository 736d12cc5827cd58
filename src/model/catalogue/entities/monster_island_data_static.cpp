#include "model/catalogue/entities/monster_island_data_static.h"

#include "base/type.h"

namespace quav {

void MonsterIslandDataStatic::jsonKeys(JsonKeys& json) {
  json.key("width", Width);
  json.key("height", Height);
  json.key("cost", cost, {});
}

void MonsterIslandDataStatic::describe(TypeBuilder<MonsterIslandDataStatic>& type) {
  type.fields<&MonsterIslandDataStatic::DescriptionId, &MonsterIslandDataStatic::IslandMonsterData>();
}

}  // namespace quav
