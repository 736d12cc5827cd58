#include "model/rules/work_results.h"

#include <algorithm>

#include "base/numbers.h"
#include "model/catalogue/entities/chromatic_fragment_static.h"
#include "model/catalogue/entities/monster_gene.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/grid_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/loot_table_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/game/game_server_state_base.h"
#include "model/player/entities/limited_collection_timer.h"
#include "model/player/entities/structure.h"
#include "model/player/island.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/prices.h"
#include "model/rules/roles.h"

namespace quav {
namespace {

// The numbers that the structure keeps beside its queue. One that is missing throws.
std::int32_t number(const Structure& structure, std::size_t index) {
  const std::vector<std::int32_t>& data = structure.craftingQueue.specializedData;
  if (index >= data.size()) throw RangeError(fmt::format("structure {} lacks data", structure.instanceId));
  return data[index];
}

const GameStaticState& catalogue() { return *GameServerStateBase::Instance().getStaticData(); }

}  // namespace

// A traveller whose island or colour is gone comes home as it is.
TeleportResults resultsTeleportCollect(const Structure& structure) {
  const std::int32_t islandId = number(structure, 1);
  return {findItemInstance(number(structure, 2)), catalogue().island(islandId) ? islandId : coreIslandId()};
}

std::optional<CaveResults> resultsCaveCollect(const Structure& cave) {
  if (!isCave(cave)) return {};
  return CaveResults{catalogue().recipe(number(cave, 0)), catalogue().gene(number(cave, 1)),
                     findItemInstance(number(cave, 2))};
}

RiftResults resultsRiftCollect(const Structure& rift) {
  RiftResults results;
  results.explorer = findItemInstance(number(rift, 0));
  results.resultMonster = dynamic_cast<const MonsterStatic*>(catalogue().getItemByID(number(rift, 1)));
  if (!results.resultMonster && results.explorer)
    results.resultMonster = dynamic_cast<const MonsterStatic*>(results.explorer->staticData.Object());
  const std::size_t size = rift.craftingQueue.specializedData.size();
  for (std::size_t i = 3; i < size; i += 2) {
    const EntityStatic* item = catalogue().getItemByID(number(rift, i));
    const std::int32_t quantity = number(rift, i - 1);
    if (const auto* fragment = dynamic_cast<const ChromaticFragmentStatic*>(item)) {
      results.fragments.push_back({fragment, quantity});
    } else {
      results.crystals.push_back({item, quantity});
    }
  }
  return results;
}

BreedResults resultsBreedCollect(const Structure& structure) {
  const CraftingQueue& queue = structure.craftingQueue;
  if (queue.specializedData.size() < 2) return {};
  BreedResults results{catalogue().getItemByID(number(structure, 0)),
                       catalogue().getItemByID(number(structure, 1))};
  const CraftingQueuedItem* next = queue.peek();
  const RecipeStatic* recipe = next ? catalogue().recipe(next->recipeId) : nullptr;
  if (recipe && !recipe->rewards.empty()) {
    results.result = catalogue().getItemByID(recipe->rewards[0]->getDatabaseID());
  }
  return results;
}

const RecipeStatic* crystalRecipe(const PlayerState& player, const Structure& spawner) {
  const std::shared_ptr<Island> island = player.getIslandByID(spawner.islandDatabaseId);
  const std::shared_ptr<Game::Grid> grid = island ? island->getGridByID(spawner.gridId) : nullptr;
  const RecipeStatic* recipe = grid ? grid->getStaticData().crystalRecipe.get() : nullptr;
  return recipe && !recipe->rewards.empty() ? recipe : nullptr;
}

LimitedCollectionTimer resultsCrystalSpawner(Structure& structure, const PlayerState& player,
                                             ServerTime when) {
  std::int32_t maxCount = 4, spawnTime = 300;
  if (const RecipeStatic* recipe = crystalRecipe(player, structure)) {
    maxCount = cut32(recipe->rewards[0]->count);
    spawnTime = recipe->baseTime;
  }
  LimitedCollectionTimer timer(maxCount, spawnTime, spawnTime, when);
  const std::vector<std::int32_t>& stored = structure.craftingQueue.specializedData;
  constexpr std::size_t size = 2;
  if (stored.size() < size) {
    std::vector<std::int32_t> written(size);
    timer.write(written);
    structure.craftingQueue.specializedData = std::move(written);
  } else {
    timer.read(stored);
  }
  return timer;
}

// --- the deconstructor

std::int32_t deconstructionValue(const PlayerState& player, const RecipeStatic* recipe) {
  const EntityStatic* product = productOf(recipe);
  return product ? entityDiamondCost(player, *product, 1, coreIslandId()) : 0;
}

std::int32_t musicEssencesFor(std::int32_t value) {
  const std::int32_t divisor = tuning().deconstructorMusicEssenceModifier;
  const std::int32_t essences =
      divisor == 0 ? 1 : truncateTo<std::int32_t>(static_cast<double>(value) / divisor + 0.5);
  return essences == 0 ? 1 : essences;
}

std::int32_t elementalEssencesFor(std::int32_t value) {
  return guardedDivide(value, tuning().deconstructorElementalEssenceModifier);
}

bool flipCoinForIngredient(RNG& rng) { return rng.rand(100) < tuning().deconstructorIngredientRewardChance; }

// First the essences of the elements are drawn, then one coin is flipped for each ingredient.
DeconstructorResults deconstruct(const PlayerState& player, const RecipeStatic* recipe, RNG& rng) {
  DeconstructorResults results;
  if (!recipe) return results;
  const auto add = [&](std::int32_t id, std::int64_t count) {
    results.rewards.push_back(std::make_shared<InventoryEntity>(id, count));
  };
  if (productOf(recipe)) {
    const std::int32_t value = deconstructionValue(player, recipe);
    if (const EntityStatic* essence = tuning().musicEssence)
      add(essence->getDatabaseID(), musicEssencesFor(value));

    const LootTableStatic* essences = tuning().deconstructorEssenceRewards;
    const std::int32_t draws = elementalEssencesFor(value);
    for (std::int32_t i = 0; essences && i < draws; ++i) {
      const EntityStatic* essence = essences->GetResult(rng);
      if (!essence) continue;
      const auto same =
          std::ranges::find(results.rewards, essence->getDatabaseID(),
                            [](const InventoryEntityPtr& reward) { return reward->getDatabaseID(); });
      if (same == results.rewards.end()) {
        add(essence->getDatabaseID(), 1);
      } else {
        (*same)->internalAddCount(1);
      }
    }
  }
  for (const InventoryEntityPtr& ingredient : recipe->requirements) {
    if (flipCoinForIngredient(rng)) add(ingredient->getDatabaseID(), ingredient->count);
  }
  return results;
}

DeconstructorResults deconstructorCollect(const PlayerState& player, Structure& structure, bool useRealRng) {
  const RecipeStatic* recipe = catalogue().recipe(number(structure, 0));
  return useRealRng ? deconstruct(player, recipe, structure.craftingQueue.rng)
                    : deconstructorPreview(player, structure, recipe);
}

DeconstructorResults deconstructorPreview(const PlayerState& player, const Structure& structure,
                                          const RecipeStatic* recipe) {
  RNG preview = structure.craftingQueue.rng;
  return deconstruct(player, recipe, preview);
}

}  // namespace quav
