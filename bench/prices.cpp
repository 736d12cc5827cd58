// Sorts out what an order may ask for: the price of 1,500 things, each made of two simpler ones. The other
// side knows the recipes only as records in a map, and remembers every price.

#include <unordered_map>

#include "client/game_server_state.h"
#include "compare.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/recipe_static.h"

int main() {
  using namespace quav;
  constexpr std::int32_t coins = 1, firstItem = 10, items = 1500, firstRecipe = 10000;

  auto catalogue = std::make_shared<GameStaticState>();
  GameServerState::Instance().staticData = catalogue;
  catalogue->playerStaticState = std::make_shared<PlayerStateStatic>();
  catalogue->playerStaticState->coins = EntityStaticDbRef(coins);
  const auto some = [](std::int32_t id, std::int64_t count) {
    return std::make_shared<InventoryEntity>(id, count);
  };
  const auto partsOf = [=](std::int32_t item) {  // the first hundred are grown, for coins
    return item < firstItem + 100 ? std::pair{coins, coins}
                                  : std::pair{firstItem + (item * 7) % 100, item - 100};
  };
  for (std::int32_t id = firstItem; id < firstItem + items; ++id) {
    auto item = std::make_shared<EntityStatic>();
    item->databaseId = id;
    catalogue->addEntity(item);
    auto recipe = std::make_shared<RecipeStatic>();
    recipe->databaseId = firstRecipe + id;
    recipe->requirements = {some(partsOf(id).first, 2), some(partsOf(id).second, 1)};
    recipe->rewards = {some(id, 1)};
    catalogue->addEntity(recipe);
    catalogue->addRecipe(recipe);
  }
  const GameStaticState::EntityList all = catalogue->itemsOfType(EntityType::GENERIC);

  std::size_t found = 0;  // so that nothing is optimised away
  compare(
      "filter 1,500 by price", 15,
      [&] { found += GameStaticState::filterCoinValue(all, 100, 500, 1).size(); },
      [&] {
        std::unordered_map<std::int32_t, double> prices = {{coins, 1}};
        const auto price = [&](const auto& self, std::int32_t id) -> double {
          if (const auto known = prices.find(id); known != prices.end()) return known->second;
          const auto [first, second] = partsOf(id);
          return prices[id] = 2 * self(self, first) + self(self, second) + 12;
        };
        for (const EntityStatic* item : all) {
          const double value = price(price, item->getDatabaseID());
          found += 100 <= value && value <= 500;
        }
      });
  return found == 0;
}
