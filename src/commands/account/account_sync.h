#pragma once

#include <memory>

#include "model/game/server_command.h"

namespace quav {

// The server brings the player up to date.

// Repairs what older versions of the catalogue have left.
struct AccountSyncState : Command<2003, "upgrade_static_data"> {
  auto fields() { return std::tie(newStaticVersion); }
  void ownKeys(JsonKeys& json) override;
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t oldStaticVersion = 0;
  std::int32_t newStaticVersion = 0;
};

// Says only that there is a newer catalogue.
struct AccountUpgradeStaticData : Command<2001, "upgrade_static_data", ServerRequestCommand> {
  auto fields() { return std::tie(oldStaticVersion, newStaticVersion); }
  void ownKeys(JsonKeys& json) override;
  ValidationCode checkValidity(PlayerState& player) override;

  std::int32_t oldStaticVersion = 0;
  std::int32_t newStaticVersion = 0;
};

// The server replaces the player by the one that it knows.
struct ResponseAccountSyncState : Command<2004, "response_account_sync", ServerCommandResponse> {
  void ownKeys(JsonKeys& json) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::shared_ptr<PlayerState> newSelf;
};

}  // namespace quav
