#include "commands/quests/progress.h"

#include "base/containers.h"
#include "model/player/player_state.h"
#include "model/rules/quests/quest.h"
#include "model/rules/quests/quest_event.h"

namespace quav {

// --- GameFreeQuestEvent

ValidationCode GameFreeQuestEvent::checkValidity(PlayerState&) {
  using enum QuestEventName;
  const bool isFree = trigger == VIEW_CREDITS || trigger == VIEW_MODE || trigger == USE_BULLETIN_BOARD;
  return isFree ? ValidationCode::SUCCESS : ValidationCode::REQUIREMENTS_NOT_MET;
}

void GameFreeQuestEvent::internalProcess(PlayerState& player, MetricsData&) {
  triggerEvent(player, {{trigger, 0}});
}

// --- GameQuestExpire

ValidationCode GameQuestExpire::checkValidity(PlayerState& player) {
  const QuestPtr quest = player.getQuest(instanceId);
  return quest && quest->timer.hasExpired(when) ? ValidationCode::SUCCESS : ValidationCode::QUEST_INVALID;
}

void GameQuestExpire::internalProcess(PlayerState& player, MetricsData&) {
  std::erase(player.activeQuests, player.getQuest(instanceId));
}

// --- GameQuestViewed, ResponseQuestComplete

void GameQuestViewed::internalProcess(PlayerState& player, MetricsData&) {
  for (const std::int32_t id : questIds) {
    if (const QuestPtr quest = player.getQuest(id)) quest->isNew = false;
  }
}

void ResponseQuestComplete::internalProcess(PlayerState& player, MetricsData&) {
  for (const QuestPtr& quest : player.activeQuests) {
    if (contains(questIds, quest->getDatabaseID())) quest->recursivelyComplete();
  }
}

}  // namespace quav
