#include "commands/command_table.h"
#include "commands/quests/collecting.h"
#include "commands/quests/daily.h"
#include "commands/quests/progress.h"
#include "model/game/command_registry.h"

namespace quav {

void addQuestCommands(CommandRegistry& registry) {
  registry.add<GameAchievementCollect>();
  registry.add<GameFreeQuestCollect>();
  registry.add<GameFreeQuestEvent>();
  registry.add<GameQuestCollect>();
  registry.add<GameQuestExpire>();
  registry.add<GameQuestViewed>();
  registry.add<GameReplaceDailyQuest>();
  registry.add<GameRequestQuests>();
  registry.add<ResponseQuestComplete>();
  registry.add<ResponseReplaceDailyQuest>();
  registry.add<ResponseRequestQuests>();
}

}  // namespace quav
