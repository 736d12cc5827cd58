#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "base/containers.h"
#include "model/json_keys.h"

namespace quav {

// Which kinds of monsters somebody has had on each island, in the order in which they came.
class MonsterCollection {
 public:
  MonsterCollection() = default;
  MonsterCollection(int dataFormat, const JsonObject& json) { readRecord(*this, dataFormat, json); }
  void jsonKeys(JsonKeys& json) {
    std::vector<OfIsland> islands;
    for (const auto& [islandId, monsters] : monsterCollection) islands.push_back({islandId, monsters});
    json.key("collection", islands);
    if (json.writing()) return;
    for (const auto& [islandId, monsters] : islands) addNew(monsterCollection, "islands", islandId, monsters);
  }

  void AddMonster(std::int32_t islandId, std::int32_t monsterId) {
    std::vector<std::int32_t>& monsters = monsterCollection[islandId];
    if (!contains(monsters, monsterId)) monsters.push_back(monsterId);
  }
  // None where nobody has been.
  const std::vector<std::int32_t>* GetMonsters(std::int32_t islandId) const {
    const auto found = monsterCollection.find(islandId);
    return found == monsterCollection.end() ? nullptr : &found->second;
  }

 private:
  struct OfIsland {
    void jsonKeys(JsonKeys& json) {
      json.key("island_id", islandId);
      json.key("monsters", monsters);
    }
    std::int32_t islandId = 0;
    std::vector<std::int32_t> monsters;
  };
  std::map<std::int32_t, std::vector<std::int32_t>> monsterCollection;
};

}  // namespace quav
