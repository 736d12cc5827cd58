// Looks definitions up by their ids, and draws from a loot table.

#include <random>
#include <unordered_map>

#include "compare.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/recipes/loot_table_static.h"
#include "model/rng.h"

int main() {
  using namespace quav;
  std::mt19937 random(1);
  std::int64_t sum = 0;  // so that nothing is optimised away

  GameStaticState catalogue;
  std::unordered_map<std::int32_t, std::shared_ptr<EntityStatic>> map;
  std::vector<std::int32_t> ids;
  while (map.size() < 5000) {
    auto entry = std::make_shared<EntityStatic>();
    entry->databaseId = static_cast<std::int32_t>(random() % 100000);
    if (!map.emplace(entry->databaseId, entry).second) continue;
    catalogue.addEntity(entry);
    ids.push_back(entry->databaseId);
  }
  std::vector<std::int32_t> wanted(1'000'000);
  for (std::int32_t& id : wanted) id = ids[random() % ids.size()];
  compare(
      "find a definition", 25,
      [&] {
        for (const std::int32_t id : wanted) sum += catalogue.getItemByID(id) != nullptr;
      },
      [&] {
        for (const std::int32_t id : wanted) sum += map.find(id)->second != nullptr;
      });

  LootTableStatic table;
  std::vector<double> weights;
  for (int row = 0; row < 100; ++row) {
    table.items.push_back(
        {EntityStaticDbRef(catalogue.getItemByID(ids[row])), static_cast<int>(random() % 1000)});
    weights.push_back(table.items.back().probability);
  }
  RNG rng;
  std::discrete_distribution<int> distribution(weights.begin(), weights.end());
  compare(
      "draw from 100 rows", 25,
      [&] {
        for (int i = 0; i < 1'000'000; ++i) sum += table.getDatabaseID(rng);
      },
      [&] {
        for (int i = 0; i < 1'000'000; ++i) sum += ids[distribution(random)];
      });
  return sum == 0;
}
