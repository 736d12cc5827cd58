#include "commands/star_chart/star_chart.h"

#include "base/numbers.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/recipes/loot_bag_static.h"
#include "model/catalogue/spinner_board_static.h"
#include "model/game/game_server_state_base.h"
#include "model/game/metrics_data.h"
#include "model/game/server_command_queue.h"
#include "model/player/player_state.h"
#include "model/player/repair/upgrade_and_repair.h"
#include "model/rules/coupons.h"
#include "model/rules/entities.h"
#include "model/rules/placement.h"
#include "model/rules/prices.h"
#include "model/rules/quests/arrival_events.h"
#include "model/rules/quests/quest_event.h"
#include "model/rules/quests/quest_manager_base.h"
#include "model/rules/roles.h"
#include "model/rules/space.h"

namespace quav {
namespace {

std::shared_ptr<SpinnerBoardProgress> requireBoard(const PlayerState& player, std::int32_t boardId) {
  auto board = player.getBoardProgress(boardId);
  if (!board) throw NotFoundError(fmt::format("the player has no board {}", boardId));
  return board;
}

// New players learn to throw the dice, and need more than one free spin for that.
bool isLearning(PlayerState& player, const SpinnerBoardProgress& board) {
  constexpr std::int32_t firstSpinQuest = 298, moreSpinsQuest = 299;
  const QuestManagerBase& quests = GameServerStateBase::Instance().getQuestManager();
  return quests.isQuestActive(player, moreSpinsQuest) ||
         (quests.isQuestActive(player, firstSpinQuest) && board.position == 0);
}

void countDay(PlayerState& player, ServerTime when) {
  constexpr std::int32_t full = PlayerState::CONSECUTIVE_DAYS_RESTART;
  const std::int32_t days = player.getConsecutiveDays(when) + 1;
  const bool startsAgain = days > full && serverDailyStreak.fixedIn(player.info.staticDataVersion);
  player.spinnerData.consecutiveDays = startsAgain ? days % full : days;
  player.spinnerData.lastDailySpin = when;
}

}  // namespace

// --- GameBonusSpin

ValidationCode GameBonusSpin::checkValidity(PlayerState& player) {
  const auto board = player.getBoardProgress(boardId);
  const SpinnerBoardStatic* definition = board ? board->getStaticData() : nullptr;
  if (!definition || board->position >= definition->boardLength) return ValidationCode::INCORRECT_OBJECT_TYPE;
  if (spinType != FREE) return canPay(player, SpinnerSpinID(), 1);
  const bool isNewDay = when.isEqualOrAfter(player.getNextDailySpin());
  return isNewDay || isLearning(player, *board) ? ValidationCode::SUCCESS : ValidationCode::TIMER_DELAYED;
}

InventoryEntityList GameBonusSpin::reward(PlayerState& player) {
  const auto board = player.getBoardProgress(boardId);
  return board ? rewardFor(player, board->peekSpinValue()) : InventoryEntityList();
}

InventoryEntityList GameBonusSpin::cost(PlayerState&) {
  if (spinType == FREE) return {};
  return {std::make_shared<InventoryEntity>(SpinnerSpinID(), 1)};
}

std::int32_t GameBonusSpin::diamondCost(PlayerState& player) {
  return missingDiamondCost(missingItems(player));
}

InventoryEntityList GameBonusSpin::missingItems(PlayerState& player) {
  return quav::missingItems(player, cost(player));
}

// When all dice show the same, they count twice. The last day of a full streak brings another spin.
InventoryEntityList GameBonusSpin::rewardFor(const PlayerState& player,
                                             const std::vector<LootBagItem>& dice) const {
  const bool areSame = std::ranges::all_of(
      dice, [&](const LootBagItem& one) { return one.getDatabaseID() == dice[0].getDatabaseID(); });
  InventoryEntityList rewards;
  for (const LootBagItem& one : dice) {
    const std::int32_t count = wrappingMultiply(one.count, areSame ? 2 : 1);
    rewards.push_back(std::make_shared<InventoryEntity>(one.getDatabaseID(), count));
  }
  if (spinType == FREE && player.getConsecutiveDays(when) == PlayerState::CONSECUTIVE_DAYS_RESTART - 1)
    rewards.push_back(std::make_shared<InventoryEntity>(SpinnerSpinID(), 1));
  return rewards;
}

void GameBonusSpin::internalProcess(PlayerState& player, MetricsData& metrics) {
  const auto board = requireBoard(player, boardId);
  const InventoryEntityList rewards = rewardFor(player, board->getSpinValue());
  std::int32_t steps = 0;
  for (const InventoryEntityPtr& reward : rewards) {
    if (reward->getDatabaseID() == SpinnerStepID()) {
      steps = wrappingAdd(steps, cut32(reward->count));
    } else {
      player.addItem(PlayerState::InventoryType::Default, *reward);
    }
  }
  metrics.add("reward", rewards);
  if (steps > 0) board->advanceToken(steps);
  triggerEvent(player, {{QuestEventName::STARCHART_THROW, boardId}});
  player.addPiggybank(CommandXPEnum::BONUS_SPIN, steps);
  if (spinType == FREE) return countDay(player, when);
  player.removeItems(PlayerState::InventoryType::Default, cost(player));
  metrics.add("cost", cost(player));
}

bool hasDailySpin() {
  const GameServerStateBase& game = GameServerStateBase::Instance();
  const auto board = game.activePlayer->getActiveBoardProgress();
  if (!board) return true;
  const auto spin = game.command<GameBonusSpin>(board->currentBoardId, GameBonusSpin::FREE);
  spin->setOffer(findBestOffer(*spin, false));
  return spin->valid(*game.activePlayer) == ValidationCode::SUCCESS && !game.isVisiting();
}

// --- GameBonusCollect

InventoryEntityList GameBonusCollect::reward(PlayerState& player) {
  const auto board = player.getBoardProgress(boardId);
  const SpinnerBoardStatic* definition = board ? board->getStaticData() : nullptr;
  const InventoryEntityPtr prize = definition ? definition->locationPrize(slotId) : nullptr;
  return prize ? InventoryEntityList{prize} : InventoryEntityList();
}

ValidationCode GameBonusCollect::checkPlace(const PlayerState& player, const InventoryEntity& prize) const {
  const EntityStatic* entry = prize.entity;
  if (isPlaceable(entry)) return checkSpot(player, *entry);
  const EntityType type = prize.getItemCategory();
  if (type != EntityType::GENERIC && type != EntityType::RECIPE) return ValidationCode::INCORRECT_OBJECT_TYPE;
  const std::int32_t spaces = getPlayerInventoryUsed(player) + player.inventory.calcInventoryRequired(prize);
  return entry->storeVisible && getPlayerInventoryLimit(player) < spaces
             ? ValidationCode::INSUFFICIENT_INVENTORY_SPACE
             : ValidationCode::SUCCESS;
}

// That only the spot is missing comes last: the player is asked for one when all else is well.
ValidationCode GameBonusCollect::checkValidity(PlayerState& player) {
  const auto board = player.getBoardProgress(boardId);
  if (!board) return ValidationCode::INCORRECT_OBJECT_TYPE;
  const InventoryEntityList prizes = reward(player);
  if (prizes.empty() || board->lastCollected >= slotId) return ValidationCode::NO_ITEMS_FOUND;
  const ValidationCode place = checkPlace(player, *prizes[0]);
  if (place != ValidationCode::SUCCESS && place != ValidationCode::INVALID_LOCATION) return place;
  const bool isInReach = player.inventory.count(SpinnerStepID()) + board->position >= slotId;
  return isInReach ? place : ValidationCode::INSUFFICIENT_CURRENCY;
}

InventoryEntityList GameBonusCollect::missingItems(PlayerState& player) {
  const auto board = player.getBoardProgress(boardId);
  const bool isOver = board && board->boardExpiry.isValid() && when.isEqualOrAfter(board->boardExpiry);
  if (!isOver || board->lastCollected >= slotId || reward(player).empty()) return {};
  const std::int64_t steps =
      board->getStaticData()->boardLength - 1 - board->position - player.inventory.count(SpinnerStepID());
  if (steps < 0) return {};
  return {std::make_shared<InventoryEntity>(SpinnerStepID(), steps)};
}

std::int32_t GameBonusCollect::diamondCost(PlayerState& player) {
  const InventoryEntityList steps = missingItems(player);
  const bool isForSale =
      !steps.empty() && slotId + 1 >= player.getBoardProgress(boardId)->getStaticData()->boardLength;
  return isForSale ? missingDiamondCost(steps) : 0;
}

void GameBonusCollect::internalProcess(PlayerState& player, MetricsData& metrics) {
  const auto board = requireBoard(player, boardId);
  const InventoryEntityList prizes = reward(player);
  if (prizes.empty()) throw NotFoundError(fmt::format("board {} has no prize at {}", boardId, slotId));
  deliver(player, *prizes[0]);
  if (const std::int32_t steps = slotId - board->position; steps > 0) {
    player.removeItem(PlayerState::InventoryType::Default, {SpinnerStepID(), steps});
    board->advanceToken(steps);
  }
  board->lastCollected = slotId;
  if (slotId + 1 == board->getStaticData()->boardLength) board->resetProgress(when);
  metrics.add("item", prizes[0].get());
}

void GameBonusCollect::deliver(PlayerState& player, const InventoryEntity& prize) {
  const EntityStatic& entry = *prize.entity;
  triggerEvent(player, arrivalEvents(entry, islandId));
  player.addPiggybank(CommandXPEnum::BONUS_COLLECT, entry.sellPrice(cut32(prize.count)));
  if (isPlaceable(&entry)) {
    place(player, improvedCreateEntityInstanceFromStatic(player, entry, 0, 1, 1));
  } else {
    player.addItem(PlayerState::InventoryType::Default, prize);
  }
}

// --- new boards

ValidationCode GameBonusNewBoard::checkValidity(PlayerState&) {
  const bool exists =
      databaseId == 0 || GameServerStateBase::Instance().getStaticData()->spinnerBoard(databaseId) != nullptr;
  return exists ? ValidationCode::SUCCESS : ValidationCode::INCORRECT_OBJECT_TYPE;
}

bool isNewBoardAwaited() { return countOutstanding<GameBonusNewBoard>() > 0; }

void ResponseBonusNewBoard::internalProcess(PlayerState& player, MetricsData&) {
  player.registerActiveBoard(newBoard);
  triggerEvent(player, {{QuestEventName::STARCHART_ACQUIRED, newBoard->currentBoardId}});
  if (GameServerStateBase::isForFrontEnd) GameServerStateBase::Instance().StarChartBoardUpdated();
}

}  // namespace quav
