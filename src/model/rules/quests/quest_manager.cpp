#include "model/rules/quests/quest_manager.h"

#include "model/game/game_server_state_base.h"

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

}  // namespace quav
