#include "model/player/monster_collection.h"

#include <algorithm>

namespace quav {

MonsterCollection::MonsterCollection(int dataFormat, const JsonObject& json) {
  const JsonArray islands = json.getJsonArray("collection");
  for (const JsonObject& island : islands.objects()) {
    monsterCollection.add(island.getInt("island_id"),
                          fromJson<std::vector<std::int32_t>>(island.get("monsters"), dataFormat));
  }
}

JsonObject MonsterCollection::toJson() const {
  JsonArrayBuilder islands;
  for (const auto& [islandId, monsters] : monsterCollection) {
    JsonObjectBuilder island;
    island.add("island_id", islandId);
    island.add("monsters", asJson(monsters));
    islands.add(island);
  }
  return JsonObjectBuilder().add("collection", islands).build();
}

void MonsterCollection::AddMonster(std::int32_t islandId, std::int32_t monsterId) {
  auto& monsters = monsterCollection[islandId];
  if (std::ranges::find(monsters, monsterId) == monsters.end()) monsters.push_back(monsterId);
}

const std::vector<std::int32_t>* MonsterCollection::GetMonsters(std::int32_t islandId) const {
  return monsterCollection.find(islandId);
}

}  // namespace quav
