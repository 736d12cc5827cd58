#include "model/rules/recipes.h"

#include <algorithm>

#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/player/player_state.h"
#include "model/rules/roles.h"

// Client and server must find the same recipe. Where several match, some of these take the first of the book
// and others the last.
namespace quav {
namespace {

using Recipes = std::vector<const RecipeStatic*>;

// Without the references that lead nowhere.
Recipes recipesOf(const RecipeBookStatic& book) {
  Recipes recipes = resolve(book.recipes);
  std::erase(recipes, nullptr);
  return recipes;
}

Recipes recipesOf(const EntityStatic* structure) {
  const auto* definition = dynamic_cast<const StructureStatic*>(structure);
  return definition ? recipesOf(definition->recipeBook) : Recipes();
}

template <class Condition>
const RecipeStatic* first(const Recipes& recipes, Condition matches) {
  const auto found =
      std::ranges::find_if(recipes, [&](const RecipeStatic* recipe) { return matches(*recipe); });
  return found == recipes.end() ? nullptr : *found;
}

template <class Condition>
const RecipeStatic* last(Recipes recipes, Condition matches) {
  std::ranges::reverse(recipes);
  return first(recipes, matches);
}

bool yieldsFirst(const RecipeStatic& recipe, std::int32_t id) {
  return !recipe.rewards.empty() && recipe.rewards[0]->getDatabaseID() == id;
}

}  // namespace

const RecipeStatic* findUpgradeRecipe(const WorldEntity& structure) {
  return first(recipesOf(structure.staticData), [&](const RecipeStatic& recipe) {
    return isUpgrade(recipe) && recipe.rewards[0]->count == structure.getLevel() + 1;
  });
}

bool isUpgrade(const RecipeStatic& recipe) { return yieldsFirst(recipe, tuning().structureUpgrade.Id()); }

const RecipeStatic* findHarvestRecipe(const WorldEntity& structure,
                                      const std::vector<const WorldEntity*>& entities) {
  if (structure.getObjectType() != EntityType::STRUCTURE) return nullptr;
  return first(recipesOf(structure.staticData), [&](const RecipeStatic& recipe) {
    const InventoryEntityList& wanted = recipe.requirements;
    return wanted.size() == entities.size() &&
           std::ranges::all_of(wanted, [&](const InventoryEntityPtr& item) {
             return std::ranges::any_of(entities, [&](const WorldEntity* entity) {
               return entity->staticData.Id() == item->getDatabaseID();
             });
           });
  });
}

const RecipeStatic* findBreedRecipe(const WorldEntity& structure, const WorldEntity* first,
                                    const WorldEntity* second) {
  const auto isGrown = [](const WorldEntity* monster) {
    return monster && monster->getLevel() >= tuning().minBreedLevel;
  };
  return isGrown(first) && isGrown(second) ? findHarvestRecipe(structure, {first, second}) : nullptr;
}

const RecipeStatic* findFertilizeRecipe(const RecipeBookStatic& book, std::int32_t breedingResult) {
  return first(recipesOf(book), [&](const RecipeStatic& recipe) {
    return recipe.requirements.empty() && yieldsFirst(recipe, breedingResult);
  });
}

const RecipeStatic* findRecipe(const RecipeBookStatic& book, std::int32_t resultId) {
  return first(recipesOf(book), [&](const RecipeStatic& recipe) { return yieldsFirst(recipe, resultId); });
}

const RecipeStatic* findMonsterRecipe(std::int32_t monsterId) {
  const StructureStatic* hatchery = tuning().hatchery;
  return hatchery ? findRecipe(hatchery->recipeBook, monsterId) : nullptr;
}

const RecipeStatic* findCostumeRecipe(std::int32_t costumeId) {
  const StructureStatic* trunk = tuning().costumeTrunk;
  return trunk ? findRecipe(trunk->recipeBook, costumeId) : nullptr;
}

bool recipeLocked(const PlayerState& player, const RecipeStatic& recipe) {
  return recipe.rewardable && player.inventory.count(recipe.getDatabaseID()) == 0;
}

const RecipeStatic* findWhirlPool(const WorldEntity& structure, const EntityStatic& first,
                                  const EntityStatic& second) {
  const std::int32_t a = first.getDatabaseID(), b = second.getDatabaseID();
  return last(recipesOf(structure.staticData), [&](const RecipeStatic& recipe) {
    const InventoryEntityList& wanted = recipe.requirements;
    if (wanted.size() != 2 || wanted[0]->count != 1 || wanted[1]->count != 1) return false;
    const std::int32_t x = wanted[0]->getDatabaseID(), y = wanted[1]->getDatabaseID();
    return (x == a && y == b) || (x == b && y == a);
  });
}

const RecipeStatic* findCaveRecipe(const WorldEntity& structure, const WorldEntity& monster) {
  const auto* definition = dynamic_cast<const MonsterStatic*>(monster.staticData.Object());
  const std::int32_t genes = definition ? definition->getGeneCount() : 0;
  return last(recipesOf(structure.staticData), [&](const RecipeStatic& recipe) {
    return !recipe.requirements.empty() && recipe.requirements[0]->count == genes;
  });
}

const RecipeStatic* findCaveGeneRecipe(const WorldEntity& structure, const WorldEntity& monster) {
  const auto* definition = dynamic_cast<const MonsterStatic*>(monster.staticData.Object());
  if (!definition || definition->genes.empty()) return nullptr;
  return last(recipesOf(structure.staticData), [&](const RecipeStatic& recipe) {
    return !recipe.requirements.empty() &&
           recipe.requirements[0]->getDatabaseID() == definition->genes[0].Id();
  });
}

const RecipeStatic* findWishingWellRecipe(const WorldEntity& structure, const InventoryEntity& item) {
  return last(recipesOf(structure.staticData), [&](const RecipeStatic& recipe) {
    return !recipe.requirements.empty() && recipe.requirements[0].get() == &item;
  });
}

}  // namespace quav
