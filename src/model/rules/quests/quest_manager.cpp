#include "model/rules/quests/quest_manager.h"

#include "model/game/game_server_state_base.h"
#include "model/player/player_state.h"

namespace quav {

QuestManager& QuestManager::Instance() {
  return static_cast<QuestManager&>(GameServerStateBase::Instance().getQuestManager());
}

void QuestManager::triggerEventUpdate(const QuestPtr& quest, const QuestGoal* completedGoal) {
  if (GameServerStateBase::isForFrontEnd) QuestUpdate(quest, completedGoal);
}

void QuestManager::triggerAchievementUpdate(const QuestPtr& quest, const QuestGoal* completedGoal) {
  AchievementUpdate(quest, completedGoal);
}

void QuestManager::collectQuest(PlayerState& player, const QuestPtr& quest) {
  const std::size_t before = player.activeQuests.size();
  QuestManagerBase::collectQuest(player, quest);
  if (GameServerStateBase::isForFrontEnd && player.activeQuests.size() >= before) QuestReplaced();
}

}  // namespace quav
