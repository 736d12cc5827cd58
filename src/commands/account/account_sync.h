#pragma once

#include <memory>

#include "commands/framework/server_command.h"

namespace quav {

// The server replaces the player by the one that it knows.
struct ResponseAccountSyncState : Command<2004, "response_account_sync", ServerCommandResponse> {
  void ownKeys(JsonKeys& json) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::shared_ptr<PlayerState> newSelf;
};

// The server agrees that the player leaves.
struct ResponseGameLogout : Command<5001, "logout_response", ServerCommandResponse> {
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
};

}  // namespace quav
