#pragma once

#include <cstdint>
#include <map>
#include <memory>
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
// whole; its definitions live on, since references keep what they have found.
class GameStaticState {
 public:
  GameStaticState();
  ~GameStaticState();

  // --- building
  void registerItem(std::shared_ptr<EntityStatic> entry);       // takes the place of one with the same id
  void registerItemLoose(std::shared_ptr<EntityStatic> entry);  // leaves one with the same id in place
  void addEntity(std::shared_ptr<EntityStatic> entry);          // throws when there is one with the same id

  // --- by id; none when there is no such definition
  EntityStatic* getItemByID(std::int32_t databaseId) const;  // tokens share the ids of items
  const TokenStatic* token(std::int32_t staticId) const;
  StructureStatic* structure(std::int32_t databaseId) const;    // throws when the id is something else
  DecorationStatic* decoration(std::int32_t databaseId) const;  // the same

  std::map<std::int32_t, std::shared_ptr<EntityStatic>> items;  // every entry, of whatever kind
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
};

}  // namespace quav
