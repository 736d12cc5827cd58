#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "model/player/entities/inventory_entity.h"

namespace quav {

class ChromaticFragmentStatic;
class LimitedCollectionTimer;
class MonsterGene;
class MonsterStatic;
class PlayerState;
class RNG;
class ServerTime;
class Structure;
class WorldEntity;

// What the special structures of the active player are working on, and what that yields. Whatever nobody has
// any more is none.

struct TeleportResults {
  std::shared_ptr<WorldEntity> monster;
  std::int32_t islandId = 0;  // to which it goes
};

struct BreedResults {
  const EntityStatic* monster1 = nullptr;
  const EntityStatic* monster2 = nullptr;
  const EntityStatic* result = nullptr;
};

struct CaveResults {
  const RecipeStatic* recipeStatic = nullptr;
  const MonsterGene* gene = nullptr;
  std::shared_ptr<WorldEntity> worldEntity;  // who explores it
};

struct FragmentResults {
  const ChromaticFragmentStatic* entityStatic = nullptr;
  std::int32_t quantity = 0;
};

struct CrystalResults {
  const EntityStatic* entityStatic = nullptr;
  std::int32_t quantity = 0;
};

struct RiftResults {
  std::shared_ptr<WorldEntity> explorer;
  const MonsterStatic* resultMonster = nullptr;
  std::vector<FragmentResults> fragments;  // what was spent on it
  std::vector<CrystalResults> crystals;
};

struct DeconstructorResults {
  InventoryEntityList rewards;
};

TeleportResults resultsTeleportCollect(const Structure& structure);
std::optional<CaveResults> resultsCaveCollect(const Structure& cave);  // none for another structure
RiftResults resultsRiftCollect(const Structure& rift);
BreedResults resultsBreedCollect(const Structure& structure);
// How crystals appear around a spawner: so many at most, and how fast. None where the grid doesn't say.
const RecipeStatic* crystalRecipe(const PlayerState& player, const Structure& spawner);
// The caller writes it back when it has changed it.
LimitedCollectionTimer resultsCrystalSpawner(Structure& structure, const PlayerState& player,
                                             ServerTime when);

// A preview draws from a copy of the queue's generator, and so comes true.
DeconstructorResults deconstructorCollect(const PlayerState& player, Structure& structure, bool useRealRng);
DeconstructorResults deconstructorPreview(const PlayerState& player, const Structure& structure,
                                          const RecipeStatic* recipe);
// What it draws: essences for the value of what the recipe makes, and by chance what that was made of.
DeconstructorResults deconstruct(const PlayerState& player, const RecipeStatic* recipe, RNG& rng);
std::int32_t deconstructionValue(const PlayerState& player, const RecipeStatic* recipe);  // in diamonds
std::int32_t musicEssencesFor(std::int32_t value);
std::int32_t elementalEssencesFor(std::int32_t value);
bool flipCoinForIngredient(RNG& rng);

}  // namespace quav
