#include <limits>
#include <map>

#include "base/containers.h"
#include "base/log.h"
#include "base/numbers.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/game/game_server_state_base.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/island.h"
#include "model/player/repair/save_repair.h"
#include "model/player/repair/upgrade_and_repair.h"
#include "model/rules/orders.h"
#include "model/rules/quests/quest_manager_base.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/roles.h"

namespace quav {
namespace {

// The items that an order asks for; none for each that the catalogue lacks.
std::vector<const EntityStatic*> wantedItems(const Quest& order) {
  std::vector<const EntityStatic*> items;
  for (const QuestGoal& goal : order.getStaticQuest()->goals.goals) {
    if (goal.eventName == QuestEventName::MONSTER_FEED_ORDER)
      items.push_back(findDefinition<EntityStatic>(cut32(goal.value)));
  }
  return items;
}

bool asksForWhatIsGone(const Quest& order) {
  return !order.getStaticQuest() || contains(wantedItems(order), nullptr);
}

// Tells the log what a monster cannot get.
bool isBroken(const Quest& order, std::int32_t highestLevel) {
  if (!order.getStaticQuest()) return true;
  bool isBroken = false;
  for (const EntityStatic* item : wantedItems(order)) {
    if (item && item->level <= highestLevel) continue;
    isBroken = true;
    if (!item) {
      Log::warning("Monster order included null item (removed)");
    } else {
      Log::warning("Monster order item wrong level: {}({}) Player: {}", item->entityName, item->level,
                   highestLevel);
    }
  }
  return isBroken;
}

}  // namespace

// Entities that share an instance id: the copy of each that stays so far, and those that go.
struct SaveRepair::Duplicates {
  std::map<std::int32_t, WorldEntityPtr> kept;
  std::vector<WorldEntityPtr> dropped;
};

void SaveRepair::sweepEntities() {
  Duplicates duplicates;
  // Who plays without a server has never signed in, and may want a monster to be that quiet.
  const bool hasBrokenVolumes = concerns(serverBrokenVolumes) &&
                                (serverBrokenVolumes.brokenIn(from) || player.info.lastLogin.isValid());
  for (const std::shared_ptr<Island>& island : player.getIslands()) {
    if (!island->staticData) {
      Log::error("island.getStaticData() is null: {}", island->islandDatabaseId);
      throw NotFoundError(fmt::format("the catalogue has no island {}", island->islandDatabaseId));
    }
    for (const WorldEntityPtr& entity : island->getItemsInCatalogueOrder()) {
      if (hasBrokenVolumes) repairVolume(*entity);
      if (auto structure = std::dynamic_pointer_cast<Structure>(entity)) {
        if (isTeleporter(*structure)) teleporter = structure;
        repairStructure(*structure);
      } else if (auto* monster = dynamic_cast<Monster*>(entity.get())) {
        repairMonster(*monster);
      }
      findDuplicate(entity, duplicates);
    }
  }
  for (const WorldEntityPtr& entity : duplicates.dropped) {
    player.getIslandByID(entity->islandDatabaseId)->removeInstanceItem(*entity);
    Log::warning("Remove a duplicate entity: {} - id: {} level: {}", player.info.userGameId,
                 entity->instanceId, entity->getLevel());
  }
  // The player may have known the wrong copy.
  if (duplicates.dropped.empty()) return;
  for (const std::shared_ptr<Island>& island : player.getIslands()) player.fillEntityMap(*island);
  // Nor is a copy that stands on an island in storage, whatever the other one was.
  for (const WorldEntityPtr& dropped : duplicates.dropped) {
    const WorldEntityPtr& kept = duplicates.kept[dropped->instanceId];
    if (!player.inStorage(*kept) || kept->inLimbo()) continue;
    player.removeFromStorage(kept, kept->islandDatabaseId, kept->gridId, kept->x, kept->y, kept->getFlip());
  }
}

void SaveRepair::repairVolume(WorldEntity& entity) {
  constexpr std::int32_t quietest = 17, loudest = 100;
  if (entity.volume >= quietest && entity.volume <= loudest) return;
  Log::warning("Fix a broken volume, was {}: {}", entity.volume, player.info.userGameId);
  entity.volume = loudest;
  changed = true;
}

void SaveRepair::replaceOrders(const OrderMap& orders) {
  registerDynamicQuests(player, orders);
  changed = true;
}

void SaveRepair::repairStructure(Structure& structure) {
  const StructureStatic* definition = structure.getStructureStatic();
  if (!definition) return;
  const bool isOld = concerns(serverCreateStructureUpgrades);
  if (isOld) structure.craftingQueue.updateMinimumSlots(definition->baseSlotCount);
  if (!definition->canUpgrade()) return;
  if (const QuestPtr order = getOrder(structure)) {
    if (to == from || !asksForWhatIsGone(*order)) return;
    player.removeOrder(structure.instanceId);
  } else if (!isOld) {
    return;
  }
  Log::warning("Fix a broken structure order: {} - eid: {} did: {}", player.info.userGameId,
               structure.instanceId, structure.staticData.Id());
  replaceOrders(GameServerStateBase::Instance().getQuestManager().createQuestOrder(
      player, structure, structure.islandDatabaseId));
}

void SaveRepair::repairMonster(Monster& monster) {
  if (!monster.getMonsterStatic()) return;
  const std::int32_t islandId = monster.islandDatabaseId;
  if (const QuestPtr order = getOrder(monster)) {
    const std::int32_t highestLevel =
        islandId == coreIslandId() ? player.info.level : std::numeric_limits<std::int32_t>::max();
    if (to == from || !isBroken(*order, highestLevel)) return;
    Log::warning("Fix a broken monster order: {}", player.info.userGameId);
    player.removeOrder(monster.instanceId);
  } else {
    Log::warning("Fix a broken monster order: {} => {}", player.info.userGameId, islandId);
  }
  replaceOrders(
      GameServerStateBase::Instance().getQuestManager().createQuestOrder(player, monster, islandId));
}

void SaveRepair::findDuplicate(const WorldEntityPtr& entity, Duplicates& duplicates) {
  WorldEntityPtr& kept = duplicates.kept[entity->instanceId];
  if (!kept) {
    kept = entity;
    return;
  }
  bool isBetter;
  if (entity->inLimbo() || kept->inLimbo()) {
    // A monster lies in limbo while the teleporter sends it away.
    if (!teleporter) teleporter = player.findTeleporter();
    constexpr std::size_t travellerCell = 2;
    const std::vector<std::int32_t> none;
    const std::vector<std::int32_t>& cells = teleporter ? teleporter->craftingQueue.specializedData : none;
    const bool isTravelling = cells.size() > travellerCell && cells[travellerCell] == entity->instanceId;
    isBetter = entity->inLimbo() == isTravelling;
  } else if (entity->islandDatabaseId != kept->islandDatabaseId) {
    isBetter = entity->islandDatabaseId > kept->islandDatabaseId;
  } else {
    isBetter = entity->getLevel() > kept->getLevel();
  }
  duplicates.dropped.push_back(isBetter ? std::exchange(kept, entity) : entity);
  log("Duplicate entity");
  changed = true;
}

}  // namespace quav
