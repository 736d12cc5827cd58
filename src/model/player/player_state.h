#pragma once

#include "model/player/player_state_base.h"

namespace quav {

// The player as the client keeps it.
class PlayerState : public PlayerStateBase {
 public:
  PlayerState() = default;
  PlayerState(int dataFormat, const JsonObject& json)
      : PlayerStateBase(dataFormat, json), mostRecentLevel(getLevel()) {}

  void addPiggybank(std::int32_t commandType, std::int32_t count) override;

  std::int32_t mostRecentLevel = 0;  // when it was read
  bool accountDeleted = false;
};

}  // namespace quav
