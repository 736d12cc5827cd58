#pragma once

#include <memory>

#include "model/rules/game_server_state_base.h"

namespace quav {

// The client's one game: the shared rules, and what the device and the network add to them.
class GameServerState : public GameServerStateBase {
 public:
  // Made on first use and never absent.
  static GameServerState& Instance();
  static bool InstanceExists();
  static void Initialize();  // forgets it; the next use makes another

  int getClientVersion() const override { return clientVersion; }
  int getStaticDataVersion() const override { return staticDataVersion; }
  int getDataFormatVersion() const override { return clientVersion; }
  std::optional<std::string> getPlatform() const override { return "android"; }
  const Offer* getCoupon(int couponId) const override;
  std::int32_t getPlayerLevel() const override;  // of whom the screens show
  void setupServerStateForNewPlayer(const std::shared_ptr<PlayerState>& player) override;

  // The static data has come: its catalogue becomes the current one. Throws when that cannot be built.
  void AllDataReady(int newStaticDataVersion);

  // Rules changed with both versions; these select today's.
  int clientVersion = 17796;
  int staticDataVersion = 17831;

 protected:
  MetricsData& processGameCommandInternal(ServerCommand& command) override;

 private:
  GameServerState() = default;
};

}  // namespace quav
