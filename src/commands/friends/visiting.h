#pragma once

#include "model/game/server_command.h"

namespace quav {

// The player looks at a friend's island.

struct GameVisitFriend : Command<406, "friend_visit", ServerRequestCommand> {
  bool isAwaited() const override { return true; }
  bool worksOnVisits() const override { return true; }
  auto fields() { return std::tie(friendUserId, islandId); }
  void ownKeys(JsonKeys& json) override {
    json.keyUnless("friend", friendUserId, "");
    json.key("island", islandId);
  }
  ValidationCode checkValidity(PlayerState& player) override;

  std::string friendUserId;
  std::int32_t islandId = 0;  // or the same number below 0
};

struct ResponseVisitFriend : Command<407, "friend_visit_response", ServerCommandResponse> {
  enum Result : std::int32_t {
    RESULT_SUCCESS,
    RESULT_ERROR,
    RESULT_VERSION_FAILURE,
    RESULT_NOT_AVAILABLE,
  };

  auto fields() { return std::tie(visited, islandId, result); }
  void ownKeys(JsonKeys& json) override;
  JsonObject toMetrics() const override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::shared_ptr<PlayerState> visited;  // without it there is no visit
  std::int32_t islandId = 0;
  Result result = RESULT_SUCCESS;

 private:
  void travel() const;
  void tellWhyNot() const;
};

}  // namespace quav
