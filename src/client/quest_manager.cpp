#include "client/quest_manager.h"

#include "client/game_server_state.h"
#include "model/player/player_state.h"

namespace quav {

QuestManager& QuestManager::Instance() {
  return static_cast<QuestManager&>(GameServerState::Instance().getQuestManager());
}

void QuestManager::triggerEventUpdate(const QuestPtr& quest, const QuestGoal* completedGoal) {
  if (GameServerState::isForFrontEnd) QuestUpdate(quest, completedGoal);
}

void QuestManager::triggerAchievementUpdate(const QuestPtr& quest, const QuestGoal* completedGoal) {
  AchievementUpdate(quest, completedGoal);
}

void QuestManager::collectQuest(PlayerState& player, const QuestPtr& quest) {
  const std::size_t before = player.activeQuests.size();
  QuestManagerBase::collectQuest(player, quest);
  if (GameServerState::isForFrontEnd && player.activeQuests.size() >= before) QuestReplaced();
}

}  // namespace quav
