#include "menus/goals/daily_goals.h"

#include <vector>

#include "client/game_server_state.h"
#include "commands/quests/daily.h"
#include "commands/quests/progress.h"
#include "model/player/player_state.h"
#include "model/rules/quests/quest_manager.h"
#include "ui/actions/player_action.h"

namespace quav {

void SendDailyQuestRequest() {
  PlayerState& player = *GameServerState::Instance().activePlayer;
  const bool hasNone = QuestManager::Instance().getNumDailyQuests(player) == 0;
  act<GameRequestQuests>({.showsError = false}, hasNone);
}

void dropExpiredQuests() {
  const GameServerState& game = GameServerState::Instance();
  const ServerTime now = game.getTime();
  std::vector<QuestPtr> expired = game.activePlayer->activeQuests;
  std::erase_if(expired, [now](const QuestPtr& quest) { return !quest->timer.hasExpired(now); });
  bool wasDaily = false;
  for (const QuestPtr& quest : expired) {
    if (act<GameQuestExpire>({.showsError = false}, quest->getDatabaseID())) wasDaily |= quest->isGenerated();
  }
  if (wasDaily) SendDailyQuestRequest();
}

}  // namespace quav
