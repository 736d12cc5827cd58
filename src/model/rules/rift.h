#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace quav {

class InventoryEntity;
class LootTableStatic;
class MonsterStatic;
class RecipeStatic;
class StructureStatic;
class WorldEntity;

// The rift, whose recipes turn one monster into a draw of its chromatic variants. None when there is nothing.

bool isRiftUnlocked();  // to whom the screens show

const RecipeStatic* findRiftRecipe(const StructureStatic* structure, std::int32_t monsterId);
const RecipeStatic* findRiftRecipe(const WorldEntity& structure, const WorldEntity& monster);
const LootTableStatic* findRiftLootTable(const RecipeStatic* recipe);  // the first among its rewards
const MonsterStatic* findRiftMonster(const RecipeStatic& recipe);
std::shared_ptr<InventoryEntity> findRiftFragment(const RecipeStatic& recipe);
const RecipeStatic* findRiftFailRecipe(const LootTableStatic& monsters);

// The variants that the rift can make of a monster, by their chance; equals stay in the rift's order.
std::vector<const MonsterStatic*> GetSortedChromaticMonsters(std::int32_t monsterId, bool fromLowToHigh);
const MonsterStatic* FindMostCommonMonster(std::int32_t monsterId);
const MonsterStatic* FindMostRareMonster(std::int32_t monsterId);

}  // namespace quav
