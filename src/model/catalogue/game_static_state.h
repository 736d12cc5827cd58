#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "foundation/collections/runtime_data_lookup.h"
#include "model/catalogue/db_ref.h"
#include "model/catalogue/entities/chromatic_color.h"
#include "model/catalogue/entities/entity_type.h"
#include "model/catalogue/recipes/recipe_index.h"

namespace quav {

class ChromaticFragmentStatic;
class DailyQuestStaticState;
class DecorationStatic;
class EntityStatic;
class IslandDataContainer;
class IslandStatic;
class LootTableStatic;
class MonsterGene;
class MonsterDataContainer;
class MonsterStatic;
class Offer;
class PlayerStateStatic;
class PortraitStatic;
class QuestGoal;
class QuestStatic;
class SpinnerBoardStatic;
class TimeStampStatic;
class TokenStatic;
class XPTable;

// The static catalogue: every definition that client and server share. It is built once and then replaced as
// a whole. Whatever stood in one lives on for as long as the process does, because references keep what they
// have found: so take definitions out only with the operations here.
class GameStaticState {
 public:
  using EntityList = std::vector<const EntityStatic*>;

  GameStaticState() = default;
  GameStaticState(const GameStaticState&) = delete;
  ~GameStaticState();

  // --- as JSON; see docs/catalogue.md
  GameStaticState(int dataFormat, const JsonObject& json);
  JsonObject toJson() const;

  // --- from the content
  // Of AllData; throws when two entries share an id.
  static std::shared_ptr<GameStaticState> BuildFromDataRuntime();
  IslandDataContainer* islandContainer(std::int32_t id) const;
  MonsterDataContainer* monsterContainer(std::int32_t id) const;

  // --- to be run once on a new catalogue, after it has become the current one
  void checkVersionAvailability();   // takes out what only later versions have
  void hackItemLevelsFromRecipes();  // entries without a level get that of their recipe

  // --- building
  void registerItem(std::shared_ptr<EntityStatic> entry);       // takes the place of one with the same id
  void registerItemLoose(std::shared_ptr<EntityStatic> entry);  // leaves one with the same id in place
  void addEntity(std::shared_ptr<EntityStatic> entry);          // throws when there is one with the same id
  void addRecipe(std::shared_ptr<RecipeStatic> recipe);
  void addIsland(std::shared_ptr<IslandStatic> island);
  void removeItem(std::int32_t databaseId);
  void removeRecipe(const std::shared_ptr<RecipeStatic>& recipe);
  void removeIsland(const std::shared_ptr<IslandStatic>& island);

  // --- by id; none when there is no such definition
  EntityStatic* getItemByID(std::int32_t databaseId) const {  // tokens share the ids of items
    const auto place = static_cast<std::uint32_t>(databaseId);
    EntityStatic* found = place < itemsById_.size() ? itemsById_[place] : nullptr;
    return found ? found : findItem(databaseId);
  }
  TokenStatic* token(std::int32_t staticId) const;
  const TimeStampStatic* timeStamp(std::int32_t staticId) const;  // made up for a negative id
  StructureStatic* structure(std::int32_t databaseId) const;      // throws when the id is something else
  DecorationStatic* decoration(std::int32_t databaseId) const;    // the same
  MonsterStatic* monster(std::int32_t databaseId) const;          // the same
  MonsterGene* gene(std::int32_t databaseId) const;
  RecipeStatic* recipe(std::int32_t id) const { return recipes.Get(id); }
  ChromaticFragmentStatic* fragment(std::int32_t id) const { return fragments.Get(id); }
  IslandStatic* island(std::int32_t id) const { return islands.Get(id); }
  QuestStatic* quest(std::int32_t id) const { return quests.Get(id); }
  QuestStatic* achievement(std::int32_t id) const { return achievements.Get(id); }
  XPTable* xpTable(std::int32_t id) const { return xpTables.Get(id); }
  LootTableStatic* lootTable(std::int32_t id) const { return lootTables.Get(id); }
  PortraitStatic* portrait(std::int32_t id) const { return portraits.Get(id); }
  SpinnerBoardStatic* spinnerBoard(std::int32_t id) const { return spinnerBoards.Get(id); }

  // --- whole tables
  const std::map<std::int32_t, std::shared_ptr<EntityStatic>>& itemList() const { return items_; }

  // --- what belongs together; none, or -1, when nothing does
  std::int32_t geneIndex(std::int32_t id) const;
  const ChromaticFragmentStatic* GetFragmentByColor(ChromaticColor color) const;
  std::int32_t findItem(const std::string& name) const;
  const RecipeStatic* getRecipeForEntity(std::int32_t entityId) const;  // the one of the lowest level
  const StructureStatic* getStructureForRecipe(const RecipeStatic* recipe) const;
  const RecipeIndex& recipeIndex() const;  // good until the catalogue changes
  EntityList itemsOfType(EntityType type) const;

  // --- those of a list that pass, in its order
  static EntityList filterVisible(const EntityList& items, bool visible);
  static EntityList filterStoreVisible(const EntityList& items, bool visible);
  static EntityList filterType(const EntityList& items, EntityType type);
  static EntityList filterLevel(const EntityList& items, std::int32_t minLevel, std::int32_t maxLevel);
  static EntityList filterOrderFlag(const EntityList& items, bool flag);  // never locked ones
  static EntityList filterExcludedList(const EntityList& items, const EntityList& excluded);  // by their ids
  static EntityList filterExcludedListRef(const EntityList& items,
                                          const std::vector<EntityStaticDbRef>& excluded);
  static EntityList filterCost(const EntityList& items, std::int32_t costDatabaseId, std::int32_t minCost,
                               std::int32_t maxCost, std::int32_t islandId);
  static EntityList filterCoinValue(const EntityList& items, std::int32_t minCost, std::int32_t maxCost,
                                    std::int32_t islandId);

  // --- tables for spreadsheets, for those who balance the game
  std::string generateRecipeCSV() const;
  std::string generateStructureCSV() const;
  std::string generateItemCSV() const;
  std::string generateRecipeBooksCSV() const;
  std::string generateLootTableCSV() const;

  // Recipes, fragments, loot tables, genes, portraits and spinner boards stand among the items as well.
  RuntimeDataLookup<RecipeStatic> recipes;
  RuntimeDataLookup<ChromaticFragmentStatic> fragments;
  RuntimeDataLookup<IslandStatic> islands;
  RuntimeDataLookup<QuestStatic> quests;
  RuntimeDataLookup<QuestStatic> achievements;
  RuntimeDataLookup<XPTable> xpTables;
  RuntimeDataLookup<LootTableStatic> lootTables;
  std::vector<std::shared_ptr<MonsterGene>> monsterGenes;
  RuntimeDataLookup<PortraitStatic> portraits;
  RuntimeDataLookup<SpinnerBoardStatic> spinnerBoards;
  std::map<std::int32_t, std::shared_ptr<Offer>> offers;
  std::shared_ptr<PlayerStateStatic> playerStaticState;
  std::shared_ptr<DailyQuestStaticState> dailyStaticState;

  // Only in a catalogue that comes from the content. One monster has one place, which may be empty.
  std::vector<std::shared_ptr<IslandDataContainer>> islandContainers;
  std::vector<std::shared_ptr<MonsterDataContainer>> monsterContainers;

 private:
  void linkQuests();
  void raiseMinVersions();
  std::int32_t versionOf(const QuestStatic& quest) const;  // from which it can be done
  std::int32_t versionOf(const QuestGoal& goal) const;
  void removeLaterEntries(std::int32_t running);
  EntityStatic* findItem(std::int32_t id) const;

  std::map<std::int32_t, std::shared_ptr<EntityStatic>> items_;  // every entry, of whatever kind, in order
  // Those with usual ids again, each at its own: nothing is asked more often.
  std::vector<EntityStatic*> itemsById_;
  mutable std::optional<RecipeIndex> recipeIndex_;  // made when it is asked for
};

}  // namespace quav
