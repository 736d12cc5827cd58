#pragma once

#include "base/ordered_map.h"
#include "model/json_keys.h"

namespace quav {

// The kinds of monsters that were collected on each island, in that order.
class MonsterCollection {
 public:
  MonsterCollection() = default;
  MonsterCollection(int dataFormat, const JsonObject& json);  // throws when it names an island twice
  JsonObject toJson() const;

  void AddMonster(std::int32_t islandId, std::int32_t monsterId);
  const std::vector<std::int32_t>* GetMonsters(std::int32_t islandId) const;  // none when there are none

 private:
  OrderedMap<std::int32_t, std::vector<std::int32_t>> monsterCollection;
};

}  // namespace quav
