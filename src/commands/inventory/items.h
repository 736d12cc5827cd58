#pragma once

#include <string>

#include "model/game/server_command.h"

namespace quav {

class Inventory;

// About so many of one item, which the player has.
struct ItemCommand : ServerCommand {
  void kindKeys(JsonKeys& json) override {
    json.key("item", databaseId);
    json.key("count", count);
  }

  std::int32_t databaseId = 0;
  std::int32_t count = 0;

 protected:
  ValidationCode checkHeld(const Inventory& inventory) const;
};

// The player takes what has waited in escrow.
struct GameEscrowCollect : Command<1123, "escrow_collect", ItemCommand> {
  bool worksOnVisits() const override { return true; }
  auto fields() { return std::tie(databaseId, count); }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
};

// For coins.
struct GameInventorySell : Command<1121, "inventory_sell", ItemCommand> {
  auto fields() { return std::tie(databaseId, count, price); }
  void ownKeys(JsonKeys& json) override { json.key("cost", price); }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList reward(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  static std::int32_t maxSellPrice(std::int32_t databaseId, std::int32_t count);

  std::int32_t price = 0;  // of all together
};

// The server draws something for it.
struct GameInventoryLotto : Command<1124, "inventory_lotto", ItemCommand> {
  auto fields() { return std::tie(databaseId, count, source); }
  void ownKeys(JsonKeys& json) override { json.key("source", source); }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::string source;
};

// The server gives something.
struct ResponseInventoryAdd : Command<1122, "inventory_add", ServerCommandResponse> {
  auto fields() { return std::tie(databaseId, count); }
  void ownKeys(JsonKeys& json) override {
    json.key("item", databaseId);
    json.key("count", count);
  }
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t databaseId = 0;
  std::int32_t count = 0;
};

}  // namespace quav
