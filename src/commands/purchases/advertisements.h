#pragma once

#include <string>

#include "model/game/server_command.h"
#include "model/player/ad_segment_data.h"

namespace quav {

// The player has seen an advertisement. The server knows what that is worth.
struct GameCheckForRewards : Command<336, "check_ad_rewards", ServerRequestCommand> {
  bool isAwaited() const override { return true; }
  auto fields() { return std::tie(placement, network, eventName); }
  void ownKeys(JsonKeys& json) override {
    json.key("placement", placement);
    json.key("network", network);
    json.key("event", eventName);
  }

  std::string placement, network, eventName;  // as the advertising service names them
};

// Asks for what the advertising service is to know of the player.
struct GameAdSegmentData : Command<4000, "segment_data_refresh", ServerRequestCommand> {};
struct ResponseAdSegmentData : Command<4001, "segment_data_response", ServerCommandResponse> {
  auto fields() { return std::tie(segmentData); }
  void ownKeys(JsonKeys& json) override { json.key("data", segmentData); }
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  AdSegmentData segmentData;
};

}  // namespace quav
