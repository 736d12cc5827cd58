#include "model/rules/quests/quest_manager_base.h"

#include <algorithm>

#include "base/containers.h"
#include "base/numbers.h"
#include "model/catalogue/entities/monster_gene.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/game_server_state_base.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/market/player_market.h"
#include "model/rules/orders.h"
#include "model/rules/quests/arrival_events.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"

namespace quav {
namespace {

bool hasQuest(const std::vector<QuestPtr>& quests, std::int32_t definitionId) {
  return std::ranges::any_of(quests,
                             [&](const QuestPtr& quest) { return quest->getDatabaseID() == definitionId; });
}

}  // namespace

// --- events

bool QuestManagerBase::triggerEvent(PlayerState& player, ServerTime when, const QuestEventBatch& events) {
  if (!active) return false;
  bool hasChanged = offer(player.activeQuests, events, when, &QuestManagerBase::triggerEventUpdate);
  const OrderMap orders = player.orderMap;
  for (const auto& [id, order] : orders) {
    const QuestGoal* completedGoal = nullptr;
    if (getOrder(player, id) != order) continue;
    if (order->processEvent(events, completedGoal)) hasChanged = true;
  }
  return offer(player.activeAchievements, events, when, &QuestManagerBase::triggerAchievementUpdate) ||
         hasChanged;
}

// `quests` is the player's own list, which may change meanwhile.
bool QuestManagerBase::offer(const std::vector<QuestPtr>& quests, const QuestEventBatch& events,
                             ServerTime when, Hook whenDone) {
  bool hasChanged = false;
  const std::vector<QuestPtr> before = quests;
  for (std::size_t i = 0; i < before.size(); ++i) {
    const QuestPtr& quest = before[i];
    const bool isStillThere = (i < quests.size() && quests[i] == quest) || contains(quests, quest);
    if (!isStillThere || !quest->data || quest->data->hasProperty(QuestStatic::PROP_DISABLED)) continue;
    if (!quest->timer.isActiveAt(when)) continue;
    const QuestGoal* completedGoal = nullptr;
    if (!quest->processEvent(events, completedGoal)) continue;
    hasChanged = true;
    if (quest->IsDone()) (this->*whenDone)(quest, completedGoal);
  }
  return hasChanged;
}

bool QuestManagerBase::triggerEvent(const QuestEvent& event, Quest& quest) {
  const QuestGoal* completedGoal = nullptr;
  return active && quest.processEvent({event}, completedGoal);
}

void QuestManagerBase::updateRetroactiveAchievements(const PlayerState& player,
                                                     const std::vector<QuestPtr>& achievements) {
  if (!active) return;
  const auto tell = [&](const QuestEventBatch& events) {
    for (const QuestPtr& achievement : achievements) {
      const QuestGoal* completedGoal = nullptr;
      if (achievement->processEvent(events, completedGoal))
        triggerAchievementUpdate(achievement, completedGoal);
    }
  };
  using enum QuestEventName;
  const GameServerStateBase& game = GameServerStateBase::Instance();
  for (const auto& island : game.getStaticData()->islands.GetList()) {
    if (!player.hasIsland(island->getDatabaseID())) continue;
    for (const MonsterPtr& monster : getPlayerMonsters(player, island->getDatabaseID())) {
      QuestEventBatch events = {{MONSTER_HATCH, monster->staticData.Id()},
                                {ISLAND_STATIC, monster->islandDatabaseId}};
      if (const MonsterStatic* definition = monster->getMonsterStatic()) {
        for (const MonsterGeneDbRef& gene : definition->genes) events.emplace_back(HATCH_ELEMENT, gene.Id());
      }
      tell(events);
    }
    for (const WorldEntityPtr& entity : player.getIslandItems(island->getDatabaseID())) {
      if (entity->getObjectType() != EntityType::DECORATION) continue;
      tell({{ENTITY_BUY, 0},
            {DECORATION_STATIC, entity->staticData.Id()},
            {ISLAND_STATIC, entity->islandDatabaseId}});
    }
  }

  std::int64_t startingCoins = 0;
  for (const InventoryEntityPtr& item : tuning().StartingInventory) {
    if (!isCoins(*item)) continue;
    startingCoins = item->count;
    break;
  }
  const InventoryEntityList items = player.inventory.getItemList();
  for (const InventoryEntityPtr& item : items) {
    const EntityStatic* definition = item->entity;
    if (!definition) continue;
    if (isCoins(*item)) {
      const std::int64_t earned = std::max<std::int64_t>(wrappingSubtract(item->count, startingCoins), 0);
      tell({{IN_INVENTORY, item->getDatabaseID(), cut32(earned)}});
    } else if (definition->getType() == EntityType::DECORATION) {
      tell({{ENTITY_BUY, 0}, {DECORATION_STATIC, item->getDatabaseID()}});
    }
  }
}

bool QuestManagerBase::updateOwnedStructures(PlayerState& player, ServerTime when) {
  bool hasChanged = false;
  for (const WorldEntityPtr& entity : player.getInstanceItems()) {
    if (!entity->staticData) continue;
    const QuestEventBatch events = ownedStructureEvents(player, *entity->staticData);
    if (!events.empty() && triggerEvent(player, when, events)) hasChanged = true;
  }
  return hasChanged;
}

// --- quests and achievements

void QuestManagerBase::addQuest(PlayerState& player, const QuestPtr& quest, bool isAchievement) {
  const bool isObsolete = quest->data && quest->data->isObsolete;
  if (isObsolete && GameServerStateBase::Instance().getStaticDataVersion() >= dataSince::obsoleteQuests)
    return;
  (isAchievement ? player.activeAchievements : player.activeQuests).push_back(quest);
  questAdded(quest);
}

void QuestManagerBase::collectQuest(PlayerState& player, const QuestPtr& quest) {
  removeQuest(player, quest);
  if (!quest->isGenerated()) player.collectedQuests.push_back(quest->getDatabaseID());
}

void QuestManagerBase::collectAchievement(PlayerState& player, const QuestPtr& quest) {
  std::erase(player.activeAchievements, quest);
  player.collectedQuests.push_back(quest->getDatabaseID());
}

void QuestManagerBase::removeQuest(PlayerState& player, const QuestPtr& quest) {
  std::erase(player.activeQuests, quest);
}

bool QuestManagerBase::isQuestActive(PlayerState& player, std::int32_t questId) const {
  return hasQuest(player.activeQuests, questId);
}

bool QuestManagerBase::isQuestCollected(PlayerState& player, std::int32_t questId) const {
  return contains(player.collectedQuests, questId);
}

bool QuestManagerBase::isQuestCompleted(PlayerState& player, std::int32_t questId) const {
  return contains(player.completedQuests, questId);
}

bool QuestManagerBase::isQuestActiveOrCompleted(PlayerState& player, std::int32_t questId) const {
  return isQuestActive(player, questId) || isQuestCollected(player, questId) ||
         isQuestCompleted(player, questId);
}

bool QuestManagerBase::isAchievementActiveOrCompleted(PlayerState& player, std::int32_t questId) const {
  return hasQuest(player.activeAchievements, questId) || isQuestCollected(player, questId) ||
         isQuestCompleted(player, questId);
}

// --- daily quests

std::vector<QuestPtr> QuestManagerBase::getDailyQuests(PlayerState& player) const {
  std::vector<QuestPtr> quests = player.activeQuests;
  std::erase_if(quests, [](const QuestPtr& quest) { return !quest->isGenerated(); });
  return quests;
}

std::int32_t QuestManagerBase::getNumDailyQuests(PlayerState& player) const {
  return static_cast<std::int32_t>(getDailyQuests(player).size());
}

std::int32_t QuestManagerBase::getNumUnlockedDailyQuests(PlayerState& player) const {
  const ServerTime now = GameServerStateBase::Instance().getTime();
  return static_cast<std::int32_t>(std::ranges::count_if(
      getDailyQuests(player), [now](const QuestPtr& quest) { return quest->timer.isActiveAt(now); }));
}

// --- orders

void QuestManagerBase::addOrder(PlayerState& player, const QuestPtr& order, const WorldEntity& entity) {
  player.addOrder(entity.instanceId, order);
}
void QuestManagerBase::addDynamicOrder(PlayerState& player, const QuestPtr& order, std::int32_t orderId) {
  player.addOrder(orderId, order);
}
void QuestManagerBase::removeOrder(PlayerState& player, const WorldEntity& entity) {
  player.removeOrder(entity.instanceId);
}
void QuestManagerBase::removeBoatOrder(PlayerState& player, const Structure& airship) {
  const QuestPtr order = getOrder(player, airship.instanceId);
  if (!order || !order->data) return;
  for (const QuestGoal& part : order->data->goals.goals) {
    if (part.eventName == QuestEventName::ORDER_PART) player.removeOrder(cut32(part.value));
  }
  player.removeOrder(airship.instanceId);
}

void QuestManagerBase::boatOrderIsReady(PlayerState& player, Structure& airship, ServerTime when) {
  constexpr std::int32_t secondsAway = 18 * 3600;
  if (player.market) {
    player.market->boatRequests.clear();
    player.market->boatAssists.clear();
  }
  CraftingQueue& queue = airship.craftingQueue;
  if (queue.specializedData.empty()) queue.specializedData.resize(1);
  queue.specializedData[0] = airshipAway;
  queue.internalClearQueue();
  const RecipeStatic* departing = tuning().airshipRecipeDeparting;
  if (!departing) throw NotFoundError("the catalogue has no recipe for the airship's departure");
  queue.internalAddCustom(*departing, secondsAway, when, 1.0);
}

}  // namespace quav
