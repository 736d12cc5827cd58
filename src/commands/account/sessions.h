#pragma once

#include <map>
#include <optional>
#include <string>

#include "model/game/server_command.h"

namespace quav {

// Players come and go.

struct GameCreatePlayer : Command<5002, "create_player", ServerRequestCommand> {
  auto fields() { return std::tie(identifiers); }
  void ownKeys(JsonKeys& json) override { json.keyUnless("identifiers", identifiers, {}); }

  std::optional<std::map<std::string, std::string>> identifiers;
};

// From now on nothing is saved. Once the server has let the player go, all that is left is forgotten.
struct AccountDelete : Command<2100, "account_delete", ServerRequestCommand> {
  bool isAwaited() const override { return true; }
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
};

struct GameLogout : Command<5000, "logout", ServerRequestCommand> {
  bool isAwaited() const override { return true; }
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
};

// The server agrees that the player leaves.
struct ResponseGameLogout : Command<5001, "logout_response", ServerCommandResponse> {
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
};

}  // namespace quav
