#include "model/rules/rift.h"

#include <algorithm>

#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/loot_table_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/player/entities/world_entity.h"
#include "model/rules/levels.h"
#include "model/rules/roles.h"

namespace quav {

bool isRiftUnlocked() {
  const EntityStatic* rift = tuning().rift;
  return rift && getPlayerLevel() >= rift->level;
}

const RecipeStatic* findRiftRecipe(const StructureStatic* structure, std::int32_t monsterId) {
  if (!structure) return nullptr;
  for (const RecipeStaticDbRef& recipe : structure->recipeBook.recipes) {
    const auto takesIt = [&](const InventoryEntityPtr& item) { return item->getDatabaseID() == monsterId; };
    if (!recipe.IsNull() && std::ranges::any_of(recipe.Object()->requirements, takesIt))
      return recipe.Object();
  }
  return nullptr;
}

const RecipeStatic* findRiftRecipe(const WorldEntity& structure, const WorldEntity& monster) {
  return findRiftRecipe(dynamic_cast<const StructureStatic*>(structure.staticData.Object()),
                        monster.staticData.Id());
}

InventoryEntityPtr findRiftFragment(const RecipeStatic& recipe) {
  for (const InventoryEntityPtr& reward : recipe.rewards) {
    if (dynamic_cast<const LootTableStatic*>(reward->entity.Object())) return reward;
  }
  return nullptr;
}

const LootTableStatic* findRiftLootTable(const RecipeStatic* recipe) {
  const InventoryEntityPtr reward = recipe ? findRiftFragment(*recipe) : nullptr;
  return reward ? dynamic_cast<const LootTableStatic*>(reward->entity.Object()) : nullptr;
}

const MonsterStatic* findRiftMonster(const RecipeStatic& recipe) {
  for (const InventoryEntityPtr& reward : recipe.rewards) {
    if (const auto* monster = dynamic_cast<const MonsterStatic*>(reward->entity.Object())) return monster;
  }
  return nullptr;
}

const RecipeStatic* findRiftFailRecipe(const LootTableStatic& monsters) {
  for (const EntityStatic* entry : monsters.GetEntityStatic(false)) {
    const auto* recipe = dynamic_cast<const RecipeStatic*>(entry);
    if (recipe && monsters.GetWeight(*recipe) <= 0 && !findRiftMonster(*recipe)) return recipe;
  }
  return nullptr;
}

// --- the variants

std::vector<const MonsterStatic*> GetSortedChromaticMonsters(std::int32_t monsterId, bool fromLowToHigh) {
  const auto* rift = dynamic_cast<const StructureStatic*>(tuning().rift.Object());
  const LootTableStatic* chances = findRiftLootTable(findRiftRecipe(rift, monsterId));
  if (!chances) return {};
  std::vector<LootItemStatic> items = chances->items;
  std::erase_if(items, [](const LootItemStatic& item) { return item.probability == 0; });
  std::ranges::stable_sort(items, [=](const LootItemStatic& a, const LootItemStatic& b) {
    return fromLowToHigh ? a.probability < b.probability : a.probability > b.probability;
  });
  std::vector<const MonsterStatic*> monsters;
  for (const LootItemStatic& item : items) {
    const auto* recipe = dynamic_cast<const RecipeStatic*>(item.entity.Object());
    if (const MonsterStatic* monster = recipe ? findRiftMonster(*recipe) : nullptr)
      monsters.push_back(monster);
  }
  return monsters;
}

const MonsterStatic* FindMostCommonMonster(std::int32_t monsterId) {
  const auto monsters = GetSortedChromaticMonsters(monsterId, false);
  return monsters.empty() ? nullptr : monsters.front();
}

const MonsterStatic* FindMostRareMonster(std::int32_t monsterId) {
  const auto monsters = GetSortedChromaticMonsters(monsterId, true);
  return monsters.empty() ? nullptr : monsters.front();
}

}  // namespace quav
