#pragma once

#include <string>

#include "model/game/server_command.h"

namespace quav {

struct MarketListing;

// What players do at their own stalls. Each slot holds one listing: so many of an item, for coins. Once
// somebody has bought it, the player collects these.

struct MarketSlotCommand : ServerCommand {
  void kindKeys(JsonKeys& json) override { json.key("slot", slot); }
  ValidationCode checkSlot(const PlayerState& player) const;  // whether the player has it

  std::int32_t slot = 0;
};

struct GameMarketSell : Command<300, "market_sell", MarketSlotCommand> {
  auto fields() { return std::tie(slot, item, count, price, advertise); }
  void ownKeys(JsonKeys& json) override {
    json.key("item", item);
    json.key("count", count);
    json.key("cost", price);
    json.key("advertise", advertise);
  }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  // --- what a listing may cost and hold
  static double defaultPrice(std::int32_t item, std::int32_t count);
  static std::int32_t minPrice(std::int32_t item, std::int32_t count);
  static std::int32_t maxPrice(std::int32_t item, std::int32_t count);
  static std::int32_t minQuantity();
  static std::int32_t maxQuantity();

  std::int32_t item = 0;
  std::int32_t count = 0;
  std::int32_t price = 0;  // of all together
  std::int32_t advertise = 0;
};

struct GameMarketCollect : Command<303, "market_collect", MarketSlotCommand> {
  auto fields() { return std::tie(slot); }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList reward(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
};

// A listing can only become cheaper, and not too often.
struct GameMarketModifyListing : Command<307, "market_modify_listing", MarketSlotCommand> {
  auto fields() { return std::tie(slot, price, advertise); }
  void ownKeys(JsonKeys& json) override {
    json.key("cost", price);
    json.key("advertise", advertise);
  }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t price = 0;
  std::int32_t advertise = 0;
};

// Throws a listing away, and what was in it.
struct GameMarketTrash : Command<308, "market_trash", MarketSlotCommand> {
  auto fields() { return std::tie(slot); }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
};

// Takes a listing back, for a fee. The server answers with what was in it.
struct GameMarketDelist : Command<305, "market_delist", ServerRequestCommand> {
  auto fields() { return std::tie(user, slot); }
  void ownKeys(JsonKeys& json) override {
    json.key("user", user);
    json.key("slot", slot);
  }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList reward(PlayerState& player) override;
  InventoryEntityList cost(PlayerState& player) override;

  static std::int64_t buybackCoinCost(const MarketListing& listing);

  std::string user;  // whose stall it is: only the player's own will do
  std::int32_t slot = 0;
};

struct GameMarketUnlockSlot : Command<304, "market_unlock_slot"> {
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList cost(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
};

}  // namespace quav
