#pragma once

#include <string>

#include "model/game/server_command.h"

namespace quav {

// The player breaks the piggy bank with a hammer, and has diamonds for the coins in it.
struct GamePiggybankCollect : Command<1135, "piggybank_collect"> {
  static constexpr std::int64_t DIVISOR = 1'000'000;  // coins for a diamond

  auto fields() { return std::tie(claimItemId, count, mailId); }
  void ownKeys(JsonKeys& json) override;
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList reward(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t claimItemId = 0;  // the hammer
  std::int64_t count = 0;
  std::string mailId;  // in which a bought hammer came
};

}  // namespace quav
