#pragma once

#include <string>

#include "model/game/server_command.h"

namespace quav {

// The player buys from somebody else's stall. The server knows whether the listing is still there, and
// answers with the goods.

struct MarketBuyCommand : ServerRequestCommand {
  bool isAwaited() const override { return true; }
  bool worksOnVisits() const override { return true; }
  auto fields() { return std::tie(user, slot, item, count, price); }
  void kindKeys(JsonKeys& json) override;
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList reward(PlayerState& player) override;
  InventoryEntityList cost(PlayerState& player) override;

  std::string user;  // the seller
  std::int32_t slot = 0;
  std::int32_t item = 0;
  std::int32_t count = 0;
  std::int32_t price = 0;

 protected:
  virtual bool hasSpace(const PlayerState& player) const = 0;  // for an item that the catalogue has
};

// As old clients did it: the answer takes the coins.
struct GameMarketBuy : Command<301, "market_buy", MarketBuyCommand> {
 protected:
  bool hasSpace(const PlayerState& player) const override;
};

// The coins are gone at once, and come back when somebody else was faster.
struct GameMarketBuy_v2 : Command<324, "market_buy", MarketBuyCommand> {
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

 protected:
  bool hasSpace(const PlayerState& player) const override;
};

// --- the answers

// Goods for coins: what an old client has bought, or what was taken off the player's own stall.
struct MarketGoodsResponse : ServerCommandResponse {
  auto fields() { return std::tie(item, count, price); }
  void kindKeys(JsonKeys& json) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t item = 0;
  std::int32_t count = 0;
  std::int32_t price = 0;
};
struct ResponseMarketBuy : Command<302, "market_buy_response", MarketGoodsResponse> {};
struct ResponseMarketDelist : Command<306, "market_delist_response", MarketGoodsResponse> {
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
};

struct ResponseMarketBuy_v2 : Command<325, "market_buy_response", ServerCommandResponse> {
  auto fields() { return std::tie(item, count, refund); }
  void ownKeys(JsonKeys& json) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t item = 0;
  std::int32_t count = 0;
  bool refund = false;  // what was paid comes back

 private:
  void deliver(PlayerState& player, const InventoryEntity& goods) const;
};

}  // namespace quav
