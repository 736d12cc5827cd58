#include "base/containers.h"
#include "base/log.h"
#include "base/numbers.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/spinner_board_static.h"
#include "model/game/game_server_state_base.h"
#include "model/player/entities/structure.h"
#include "model/player/repair/save_repair.h"
#include "model/rules/levels.h"
#include "model/rules/market/player_market.h"
#include "model/rules/quests/quest_manager_base.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/roles.h"

namespace quav {
namespace {

constexpr std::int32_t diceQuestId = 297, nextDiceQuestId = 299;
constexpr std::int32_t teleporterQuestIds[] = {310, 311};
constexpr std::int32_t lostAchievementIds[] = {83, 89};

}  // namespace

// Finishes a quest that is active, and in any case counts it as collected.
void SaveRepair::finishQuest(std::int32_t questId) {
  if (const QuestPtr quest = player.getQuest(questId)) {
    if (quest->log) quest->log->result = true;
    GameServerStateBase::Instance().getQuestManager().collectQuest(player, quest);
  } else if (!contains(player.collectedQuests, questId)) {
    player.collectedQuests.push_back(questId);
  }
}

void SaveRepair::splitQuestIds() {
  const std::int32_t last = player.questIdCounter;
  player.questIdCounter = wrappingSubtract(last, 1) | 1;
  player.serverQuestIdCounter = last & ~1;
}

// Orders under an id that is not negative belong to an entity.
void SaveRepair::removeStrayOrders() {
  OrderMap orders = player.orderMap;
  std::erase_if(orders,
                [&](const auto& order) { return order.first < 0 || player.findItemInstance(order.first); });
  if (!orders.empty())
    Log::warning("Removing old orders for: {} - count: {}", player.info.userGameId, orders.size());
  for (const auto& [key, order] : orders) {
    Log::warning("Removed quest: \n{}", order->toJson());
    player.removeOrder(key);
  }
}

void SaveRepair::resetMarketSize() {
  constexpr std::int32_t brokenSize = 20;
  if (!player.market || player.market->size != brokenSize) return;
  player.market->size = tuning().marketStartingSlots;
  log("Fixing market size");
  changed = true;
}

void SaveRepair::handOutFavorites() {
  for (const std::int32_t id : player.selectRandomFavoriteMonsters({})) {
    player.favoriteMonster(player.findItemInstance(id).get(), true);
  }
  log("Handing out favorites on upgrade");
  changed = true;
}

void SaveRepair::finishTeleporterTutorial() {
  if (!teleporter || !teleporter->craftingQueue.peek()) return;
  if (std::ranges::none_of(teleporterQuestIds,
                           [&](std::int32_t id) { return player.getQuest(id) != nullptr; }))
    return;
  log("Fixing the teleporter tutorial");
  for (const std::int32_t id : teleporterQuestIds) finishQuest(id);
  changed = true;
}

void SaveRepair::moveTokenOntoBoard() {
  const auto progress = player.getActiveBoardProgress();
  if (!zodiacIsland() || player.spinnerData.dailyBoardId == 0 || !progress) return;
  const SpinnerBoardStatic* board = progress->getStaticData();
  if (!board || progress->position <= board->boardLength - 1) return;
  progress->advanceToken(0);
  log("fixing november spinnerboard");
  changed = true;
}

// Streaks once went on for ever. Every full one is worth a spin.
void SaveRepair::payOutStreak() {
  constexpr std::int32_t fullStreak = PlayerState::CONSECUTIVE_DAYS_RESTART;
  std::int32_t& days = player.spinnerData.consecutiveDays;
  if (days <= fullStreak) return;
  log("Fixing DailyStreak");
  player.addItem(PlayerState::InventoryType::Default, SpinnerSpinID(), days / fullStreak);
  days %= fullStreak;
  changed = true;
}

void SaveRepair::cutStreak() {
  constexpr std::int32_t fullStreak = PlayerState::CONSECUTIVE_DAYS_RESTART;
  std::int32_t& days = player.spinnerData.consecutiveDays;
  if (days <= 5 * fullStreak) return;
  log("Partially fixing DailyStreak");
  days = days % fullStreak + fullStreak;
}

void SaveRepair::finishDiceTutorial() {
  if (contains(player.collectedQuests, diceQuestId)) return;
  QuestPtr nextQuest;
  for (const QuestPtr& quest : player.activeQuests) {
    if (quest->getStaticQuest() && quest->getDatabaseID() == nextDiceQuestId && quest->IsDone())
      nextQuest = quest;
  }
  if (!nextQuest && !contains(player.collectedQuests, nextDiceQuestId)) return;
  log("Fixing the dice tutorial");
  finishQuest(diceQuestId);
  if (nextQuest) GameServerStateBase::Instance().getQuestManager().collectQuest(player, nextQuest);
  changed = true;
}

void SaveRepair::raiseHatcherySlots() {
  const std::shared_ptr<Structure> hatchery = player.findHatchery();
  if (!hatchery) return;
  const std::int32_t slots = hatchery->craftingQueue.slotCount;
  const std::int32_t due = newHatcherySlotCount(slots, player.info.level);
  if (slots >= due) return;
  Log::warning("Update hatchery slot count for {} from: {}, {}", player.info.userGameId, slots, due);
  hatchery->craftingQueue.slotCount = due;
}

void SaveRepair::restoreAchievements() {
  GameServerStateBase& game = GameServerStateBase::Instance();
  QuestManagerBase& quests = game.getQuestManager();
  for (const std::int32_t id : lostAchievementIds) {
    const QuestStatic* definition = game.getStaticData()->achievement(id);
    if (!definition) continue;
    const QuestPtr achievement = Quest::Create(*definition);
    if (!quests.isAchievementActiveOrCompleted(player, id)) quests.addQuest(player, achievement, true);
    if (player.info.level < 2 || quests.isQuestCollected(player, id) ||
        !quests.isQuestActiveOrCompleted(player, id)) {
      continue;
    }
    quests.collectAchievement(player, achievement);
    for (const QuestStatic* next : definition->next) {
      if (!next) continue;
      const QuestPtr following = Quest::Create(*next);
      if (definition->endTime >= 1) following->timer = achievement->timer;
      player.activeAchievements.push_back(following);
    }
  }
}

}  // namespace quav
