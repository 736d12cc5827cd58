#include "model/player/monster_collection.h"

#include <algorithm>

namespace quav {

MonsterCollection::MonsterCollection(int dataFormat, const JsonObject& json) {
  const JsonArray islands = json.getJsonArray("collection");
  for (std::int32_t i = 0, count = islands.size(); i < count; ++i) {
    const JsonObject island = islands.getJsonObject(i);
    monsterCollection.add(island.getInt("island_id"),
                          JsonForm<std::vector<std::int32_t>>::read(island, "monsters", dataFormat));
  }
}

JsonObject MonsterCollection::toJson() const {
  JsonArrayBuilder islands;
  for (const auto& [islandId, monsters] : monsterCollection) {
    JsonObjectBuilder island;
    island.add("island_id", islandId);
    JsonForm<std::vector<std::int32_t>>::write(island, "monsters", monsters);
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
