#pragma once

#include "model/game/server_command.h"

namespace quav {

// Buys for diamonds what the player lacks for something, and then does it.
struct GameDiamondsBuyMissing : Command<101, "diamond_buy_missing"> {
  bool worksOnVisits() const override { return true; }
  auto fields() { return std::tie(childCommand); }
  void ownKeys(JsonKeys& json) override;
  std::string commandName() const override;
  const ServerCommand& inner() const override { return childCommand ? childCommand->inner() : *this; }

  ValidationCode checkValidity(PlayerState& player) override;  // the first success fixes price and items
  InventoryEntityList reward(PlayerState& player) override;
  InventoryEntityList cost(PlayerState& player) override;  // only the diamonds
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t offerDiamondCost(PlayerState& player);
  // The diamonds, and of what the command itself costs all that the player has.
  InventoryEntityList combinedCost(PlayerState& player);

  std::shared_ptr<ServerCommand> childCommand;
  std::int32_t databaseId = 0;  // for the server
  std::int32_t price = 0;       // 0 until it is fixed
  std::optional<InventoryEntityList> purchasedItems;

 private:
  ServerCommand& child() const;  // throws when there is none
};

}  // namespace quav
