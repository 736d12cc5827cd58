#include "commands/quests/daily.h"

#include "base/containers.h"
#include "model/catalogue/daily_quest_static_state.h"
#include "model/catalogue/game_static_state.h"
#include "model/game/game_server_state_base.h"
#include "model/player/player_state.h"
#include "model/rules/prices.h"
#include "model/rules/quests/quest_manager.h"

namespace quav {
namespace {

const DailyQuestStaticState& daily() {
  return *GameServerStateBase::Instance().getStaticData()->dailyStaticState;
}

bool hasRoom(PlayerState& player) {
  return QuestManager::Instance().getNumDailyQuests(player) < daily().maxDailyQuests;
}

void tellScreens() {
  if (GameServerStateBase::isForFrontEnd) QuestManager::Instance().DailyQuestsUpdated();
}

}  // namespace

// --- asking for them

ValidationCode GameRequestQuests::checkValidity(PlayerState& player) {
  return player.info.level < daily().dailyUnlockLevel ? ValidationCode::INSUFFICIENT_LEVEL
                                                      : ValidationCode::SUCCESS;
}

void ResponseRequestQuests::ownKeys(JsonKeys& json) {
  if (json.reading()) {
    const std::int32_t format = json.reading()->getInt("dataFormat");
    for (const JsonObject& quest : json.reading()->getJsonArray("data").objects())
      quests.push_back(Quest::Create(format, quest, false));
  } else {
    JsonArrayBuilder array;
    for (const QuestPtr& quest : quests) array.add(quest->toJson());
    json.writing()->add("dataFormat", 0).add("data", array);
  }
}

void ResponseRequestQuests::internalProcess(PlayerState& player, MetricsData&) {
  std::erase_if(player.activeQuests, [&](const QuestPtr& active) {
    return contains(quests, active->getDatabaseID(), &Quest::getDatabaseID);
  });
  for (const QuestPtr& quest : quests) {
    if (hasRoom(player)) QuestManager::Instance().addQuest(player, quest, false);
  }
  tellScreens();
}

// --- replacing one

ValidationCode GameReplaceDailyQuest::checkValidity(PlayerState& player) {
  const QuestPtr quest = player.getQuest(instanceId);
  if (!quest) return ValidationCode::QUEST_INVALID;
  if (!quest->isGenerated()) return ValidationCode::QUEST_IS_NOT_GENERATED;
  if (quest->IsDone()) return ValidationCode::DAILY_QUEST_ALREADY_COMPLETED;
  return canPay(player, cost(player));
}

InventoryEntityList GameReplaceDailyQuest::cost(PlayerState&) { return daily().replacementRequirements; }

void GameReplaceDailyQuest::internalProcess(PlayerState& player, MetricsData&) {
  const QuestPtr quest = player.getQuest(instanceId);
  if (!quest || !quest->isGenerated()) return;
  QuestManager::Instance().removeQuest(player, quest);
  player.removeItems(PlayerState::InventoryType::Default, cost(player));
}

void ResponseReplaceDailyQuest::ownKeys(JsonKeys& json) {
  if (json.writing()) {
    if (newDailyQuest) json.writing()->add("data", newDailyQuest->toJson());
  } else if (json.reading()->containsKey("data")) {
    newDailyQuest =
        Quest::Create(json.reading()->getInt("dataFormat"), json.reading()->getJsonObject("data"), false);
  }
}

void ResponseReplaceDailyQuest::internalProcess(PlayerState& player, MetricsData&) {
  if (newDailyQuest && hasRoom(player)) QuestManager::Instance().addQuest(player, newDailyQuest, false);
  tellScreens();
}

}  // namespace quav
