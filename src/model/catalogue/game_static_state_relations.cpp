#include <algorithm>

#include "base/containers.h"
#include "model/catalogue/entities/chromatic_fragment_static.h"
#include "model/catalogue/entities/monster_gene.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"

namespace quav {
namespace {

bool names(const InventoryEntityList& list, std::int32_t id) {
  return std::ranges::any_of(list, [&](const auto& entry) { return entry && entry->getDatabaseID() == id; });
}

template <class Passes>
GameStaticState::EntityList filter(const GameStaticState::EntityList& entities, const Passes& passes) {
  GameStaticState::EntityList passed;
  std::ranges::copy_if(entities, std::back_inserter(passed),
                       [&](const EntityStatic* entry) { return passes(*entry); });
  return passed;
}

template <class T>
std::span<const T* const> listOf(const std::unordered_map<std::int32_t, std::vector<const T*>>& lists,
                                 std::int32_t id) {
  const auto found = lists.find(id);
  return found == lists.end() ? std::span<const T* const>() : found->second;
}

}  // namespace

// --- what belongs together

std::int32_t GameStaticState::geneIndex(std::int32_t id) const {
  const auto found =
      std::ranges::find(monsterGenes, id, [](const auto& gene) { return gene->getDatabaseID(); });
  return found == monsterGenes.end() ? -1 : static_cast<std::int32_t>(found - monsterGenes.begin());
}

const ChromaticFragmentStatic* GameStaticState::GetFragmentByColor(ChromaticColor color) const {
  const auto& all = fragments.GetList();
  const auto found =
      std::ranges::find(all, color, [](const auto& fragment) { return fragment->fragmentColor; });
  return found == all.end() ? nullptr : found->get();
}

std::int32_t GameStaticState::findItem(const std::string& name) const {
  for (const auto& [id, entry] : itemList()) {
    if (entry->entityName == name) return id;
  }
  return -1;
}

const RecipeStatic* GameStaticState::getRecipeForEntity(std::int32_t entityId) const {
  constexpr std::int32_t neverChosen = 999999;
  // Monsters are also rewards of breeding and hatching, which does not make them. Only what takes the monster
  // and gives it back does, and the first such recipe is the one.
  const EntityStatic* entity = getItemByID(entityId);
  const bool isMonster = entity && entity->getType() == EntityType::MONSTER &&
                         getStaticDataVersion() >= dataSince::monstersOwnRecipes;

  const RecipeStatic* best = nullptr;
  std::int32_t bestLevel = neverChosen;
  for (const RecipeStatic* recipe : recipeIndex().makers(entityId)) {
    if (recipe->level >= bestLevel) continue;
    if (isMonster) {
      if (names(recipe->requirements, entityId)) return recipe;
      continue;
    }
    best = recipe;
    bestLevel = recipe->level;
  }
  return best;
}

const StructureStatic* GameStaticState::getStructureForRecipe(const RecipeStatic* recipe) const {
  const auto structures = recipeIndex().workshops(recipe ? recipe->getDatabaseID() : EntityStatic::NULL_ITEM);
  return structures.empty() ? nullptr : structures.front();
}

const RecipeIndex& GameStaticState::recipeIndex() const {
  if (!recipeIndex_) recipeIndex_.emplace(*this);
  return *recipeIndex_;
}

RecipeIndex::RecipeIndex(const GameStaticState& catalogue) {
  for (const auto& recipe : catalogue.recipes.GetList()) {
    for (const auto& reward : recipe->rewards) {
      if (reward) makers_[reward->getDatabaseID()].push_back(recipe.get());
    }
  }
  for (const auto& [id, entry] : catalogue.itemList()) {
    const auto* structure = dynamic_cast<const StructureStatic*>(entry.get());
    if (!structure) continue;
    for (const auto& recipe : structure->recipeBook.recipes) workshops_[recipe.Id()].push_back(structure);
  }
}
std::span<const RecipeStatic* const> RecipeIndex::makers(std::int32_t entityId) const {
  return listOf(makers_, entityId);
}
std::span<const StructureStatic* const> RecipeIndex::workshops(std::int32_t recipeId) const {
  return listOf(workshops_, recipeId);
}

// --- lists

GameStaticState::EntityList GameStaticState::itemsOfType(EntityType type) const {
  EntityList entries;
  for (const auto& [id, entry] : itemList()) {
    if (entry->getType() == type) entries.push_back(entry.get());
  }
  return entries;
}

GameStaticState::EntityList GameStaticState::filterVisible(const EntityList& items, bool visible) {
  return filter(items, [&](const EntityStatic& entry) { return entry.inventoryVisible == visible; });
}
GameStaticState::EntityList GameStaticState::filterStoreVisible(const EntityList& items, bool visible) {
  return filter(items, [&](const EntityStatic& entry) { return entry.storeVisible == visible; });
}
GameStaticState::EntityList GameStaticState::filterType(const EntityList& items, EntityType type) {
  return filter(items, [&](const EntityStatic& entry) { return entry.getType() == type; });
}
GameStaticState::EntityList GameStaticState::filterLevel(const EntityList& items, std::int32_t minLevel,
                                                         std::int32_t maxLevel) {
  return filter(
      items, [&](const EntityStatic& entry) { return minLevel <= entry.level && entry.level <= maxLevel; });
}
GameStaticState::EntityList GameStaticState::filterOrderFlag(const EntityList& items, bool flag) {
  return filter(items,
                [&](const EntityStatic& entry) { return entry.includeInOrders == flag && !entry.isLocked; });
}
GameStaticState::EntityList GameStaticState::filterExcludedList(const EntityList& items,
                                                                const EntityList& excluded) {
  return filter(items, [&](const EntityStatic& entry) {
    return !contains(excluded, entry.getDatabaseID(), &EntityStatic::databaseId);
  });
}
GameStaticState::EntityList GameStaticState::filterExcludedListRef(
    const EntityList& items, const std::vector<EntityStaticDbRef>& excluded) {
  return filter(items, [&](const EntityStatic& entry) {
    return !contains(excluded, entry.getDatabaseID(), &EntityStaticDbRef::Id);
  });
}
GameStaticState::EntityList GameStaticState::filterCost(const EntityList& items, std::int32_t costDatabaseId,
                                                        std::int32_t minCost, std::int32_t maxCost,
                                                        std::int32_t islandId) {
  return filter(items, [&](const EntityStatic& entry) {
    std::int64_t count = 0;
    for (const auto& part : entry.getCost(islandId)) {
      if (part->getDatabaseID() == costDatabaseId) count = part->count;
    }
    return minCost <= count && count <= maxCost;
  });
}
GameStaticState::EntityList GameStaticState::filterCoinValue(const EntityList& items, std::int32_t minCost,
                                                             std::int32_t maxCost, std::int32_t islandId) {
  return filterCost(items, CoinsID(), minCost, maxCost, islandId);
}

}  // namespace quav
