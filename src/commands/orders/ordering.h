#pragma once

#include <map>

#include "model/game/server_command.h"

namespace quav {

class Quest;

// Monsters, structures and the airship want items. `instanceId` names who wants them, or, below 0, a part of
// the airship's order.

// The player hands them over. Monsters then get XP, structures and the airship a new level.
struct GameOrderComplete : Command<1401, "order_complete", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId); }
  void ownKeys(JsonKeys& json) override { json.keyUnless("orderData", orderRequirements, {}); }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList reward(PlayerState& player) override;
  InventoryEntityList cost(PlayerState& player) override;
  std::int32_t diamondCost(PlayerState& player) override;
  InventoryEntityList missingItems(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  // What the player saw that was wanted: an item and a count for each goal. The server compares it.
  std::optional<std::vector<std::string>> orderRequirements;
};

// They get a new order instead, after a while.
struct GameOrderCancel : Command<1402, "order_cancel", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId); }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
};

struct GameOrderBuyMissing : Command<1403, "order_buy_missing", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId); }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList reward(PlayerState& player) override;
  InventoryEntityList cost(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
};

// The airship asks the server for an order.
struct GameOrderRequestOrder : Command<1410, "order_request_orders", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId); }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState&, MetricsData&) override {}
};

// --- orders that the server makes, by their ids

struct ResponseOrderCreate : Command<1408, "order_create_response", ServerCommandResponse> {
  void ownKeys(JsonKeys& json) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::shared_ptr<Quest> quest;
  std::int32_t instanceId = 0;
};

struct ResponseOrderCreation : Command<1411, "response_order_creation", ServerCommandResponse> {
  void ownKeys(JsonKeys& json) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::map<std::int32_t, std::shared_ptr<Quest>> quests;
};

}  // namespace quav
