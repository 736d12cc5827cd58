#pragma once

#include <memory>
#include <vector>

#include "engine/scene/routine.h"
#include "foundation/content/object_ref.h"
#include "foundation/singletons/singleton_settings_asset.h"
#include "model/catalogue/database_id_generator.h"
#include "model/catalogue/menu_data.h"
#include "model/catalogue/store_catalog_configuration.h"

namespace quav {

class AssetKinds;
class ChromaticFragmentStatic;
class CouponList;
class DailyQuestStaticState;
class DecorationStatic;
class EntityStatic;
class IslandDataContainer;
class LootTableStatic;
class MonsterDataContainer;
class MonsterGene;
class PlayerStateStatic;
class PortraitStatic;
class QuestStatic;
class RecipeStatic;
class StructureStatic;
class XPTable;

// All definitions as the content has them, with what players see and hear of them. The catalogue is built
// from it. docs/catalogue.md says how it is written.
class AllData : public SingletonSettingsAssetWithPath<AllData> {
 public:
  static constexpr const char* SettingsAssetPath = "catalogue/AllData";

  // Loads it, makes it the current one and tells the game. Without it the game cannot start: the content
  // manager gets an error, so that the player can try again.
  static Routine<> PerformLoad(ObjectRef<AllData> reference);

  // Throws when anything in it is wrong.
  static std::shared_ptr<AllData> read(const Value& index, ContentContext& content);

  DatabaseIDGenerator<EntityStatic> Entities;  // every entry, of whatever kind
  DatabaseIDGenerator<StructureStatic> Structures;
  DatabaseIDGenerator<DecorationStatic> Decorations;
  DatabaseIDGenerator<IslandDataContainer> Islands;
  DatabaseIDGenerator<MonsterDataContainer> Monsters;
  DatabaseIDGenerator<ChromaticFragmentStatic> fragments;
  DatabaseIDGenerator<RecipeStatic> Recipes;
  DatabaseIDGenerator<XPTable> xpTables;
  DatabaseIDGenerator<LootTableStatic> lootTables;
  DatabaseIDGenerator<MonsterGene> monsterGenes;  // in the order in which menus show them
  DatabaseIDGenerator<QuestStatic> Quests;
  DatabaseIDGenerator<QuestStatic> Achievements;
  DatabaseIDGenerator<PortraitStatic> Portraits;
  std::shared_ptr<PlayerStateStatic> PlayerStateStaticData;
  std::shared_ptr<DailyQuestStaticState> DailyQuestStatic;
  std::shared_ptr<CouponList> Coupons;         // those of a player who has not heard from a server yet
  StoreCatalogConfiguration IAPConfiguration;  // what is sold for real money
  MenuData menuData;
  std::vector<SpriteRef> CachedSprites;  // whose pictures stay in memory
};

// A definition with all that its kind shares, as the index has it; what the definition says itself holds.
Value withShared(const Value& shared, const Value& definition);

// The kinds of assets that hold the catalogue.
void registerCatalogueKinds(AssetKinds& kinds);

}  // namespace quav
