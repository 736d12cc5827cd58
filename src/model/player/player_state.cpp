#include "model/player/player_state.h"

#include "base/numbers.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/game_server_state_base.h"
#include "model/player/friend.h"
#include "model/player/island.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/mail/token_box.h"
#include "model/rules/market/player_market.h"
#include "model/rules/quests/quest.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"

namespace quav {
namespace {

QuestPtr lastOfDefinition(const std::vector<QuestPtr>& quests, std::int32_t definitionId) {
  const auto found = std::find_if(quests.rbegin(), quests.rend(), [definitionId](const QuestPtr& quest) {
    return quest->getStaticQuest() && quest->getDatabaseID() == definitionId;
  });
  return found == quests.rend() ? nullptr : *found;
}

}  // namespace

PlayerState::PlayerState() : PlayerState(GameServerStateBase::Instance().internalNow()) {
  myGlobalRNG = RNG::create(RNG::createSeed());
  questRNG = myGlobalRNG.createRNG();
  serverRNG = myGlobalRNG.createRNG();
  market = std::make_shared<PlayerMarket>(tuning().marketStartingSlots);
  mailbox = std::make_shared<Mailbox>();
  for (const InventoryEntityPtr& entry : tuning().StartingInventory) inventory.internalSetItem(*entry);
  for (const IslandStaticDbRef& island : tuning().StartingIslands) addIslandGridless(island.Id());
}

PlayerState::PlayerState(ServerTime now) : testerAccountCreation(now), sessionStart(now) {}
PlayerState::~PlayerState() = default;

std::shared_ptr<PlayerState> PlayerState::deepCopy() const {
  auto copy = std::make_shared<PlayerState>(GameServerStateBase::Instance().getClientVersion(), toJson());
  // What was written counts this session up to now. The copy goes on counting from where this player began.
  copy->activeTime = activeTime;
  copy->sessionStart = sessionStart;
  // These are in no save.
  copy->latestPaper = latestPaper;
  for (const auto& [userId, one] : friendMap) copy->friendMap[userId] = std::make_shared<Friend>(*one);
  return copy;
}

// --- ids

std::int32_t PlayerState::generateInstanceId() {
  return instanceIdCounter = wrappingAdd(instanceIdCounter, 1);
}

std::int32_t PlayerState::generateQuestId() {
  const bool isSeparate = info.staticDataVersion >= dataSince::separateQuestIds;
  return questIdCounter =
             isSeparate ? wrappingSubtract(questIdCounter, 2) | 1 : wrappingSubtract(questIdCounter, 1);
}

std::int32_t PlayerState::generateServerQuestId() {
  const bool isSeparate = info.staticDataVersion >= dataSince::separateQuestIds;
  return isSeparate ? serverQuestIdCounter = wrappingSubtract(serverQuestIdCounter, 2)
                    : questIdCounter = wrappingSubtract(questIdCounter, 1);
}

// --- quests

QuestPtr PlayerState::getQuest(std::int32_t questId) const { return lastOfDefinition(activeQuests, questId); }
QuestPtr PlayerState::getAchievement(std::int32_t achievementId) const {
  return lastOfDefinition(activeAchievements, achievementId);
}

// --- friends

void PlayerState::addFriend(std::shared_ptr<Friend> newFriend) {
  const std::string userId = newFriend->userId;
  friendMap.try_emplace(userId, std::move(newFriend));
}

// --- bonus boards

std::shared_ptr<SpinnerBoardProgress> PlayerState::getBoardProgress(std::int32_t boardId) const {
  const auto found = spinnerData.spinnerBoardProgress.find(boardId);
  return found == spinnerData.spinnerBoardProgress.end() ? nullptr : found->second;
}

void PlayerState::registerActiveBoard(std::shared_ptr<SpinnerBoardProgress> newBoard) {
  spinnerData.dailyBoardId = newBoard->currentBoardId;
  spinnerData.spinnerBoardProgress[newBoard->currentBoardId] = std::move(newBoard);
}

std::int32_t PlayerState::getConsecutiveDays(ServerTime when) const {
  const ServerTime nextSpin = getNextDailySpin();
  const bool isFull =
      spinnerData.consecutiveDays == CONSECUTIVE_DAYS_RESTART && when.isEqualOrAfter(nextSpin);
  const bool isBroken = when.isAfter(nextSpin.nextDay());
  return isFull || isBroken ? 0 : spinnerData.consecutiveDays;
}

}  // namespace quav
