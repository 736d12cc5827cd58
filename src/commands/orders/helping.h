#pragma once

#include "model/game/server_command.h"

namespace quav {

// Friends fill parts of each other's airship orders. `instanceId` names the part.

// The player's stall shows it to friends.
struct GameOrderRequestHelp : Command<1404, "order_help_request", ServerEntityCommand> {
  bool isAwaited() const override { return true; }
  auto fields() { return std::tie(instanceId); }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
};

// A friend has helped, and the part is filled.
struct GameOrderCollectHelp : Command<1405, "order_collect_help", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId); }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
};

// The player helps a friend. The server pays for it later.
struct GameOrderHelpFriend : Command<1406, "order_help_friend"> {
  bool isAwaited() const override { return true; }
  bool worksOnVisits() const override { return true; }
  auto fields() { return std::tie(user, slot, item, count, price); }
  void ownKeys(JsonKeys& json) override {
    json.key("user", user);
    json.key("slot", slot);
    json.key("item", item);
    json.key("count", count);
    json.key("cost", price);
  }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList reward(PlayerState& player) override;
  InventoryEntityList cost(PlayerState& player) override;
  std::int32_t diamondCost(PlayerState& player) override;
  InventoryEntityList missingItems(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::string user;       // the friend
  std::int32_t slot = 0;  // in the friend's stall
  std::int32_t item = 0;
  std::int32_t count = 0;
  std::int32_t price = 0;  // in coins, and as much XP
};

// The server pays, or gives the items back when somebody else was faster.
struct ResponseOrderHelpFriend : Command<1407, "order_help_friend_response", ServerCommandResponse> {
  auto fields() { return std::tie(item, count, price); }
  void ownKeys(JsonKeys& json) override {
    json.key("item", item);
    json.key("count", count);
    json.key("cost", price);
  }
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t item = 0;
  std::int32_t count = 0;
  std::int32_t price = 0;
};

}  // namespace quav
