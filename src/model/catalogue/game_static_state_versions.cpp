// Which definitions the running version has. One set of data serves clients of many versions.

#include <algorithm>
#include <limits>

#include "base/numbers.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/recipes/loot_table_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/catalogue/spinner_board_static.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/versions.h"

namespace quav {
namespace {

// The lowest version in which each definition can exist, as far as that follows from the others: nothing
// comes before what it is made from, made in or made by. References that lead nowhere say nothing.
class VersionRules {
 public:
  explicit VersionRules(const GameStaticState& catalogue)
      : catalogue_(catalogue), index_(catalogue.recipeIndex()) {}

  std::int32_t lowest(const EntityStatic& entry) const {
    if (const auto* structure = dynamic_cast<const StructureStatic*>(&entry)) {
      Earliest recipes;
      for (const auto& ref : structure->recipeBook.recipes) recipes.add(catalogue_.recipe(ref.Id()));
      return recipes.version();
    }
    if (const auto* recipe = dynamic_cast<const RecipeStatic*>(&entry)) {
      return std::max({earliest(index_.workshops(entry.getDatabaseID())), latest(recipe->rewards),
                       latest(recipe->requirements)});
    }
    std::int32_t version = earliest(index_.makers(entry.getDatabaseID()));
    if (const auto* table = dynamic_cast<const LootTableStatic*>(&entry)) {
      Earliest rows;
      for (const LootItemStatic& row : table->items) rows.add(catalogue_.getItemByID(row.entity.Id()));
      version = std::max(version, rows.version());
    } else if (const auto* monster = dynamic_cast<const MonsterStatic*>(&entry)) {
      const EntityStatic* original = catalogue_.getItemByID(monster->originalMonsterRef.Id());
      if (original) version = std::max(version, original->minVersion);
    } else if (const auto* board = dynamic_cast<const SpinnerBoardStatic*>(&entry)) {
      for (const PrizeLocation& prize : board->prizes) {
        const EntityStatic* won = catalogue_.getItemByID(prize.prizeId);
        if (won) version = std::max(version, won->minVersion);
      }
    }
    return version;
  }

 private:
  // Of several that would do, the first decides; with none at all there is no rule.
  class Earliest {
   public:
    void add(const EntityStatic* entry) {
      if (entry) version_ = std::min(version_, entry->minVersion);
    }
    std::int32_t version() const { return version_ == none ? 0 : version_; }

   private:
    static constexpr std::int32_t none = std::numeric_limits<std::int32_t>::max();
    std::int32_t version_ = none;
  };

  template <class T>
  static std::int32_t earliest(std::span<const T* const> entries) {
    Earliest all;
    for (const T* entry : entries) all.add(entry);
    return all.version();
  }
  std::int32_t latest(const InventoryEntityList& list) const {
    std::int32_t version = 0;
    for (const auto& part : list) {
      const EntityStatic* entry = catalogue_.getItemByID(part->getDatabaseID());
      if (entry) version = std::max(version, entry->minVersion);
    }
    return version;
  }

  const GameStaticState& catalogue_;
  const RecipeIndex& index_;
};

}  // namespace

void GameStaticState::checkVersionAvailability() {
  // The definitions may have been through this before, for an earlier version.
  for (const auto& [id, entry] : itemList()) {
    if (auto* structure = dynamic_cast<StructureStatic*>(entry.get())) {
      if (structure->recipesOfAllVersions.empty())
        structure->recipesOfAllVersions = structure->recipeBook.recipes;
      structure->recipeBook.recipes = structure->recipesOfAllVersions;
    }
  }
  recipeIndex_.reset();
  raiseMinVersions();
  for (const auto& quest : quests.GetList()) quest->minVersion = versionOf(*quest);

  const std::int32_t running = getStaticDataVersion();
  const auto isLater = [&](const auto& definition) { return definition->minVersion > running; };
  removeLaterEntries(running);

  for (const auto& quest : quests.GetList()) {
    if (isLater(quest)) {
      quest->properties |= QuestStatic::PROP_DISABLED;
    } else {
      quest->properties &= ~QuestStatic::PROP_DISABLED;
    }
  }
}

// Versions only ever rise, so this ends.
void GameStaticState::raiseMinVersions() {
  const VersionRules rules(*this);
  for (bool isChanged = true; isChanged;) {
    isChanged = false;
    for (const auto& [id, entry] : itemList()) {
      const std::int32_t lowest = rules.lowest(*entry);
      if (lowest <= entry->minVersion) continue;
      entry->minVersion = lowest;
      isChanged = true;
    }
  }
}

std::int32_t GameStaticState::versionOf(const QuestGoal& goal) const {
  if (goal.isEvent()) {
    if (boundTypeOf(goal.eventName) == BoundType::IslandStatic) {
      const IslandStatic* place = island(cut32(goal.value));
      return place ? place->minVersion : 1;
    }
    const EntityStatic* entry = getItemByID(goal.entryId());
    return entry ? entry->minVersion : 1;
  }
  std::vector<std::int32_t> parts;
  for (const QuestGoal& part : goal.goals) parts.push_back(versionOf(part));
  if (parts.empty()) return 0;
  const bool oneWillDo =
      goal.goalType == QuestGoal::GoalType::CompleteAny || goal.goalType == QuestGoal::GoalType::BooleanOR;
  return oneWillDo ? std::ranges::min(parts) : std::ranges::max(parts);
}

// Whatever the root makes of its parts, the quest waits for the last of them.
std::int32_t GameStaticState::versionOf(const QuestStatic& quest) const {
  std::int32_t version = quest.goals.isEvent() ? versionOf(quest.goals) : 0;
  for (const QuestGoal& part : quest.goals.goals) version = std::max(version, versionOf(part));
  for (const auto& reward : quest.rewards) {
    const EntityStatic* entry = getItemByID(reward->getDatabaseID());
    if (entry) version = std::max(version, entry->minVersion);
  }
  return version;
}

void GameStaticState::removeLaterEntries(std::int32_t running) {
  for (const auto& recipe : recipes.GetTempList()) {
    if (recipe->minVersion > running) removeRecipe(recipe);
  }
  const auto entries = itemList();
  for (const auto& [id, entry] : entries) {
    if (entry->minVersion > running) removeItem(id);
  }
  for (const auto& island : islands.GetTempList()) {
    const auto isGone = [&](const auto& monster) { return !itemList().contains(monster.first); };
    std::erase_if(island->monsterIslandDataMap, isGone);
    for (auto monster = island->monsterMap.begin(); monster != island->monsterMap.end();) {
      monster = isGone(*monster) ? island->monsterMap.erase(monster) : std::next(monster);
    }
    if (island->minVersion > running) removeIsland(island);
  }

  for (const auto& [id, entry] : itemList()) {
    auto* structure = dynamic_cast<StructureStatic*>(entry.get());
    if (!structure) continue;
    std::erase_if(structure->recipeBook.recipes,
                  [&](const RecipeStaticDbRef& ref) { return !recipe(ref.Id()); });
  }
  recipeIndex_.reset();  // the books have got thinner
}

void GameStaticState::hackItemLevelsFromRecipes() {
  for (const auto& [id, entry] : itemList()) {
    if (entry->level != 0) continue;
    if (const RecipeStatic* recipe = getRecipeForEntity(id)) entry->level = recipe->level;
  }
}

}  // namespace quav
