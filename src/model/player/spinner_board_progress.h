#pragma once

#include <map>
#include <vector>

#include "model/player/server_time.h"
#include "model/rng.h"

namespace quav {

class LootBagItem;
class SpinnerBoardStatic;

// How far a player's token has come on one bonus board.
class SpinnerBoardProgress {
 public:
  SpinnerBoardProgress() = default;
  SpinnerBoardProgress(const RNG& rng, std::int32_t boardId) : currentBoardId(boardId), spinnerRng(rng) {}
  void jsonKeys(JsonKeys& json);
  JsonObject toJson() const { return recordBuilder(*this).build(); }

  const SpinnerBoardStatic* getStaticData() const;  // none when the catalogue has no such board any more

  void advanceToken(std::int32_t spinValue);  // the last slot holds it
  // The dice, as items of the board's roll table. A peek shows what the next throw will be.
  std::vector<LootBagItem> getSpinValue();
  std::vector<LootBagItem> peekSpinValue() const;
  void resetProgress(ServerTime when);  // of a board that has not expired yet

  std::int32_t currentBoardId = 0;
  std::int32_t position = 0;
  std::int32_t lastCollected = 0;  // the slot
  ServerTime boardExpiry;          // 0 for a board that stays

 private:
  std::vector<LootBagItem> spinValue(RNG& rng) const;

  RNG spinnerRng;
};

// All boards of a player, and the daily free spin.
class SpinnerBoardProgressHeader {
 public:
  void jsonKeys(JsonKeys& json);
  JsonObject toJson() const { return recordBuilder(*this).build(); }

  ServerTime lastDailySpin;
  std::int32_t consecutiveDays = 0;
  std::int32_t dailyBoardId = 0;                                                       // 0 for none
  std::map<std::int32_t, std::shared_ptr<SpinnerBoardProgress>> spinnerBoardProgress;  // by board
};

}  // namespace quav
