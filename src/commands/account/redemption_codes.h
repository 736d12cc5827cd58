#pragma once

#include <string>

#include "model/game/server_command.h"

namespace quav {

// A code that the player has been given, for which the server has gifts.
struct RedemptionCodeCommand : ServerRequestCommand {
  auto fields() { return std::tie(code); }
  void ownKeys(JsonKeys& json) override { json.key("redemption_code", code); }
  ValidationCode checkValidity(PlayerState& player) override;
  static bool codeValidity(const std::string& code);  // whether one can look like that

  std::string code;
};
struct ServerRedemptionCode : Command<610, "redemption_code", RedemptionCodeCommand> {};
struct ServerRedemptionCodeCheck : Command<612, "redemption_check", RedemptionCodeCommand> {};

// What a code is good for.
struct ResponseRedemptionCodeCheck : Command<613, "response_redemption_check", ServerCommandResponse> {
  auto fields() { return std::tie(code, rewardItems); }
  void ownKeys(JsonKeys& json) override;
  void internalProcess(PlayerState&, MetricsData&) override {}

  std::string code;
  std::int32_t dataFormat = 0;
  InventoryEntityList rewardItems;
};

}  // namespace quav
