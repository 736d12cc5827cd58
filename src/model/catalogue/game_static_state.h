#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <unordered_map>
#include <vector>

#include "foundation/collections/runtime_data_lookup.h"
#include "model/catalogue/entity_type.h"

namespace quav {

class ChromaticFragmentStatic;
class DailyQuestStaticState;
class DecorationStatic;
class EntityStatic;
class IslandStatic;
class LootTableStatic;
class MonsterGene;
class MonsterStatic;
class Offer;
class PlayerStateStatic;
class PortraitStatic;
class QuestStatic;
class RecipeStatic;
class SpinnerBoardStatic;
class StructureStatic;
class TimeStampStatic;
class TokenStatic;
class XPTable;

// The static catalogue: every definition that client and server share. It is built once and then replaced as a
// whole. Whatever stood in one lives on for as long as the process does, because references keep what they have
// found: so take definitions out only with the operations here.
class GameStaticState {
 public:
  GameStaticState() = default;
  GameStaticState(const GameStaticState&) = delete;
  ~GameStaticState();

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
    const auto found = itemsById_.find(databaseId);
    return found == itemsById_.end() ? tokenAsItem(databaseId) : found->second;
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
  const std::map<std::int32_t, std::shared_ptr<Offer>>& offerList() const { return offers; }
  const std::vector<std::shared_ptr<MonsterGene>>& monsterGeneList() const { return monsterGenes; }
  const std::vector<std::shared_ptr<ChromaticFragmentStatic>>& getfragments() const { return fragments.GetList(); }
  const std::vector<std::shared_ptr<IslandStatic>>& islandList() const { return islands.GetList(); }
  const std::vector<std::shared_ptr<QuestStatic>>& questList() const { return quests.GetList(); }
  const std::vector<std::shared_ptr<QuestStatic>>& achievementList() const { return achievements.GetList(); }
  const std::vector<std::shared_ptr<LootTableStatic>>& getLootTables() const { return lootTables.GetList(); }
  const std::vector<std::shared_ptr<PortraitStatic>>& portraitList() const { return portraits.GetList(); }
  const std::vector<std::shared_ptr<SpinnerBoardStatic>>& getSpinnerBoards() const { return spinnerBoards.GetList(); }
  const PlayerStateStatic* getPlayerStaticState() const { return playerStaticState.get(); }
  const DailyQuestStaticState* getDailyQuestStaticState() const { return dailyStaticState.get(); }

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

 private:
  EntityStatic* tokenAsItem(std::int32_t id) const;

  std::map<std::int32_t, std::shared_ptr<EntityStatic>> items_;  // every entry, of whatever kind, in order
  std::unordered_map<std::int32_t, EntityStatic*> itemsById_;    // the same, to be found faster
};

}  // namespace quav
