#include "services/achievement_manager.h"

#include "base/log.h"
#include "client/game_server_state.h"
#include "client/sign_in/gp_manager.h"
#include "model/catalogue/game_static_state.h"
#include "model/player/player_state.h"
#include "model/rules/quests/quest_manager.h"
#include "model/rules/quests/quest_static.h"

namespace quav {

void AchievementManager::OnCreated() {
  GPManager::AuthSuccess().subscribe(this, &AchievementManager::ValidateAchievements);
  QuestManager::Instance().AchievementUpdate.subscribe(this, [this](const QuestPtr& quest, const QuestGoal*) {
    if (quest->IsDone()) ReportAchievement(*quest->data);
  });
  ValidateAchievements();
}

void AchievementManager::ValidateAchievements() {
  const GameServerState& game = GameServerState::Instance();
  if (!game.activePlayer) return;  // between two games
  for (const auto& achievement : game.getStaticData()->achievements.GetList()) {
    const std::int32_t id = achievement->getDatabaseID();
    const QuestPtr active = game.activePlayer->getAchievement(id);
    const bool isDone =
        active ? active->IsDone() : QuestManager::Instance().isQuestCollected(*game.activePlayer, id);
    if (!isDone) continue;
    Log::info("Resend Achievement: {}", achievement->name());
    ReportAchievement(*achievement);
  }
}

void AchievementManager::ReportAchievement(const QuestStatic& achievement) {
  const Ref<GPManager> account = GPManager::Instance();
  if (!account->IsAuthenticated() || !reported_.insert(achievement.databaseId).second) return;
  for (const AchievementStatic& entry : achievement.achievementData) {
    if (entry.platforms == PlatformEnum::Google && !entry.id.empty()) account->ReportAchievement(entry.id, 1);
  }
}

}  // namespace quav
