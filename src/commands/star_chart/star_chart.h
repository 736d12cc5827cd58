#pragma once

#include "commands/gift_command.h"
#include "model/player/spinner_board_progress.h"

namespace quav {

class LootBagItem;

// Boards of the star chart. Dice yield things, and steps for the player's token, which opens the way to
// prizes.

struct GameBonusSpin : Command<1131, "bonus_spin"> {
  static constexpr std::int32_t FREE = 0;  // once a day
  static constexpr std::int32_t PAID = 1;  // for a spin token

  auto fields() { return std::tie(boardId, spinType); }
  void ownKeys(JsonKeys& json) override {
    json.key("entity", boardId);
    json.key("spinType", spinType);
  }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList reward(PlayerState& player) override;
  InventoryEntityList cost(PlayerState& player) override;
  std::int32_t diamondCost(PlayerState& player) override;
  InventoryEntityList missingItems(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t boardId = 0;
  std::int32_t spinType = FREE;

 private:
  InventoryEntityList rewardFor(const PlayerState& player, const std::vector<LootBagItem>& dice) const;
};

// Whether the player has a free spin left today, or no board yet.
bool hasDailySpin();

// The player takes a prize. Steps that the token lacks to its slot are paid with step tokens.
struct GameBonusCollect : Command<1132, "bonus_collect", GiftCommand> {
  auto fields() { return std::tie(boardId, slotId, islandId, gridId, x, y, flip); }
  void ownKeys(JsonKeys& json) override {
    json.key("entity", boardId);
    json.key("slot", slotId);
    json.key("flip", flip);
  }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList reward(PlayerState& player) override;
  // After a board has expired, the steps to its last slot are for sale.
  std::int32_t diamondCost(PlayerState& player) override;
  InventoryEntityList missingItems(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t boardId = 0;
  std::int32_t slotId = 0;  // counted from 0

 private:
  ValidationCode checkPlace(const PlayerState& player, const InventoryEntity& prize) const;
  void deliver(PlayerState& player, const InventoryEntity& prize);
};

struct GameBonusNewBoard : Command<1133, "bonus_new_Board", ServerRequestCommand> {
  bool isAwaited() const override { return true; }
  auto fields() { return std::tie(databaseId); }
  void ownKeys(JsonKeys& json) override { json.key("item", databaseId); }
  ValidationCode checkValidity(PlayerState& player) override;

  std::int32_t databaseId = 0;  // 0 for whichever the server chooses
};

// Whether one is on its way. Another would take its place, and with it all that was thrown by then.
bool isNewBoardAwaited();

struct ResponseBonusNewBoard : Command<1134, "bonus_new_Board_response", ServerCommandResponse> {
  auto fields() { return std::tie(newBoard); }
  void ownKeys(JsonKeys& json) override { json.key("bonusBoard", newBoard); }
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::shared_ptr<SpinnerBoardProgress> newBoard;
};

}  // namespace quav
