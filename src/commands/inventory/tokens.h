#pragma once

#include "model/game/server_command.h"
#include "model/rules/mail/token_box.h"

namespace quav {

// What the player was granted at certain times.

// Takes all of it up to that time.
struct GameTokensCollect : Command<322, "tokens_collect"> {
  auto fields() { return std::tie(collectTime); }
  void ownKeys(JsonKeys& json) override { json.key("collectTime", collectTime); }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  ServerTime collectTime;
};

// What waits from now on.
struct ResponseTokensUpdate : Command<323, "tokens_collect", ServerCommandResponse> {
  auto fields() { return std::tie(tokenBox); }
  void ownKeys(JsonKeys& json) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  TokenBox tokenBox;
};

}  // namespace quav
