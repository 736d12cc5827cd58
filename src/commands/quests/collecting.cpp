#include "commands/quests/collecting.h"

#include "base/containers.h"
#include "base/numbers.h"
#include "model/catalogue/command_xp_enum.h"
#include "model/game/game_server_state_base.h"
#include "model/game/metrics_data.h"
#include "model/player/player_state.h"
#include "model/rules/placement.h"
#include "model/rules/prices.h"
#include "model/rules/quests/quest_event.h"
#include "model/rules/quests/quest_manager_base.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/versions.h"

namespace quav {
namespace {

QuestManagerBase& quests() { return GameServerStateBase::Instance().getQuestManager(); }

ValidationCode checkDone(const QuestPtr& quest, ServerTime when) {
  if (!quest) return ValidationCode::QUEST_INVALID;
  if (!quest->timer.isActiveAt(when)) return ValidationCode::QUEST_INACTIVE;
  return quest->IsDone() ? ValidationCode::SUCCESS : ValidationCode::QUEST_INCOMPLETE;
}

InventoryEntityList rewardsOf(const QuestPtr& quest) {
  return quest && quest->data ? quest->data->rewards : InventoryEntityList();
}

// Monsters and buildings find no place in the inventory.
void pay(PlayerState& player, const InventoryEntityList& rewards, CommandXPEnum kind) {
  for (const InventoryEntityPtr& reward : rewards) {
    const EntityType type = reward->getItemCategory();
    if (type != EntityType::STRUCTURE && type != EntityType::MONSTER)
      player.addItem(PlayerState::InventoryType::Default, *reward);
    player.addPiggybank(kind, cut32(sellValue({reward})));
  }
}

// --- what follows

// What follows a quest with an end has to be done by the same time.
QuestPtr makeNext(const Quest& quest, const QuestStatic& definition) {
  const QuestPtr next = Quest::Create(definition);
  if (quest.data->endTime > 0) next->timer = quest.timer;
  return next;
}

bool waitsFor(const Quest& quest, QuestEventName event) { return contains(quest.Events(), event); }

void tellLevel(PlayerState& player, const Quest& next, ServerTime when) {
  if (getStaticDataVersion() < dataSince::levelTold || !waitsFor(next, QuestEventName::PLAYER_LEVEL)) return;
  quests().triggerEvent(player, when, {{QuestEventName::PLAYER_LEVEL, player.info.level}});
}

// Adds the quests that follow one. `brief` is told of each of them what it has missed.
template <class Brief>
void addNext(PlayerState& player, const Quest& quest, ServerTime when, Brief brief) {
  for (const QuestStatic* definition : quest.data->next) {
    if (!definition || quests().isQuestActiveOrCompleted(player, definition->getDatabaseID())) continue;
    const QuestPtr next = makeNext(quest, *definition);
    quests().addQuest(player, next, false);
    if (!quests().isQuestActive(player, definition->getDatabaseID())) continue;  // it is obsolete
    if (waitsFor(*next, QuestEventName::STRUCTURE_OWNED)) quests().updateOwnedStructures(player, when);
    brief(*next);
  }
}

}  // namespace

// --- GameQuestCollect

ValidationCode GameQuestCollect::checkValidity(PlayerState& player) {
  return checkDone(player.getQuest(instanceId), when);
}

InventoryEntityList GameQuestCollect::reward(PlayerState& player) {
  return rewardsOf(player.getQuest(instanceId));
}

void GameQuestCollect::internalProcess(PlayerState& player, MetricsData& metrics) {
  const QuestPtr quest = player.getQuest(instanceId);
  if (!quest || !quest->data) return;
  pay(player, quest->data->rewards, CommandXPEnum::QUEST_STANDARD);
  quests().collectQuest(player, quest);
  addNext(player, *quest, when, [&](const Quest& next) {
    for (const QuestEventBatch& events : quest->passedEvents) triggerEvent(player, events);
    tellLevel(player, next, when);
  });
  metrics.add("quest", quest.get());
  metrics.add("rewards", quest->data->rewards);
}

// --- GameAchievementCollect

ValidationCode GameAchievementCollect::checkValidity(PlayerState& player) {
  return checkDone(player.getAchievement(instanceId), when);
}

InventoryEntityList GameAchievementCollect::reward(PlayerState& player) {
  return rewardsOf(player.getAchievement(instanceId));
}

void GameAchievementCollect::internalProcess(PlayerState& player, MetricsData& metrics) {
  const QuestPtr achievement = player.getAchievement(instanceId);
  if (!achievement || !achievement->data) return;
  pay(player, achievement->data->rewards, CommandXPEnum::QUEST_ACHIEVEMENT);
  quests().collectAchievement(player, achievement);
  for (const QuestStatic* definition : achievement->data->next) {
    if (!definition) continue;
    const QuestPtr next = player.activeAchievements.emplace_back(makeNext(*achievement, *definition));
    tellLevel(player, *next, when);
  }
  metrics.add("achievement", achievement.get());
  metrics.add("rewards", achievement->data->rewards);
}

// --- GameFreeQuestCollect

ValidationCode GameFreeQuestCollect::checkValidity(PlayerState& player) {
  using enum QuestEventName;
  if (!player.getQuest(instanceId)) return ValidationCode::QUEST_INVALID;
  const bool isFree = trigger == TUTORIAL_COMPLETE || trigger == VIEW_CREDITS || trigger == VIEW_MODE;
  return isFree ? ValidationCode::SUCCESS : ValidationCode::REQUIREMENTS_NOT_MET;
}

InventoryEntityList GameFreeQuestCollect::reward(PlayerState& player) {
  return rewardsOf(player.getQuest(instanceId));
}

void GameFreeQuestCollect::internalProcess(PlayerState& player, MetricsData& metrics) {
  const QuestPtr quest = player.getQuest(instanceId);
  if (!quest || !quest->data) return;
  triggerEvent(player, {{trigger, 0}});
  for (const InventoryEntityPtr& reward : quest->data->rewards) {
    if (!isPlaceable(reward->entity)) player.addItem(PlayerState::InventoryType::Default, *reward);
  }
  quests().collectQuest(player, quest);
  addNext(player, *quest, when, [](const Quest&) {});
  if (quest->data->next.empty() && trigger == QuestEventName::TUTORIAL_COMPLETE)
    player.info.tutorialComplete = true;
  metrics.add("quest", quest.get());
  metrics.add("rewards", quest->data->rewards);
}

}  // namespace quav
