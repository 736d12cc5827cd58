// The catalogue that the game runs with, built from the content.

#include "base/log.h"
#include "model/catalogue/all_data.h"
#include "model/catalogue/daily_quest_static_state.h"
#include "model/catalogue/entities/chromatic_fragment_static.h"
#include "model/catalogue/entities/monster_data_container.h"
#include "model/catalogue/entities/monster_gene.h"
#include "model/catalogue/entities/portrait_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_data_container.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/loot_table_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/catalogue/spinner_board_static.h"
#include "model/catalogue/xp_table.h"
#include "model/player/coupon_list.h"
#include "model/rules/quests/quest_static.h"

namespace quav {
namespace {

// Lets the islands know the monsters that can live there. What is missing only costs its own place.
void settle(const MonsterDataContainer& container, const AllData& data) {
  const MonsterStatic& monster = *container.MonsterInfo;
  for (const auto& [islandRef, islandData] : container.IslandData) {
    const auto island = data.Islands.FindByDatabaseID(islandRef.Id());
    if (!island) {
      Log::error("ERROR: {} has an entry created for some teleport data, but no data has been assigned.",
                 monster.name());
      continue;
    }
    MonsterTeleportData teleport;
    teleport.targetMonsterId = monster.getDatabaseID();
    island->IslandInfo->internalAddMonsterMap(monster, teleport);
    island->IslandInfo->internalAddMonsterIslandDataMap(monster, islandData);
  }
}

template <class T>
void addAll(RuntimeDataLookup<T>& table, const DatabaseIDGenerator<T>& list) {
  for (const auto& definition : list.Items) table.Add(definition);
}

}  // namespace

std::shared_ptr<GameStaticState> GameStaticState::BuildFromDataRuntime() {
  auto catalogue = std::make_shared<GameStaticState>();
  const std::shared_ptr<AllData> data = AllData::Instance();
  if (!data) {
    Log::warning("Could not find AllData in scene");
    return catalogue;
  }
  catalogue->playerStaticState = data->PlayerStateStaticData;
  catalogue->dailyStaticState = data->DailyQuestStatic;

  catalogue->islandContainers = data->Islands.Items;
  for (const auto& container : data->Islands.Items) catalogue->addIsland(container->IslandInfo);
  for (const auto& entry : data->Entities.Items) {
    const std::int32_t id = entry->getDatabaseID();
    if (const auto held = catalogue->itemList().find(id); held != catalogue->itemList().end()) {
      Log::error("Duplicate ID in entities: {} | {} => {}", id, held->second->name(), entry->name());
    }
    catalogue->addEntity(entry);
    if (entry->getType() == EntityType::MONSTER) {
      const auto container = data->Monsters.FindByDatabaseID(id);
      catalogue->monsterContainers.push_back(container);
      if (container) {
        settle(*container, *data);
      } else {
        Log::error("Missing monster data for {} Database ID: {}", entry->name(), id);
      }
    } else if (const auto board = std::dynamic_pointer_cast<SpinnerBoardStatic>(entry)) {
      catalogue->spinnerBoards.Add(board);
    }
  }
  addAll(catalogue->recipes, data->Recipes);
  addAll(catalogue->quests, data->Quests);
  addAll(catalogue->xpTables, data->xpTables);
  addAll(catalogue->lootTables, data->lootTables);
  catalogue->monsterGenes = data->monsterGenes.Items;
  addAll(catalogue->achievements, data->Achievements);
  addAll(catalogue->portraits, data->Portraits);
  addAll(catalogue->fragments, data->fragments);
  if (data->Coupons) catalogue->offers = data->Coupons->coupons;
  catalogue->linkQuests();
  return catalogue;
}

IslandDataContainer* GameStaticState::islandContainer(std::int32_t id) const {
  for (const auto& container : islandContainers) {
    if (container->getDatabaseID() == id) return container.get();
  }
  return nullptr;
}

MonsterDataContainer* GameStaticState::monsterContainer(std::int32_t id) const {
  for (const auto& container : monsterContainers) {
    if (container && container->getDatabaseID() == id) return container.get();
  }
  return nullptr;
}

}  // namespace quav
