#pragma once

#include "model/game/server_command.h"

namespace quav {

class Structure;

// Work that is done sooner. A monster that waits for its next order wants it at once. Where a structure's
// items run side by side, a command names one of them; an index outside the queue means all of them.

// For diamonds: one for each quarter of an hour that has begun.
struct GameStructureSpeedup : Command<1104, "structure_speedup", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId, index); }
  void ownKeys(JsonKeys& json) override {
    json.key("cost", dCost);
    json.key("slot", index, 0);
  }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList cost(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  // What it takes to have the work of the command's entity done when the command runs. Collecting and selling
  // ask this as well.
  static std::int32_t dumbDiamondCost(const PlayerState& player, const ServerEntityCommand& command);
  static std::int32_t offerDiamondCost(const PlayerState& player, const ServerEntityCommand& command);

  std::int32_t dCost = 0;  // for the server, which works it out itself
  std::int32_t index = 0;
};

// For advertisements that were watched: each is worth so much time.
struct GameStructureSpeedupAd : Command<1109, "structure_speedup_ad", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId, tokenId, dCost, index); }
  void ownKeys(JsonKeys& json) override {
    json.key("cost", dCost);
    json.key("item", tokenId);
    json.key("slot", index, 0);
  }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList cost(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  // In milliseconds; no more than the work still takes.
  std::int64_t speedupTime() const;
  std::int64_t speedupTimeClamped(const Structure& structure) const;

  std::int32_t tokenId = 0;  // the item that stands for an advertisement
  std::int32_t dCost = 0;    // how many of it
  std::int32_t index = 0;
};

}  // namespace quav
