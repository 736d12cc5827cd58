#include "model/rules/work_results.h"

#include <algorithm>

#include "base/numbers.h"
#include "client/game_server_state.h"
#include "model/catalogue/chromatic_fragment_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/grid_static.h"
#include "model/catalogue/loot_table_static.h"
#include "model/catalogue/monster_gene.h"
#include "model/catalogue/monster_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipe_static.h"
#include "model/player/island.h"
#include "model/player/limited_collection_timer.h"
#include "model/player/player_state.h"
#include "model/player/structure.h"

namespace quav {
namespace {

// The numbers that the structure keeps beside its queue. One that is missing throws.
std::int32_t number(const Structure& structure, std::size_t index) {
  const std::vector<std::int32_t>& data = structure.craftingQueue.internalGetSpecializedData();
  if (index >= data.size())
    throw RangeError(fmt::format("structure {} lacks data", structure.getInstanceId()));
  return data[index];
}

}  // namespace

TeleportResults GameServerStateBase::resultsTeleportCollect(const Structure& structure) const {
  return {findItemInstance(number(structure, 2)), number(structure, 1)};
}

std::optional<CaveResults> GameServerStateBase::resultsCaveCollect(const Structure& cave) const {
  if (!isCave(cave)) return {};
  return CaveResults{staticData->recipe(number(cave, 0)), staticData->gene(number(cave, 1)),
                     findItemInstance(number(cave, 2))};
}

RiftResults GameServerStateBase::resultsRiftCollect(const Structure& rift) const {
  RiftResults results;
  results.explorer = findItemInstance(number(rift, 0));
  results.resultMonster = dynamic_cast<const MonsterStatic*>(staticData->getItemByID(number(rift, 1)));
  const std::size_t size = rift.craftingQueue.internalGetSpecializedData().size();
  for (std::size_t i = 3; i < size; i += 2) {
    const EntityStatic* item = staticData->getItemByID(number(rift, i));
    const std::int32_t quantity = number(rift, i - 1);
    if (const auto* fragment = dynamic_cast<const ChromaticFragmentStatic*>(item)) {
      results.fragments.push_back({fragment, quantity});
    } else {
      results.crystals.push_back({item, quantity});
    }
  }
  return results;
}

BreedResults GameServerStateBase::resultsBreedCollect(const Structure& structure) const {
  const CraftingQueue& queue = structure.craftingQueue;
  if (queue.internalGetSpecializedData().size() < 2) return {};
  BreedResults results{staticData->getItemByID(number(structure, 0)),
                       staticData->getItemByID(number(structure, 1))};
  const CraftingQueuedItem* next = queue.peek();
  const RecipeStatic* recipe = next ? staticData->recipe(next->recipeId) : nullptr;
  if (recipe && !recipe->getRewards().empty()) {
    results.result = staticData->getItemByID(recipe->getRewards()[0]->getDatabaseID());
  }
  return results;
}

LimitedCollectionTimer GameServerStateBase::resultsCrystalSpawner(Structure& structure,
                                                                  const PlayerState& player,
                                                                  ServerTime when) {
  std::int32_t maxCount = 4, spawnTime = 300;
  const std::shared_ptr<Island> island = player.getIslandByID(structure.getIslandDatabaseID());
  const std::shared_ptr<Game::Grid> grid = island ? island->getGridByID(structure.getGridId()) : nullptr;
  const RecipeStatic* recipe = grid ? grid->getStaticData().crystalRecipe.get() : nullptr;
  if (recipe && !recipe->getRewards().empty()) {
    maxCount = cut32(recipe->getRewards()[0]->getCount());
    spawnTime = recipe->getBaseTime();
  }
  LimitedCollectionTimer timer(maxCount, spawnTime, spawnTime, when);
  const std::vector<std::int32_t>& stored = structure.craftingQueue.internalGetSpecializedData();
  if (stored.empty()) {
    std::vector<std::int32_t> written(2);
    timer.write(written);
    structure.craftingQueue.internalSetSpecializedData(std::move(written));
  } else {
    timer.read(stored);
  }
  return timer;
}

// --- the deconstructor

DeconstructorResults GameServerStateBase::deconstructorCollect(Structure& structure, bool useRealRng) const {
  const RecipeStatic* recipe = staticData->recipe(number(structure, 0));
  return useRealRng ? deconstruct(recipe, structure.craftingQueue.getRNG())
                    : deconstructorPreview(structure, recipe);
}

DeconstructorResults GameServerStateBase::deconstructorPreview(const Structure& structure,
                                                               const RecipeStatic* recipe) const {
  RNG preview = structure.craftingQueue.getRNG();
  return deconstruct(recipe, preview);
}

// First the essences of the elements are drawn, then one coin is flipped for each ingredient.
DeconstructorResults GameServerStateBase::deconstruct(const RecipeStatic* recipe, RNG& rng) const {
  DeconstructorResults results;
  if (!recipe) return results;
  const auto add = [&](std::int32_t id, std::int64_t count) {
    results.rewards.push_back(std::make_shared<InventoryEntity>(id, count));
  };
  const EntityStatic* product =
      recipe->getRewards().empty() ? nullptr : recipe->getRewards()[0]->getStaticData();
  if (product) {
    const std::int32_t value = entityDiamondCost(*activePlayer, *product, 1, coreIslandId());
    const std::int32_t musicDivisor = tuning()->getDeconstructorMusicEssenceModifier();
    const std::int32_t music =
        musicDivisor == 0 ? 1 : truncateTo<std::int32_t>(static_cast<double>(value) / musicDivisor + 0.5);
    if (const EntityStatic* essence = tuning()->getMusicEssence())
      add(essence->getDatabaseID(), music == 0 ? 1 : music);

    const LootTableStatic* essences = tuning()->getElementEssenceLootTable();
    const std::int32_t draws = guardedDivide(value, tuning()->getDeconstructorElementalEssenceModifier());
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
  for (const InventoryEntityPtr& ingredient : recipe->getRequirements()) {
    if (rng.rand(100) < tuning()->getIngredientRewardChance())
      add(ingredient->getDatabaseID(), ingredient->getCount());
  }
  return results;
}

}  // namespace quav
