#include "model/rules/new_player.h"

#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/grid_static.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/player_scope.h"
#include "model/player/entities/limited_collection_timer.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/island.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/mail/token_box.h"
#include "model/rules/orders.h"
#include "model/rules/quests/quest_manager_base.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"
#include "model/rules/work_results.h"

namespace quav {

void setupServerStateForNewPlayer(const std::shared_ptr<PlayerState>& player) {
  const ActivePlayerScope scope(player);
  const GameServerStateBase& game = GameServerStateBase::Instance();
  QuestManagerBase& quests = game.getQuestManager();
  for (const auto& quest : game.getStaticData()->quests.GetList()) {
    if (quest->hasProperty(QuestStatic::PROP_INITIAL)) quests.addQuest(*player, Quest::Create(*quest), false);
  }
  for (const auto& achievement : game.getStaticData()->achievements.GetList()) {
    if (achievement->hasProperty(QuestStatic::PROP_INITIAL)) {
      quests.addQuest(*player, Quest::Create(*achievement), true);
    }
  }
  for (const IslandStaticDbRef& start : tuning().StartingIslands) {
    const IslandStatic* definition = start.Object();
    if (!definition) throw NotFoundError(fmt::format("the catalogue has no starting island {}", start.Id()));
    for (const auto& [gridId, grid] : definition->grids) {
      if (grid->UnlockAtLevel > 1 && getClientVersion() >= clientSince::gridsByLevel) continue;
      // No time: whatever starts now is long done, so that a new player can collect it at once.
      player->addGridPopulated(start.Id(), gridId, ServerTime());
    }
  }
  player->tokenBox = std::make_shared<TokenBox>();
  player->info.staticDataVersion = getStaticDataVersion();
  player->info.clientVersion = getClientVersion();
  player->info.clientHash = game.getClientHash();
}

void giveUpgradeOrders(const std::shared_ptr<PlayerState>& player) {
  const ActivePlayerScope scope(player);
  for (const WorldEntityPtr& item : player->getInstanceItems()) {
    const auto* structure = dynamic_cast<const Structure*>(item.get());
    const StructureStatic* definition = structure ? structure->getStructureStatic() : nullptr;
    if (definition && definition->canUpgrade() && !isBoat(*structure))
      giveNextOrder(*player, *structure, structure->islandDatabaseId);
  }
}

void createInitialGrid(PlayerState& player, Island& island, const IslandStatic& islandStatic,
                       const GridStatic& grid, ServerTime when) {
  const GameServerStateBase& game = GameServerStateBase::Instance();
  QuestManagerBase& quests = game.getQuestManager();
  for (const InitialEntityPlacement& placement : grid.initialEntities) {
    const EntityStatic* entry = placement.entity.Object();
    if (!entry) continue;  // it comes with a later version
    const WorldEntityPtr entity =
        createEntityInstanceFromStatic(*entry, player.myGlobalRNG, player.generateInstanceId());
    entity->scaleX = placement.scaleX;
    entity->scaleY = placement.scaleY;
    if (placement.startingLevel != 0) entity->setLevel(placement.startingLevel);
    island.addInstanceItemAtPosition(entity, islandStatic.getDatabaseID(), grid.gridId, placement.x,
                                     placement.y, placement.flip);

    if (auto* structure = dynamic_cast<Structure*>(entity.get())) {
      if (isBoat(*structure)) {
        quests.boatOrderIsReady(player, *structure, when);
      } else if (isCrystalSpawner(*structure)) {
        resultsCrystalSpawner(*structure, player, when);
      }
    } else if (auto* monster = dynamic_cast<Monster*>(entity.get())) {
      const OrderMap orders = quests.createQuestOrder(player, *monster, monster->islandDatabaseId);
      if (getStaticDataVersion() >= dataSince::ordersStartAtOnce) {
        for (const auto& [id, order] : orders) order->timer.start = game.getTime();
      }
      registerDynamicQuests(player, orders);
    }
  }
}

}  // namespace quav
