#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "model/player/inventory_entity.h"

namespace quav {

class ChromaticFragmentStatic;
class MonsterGene;
class MonsterStatic;
class WorldEntity;

// What the special structures are working on. Whatever nobody has any more is none.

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

}  // namespace quav
