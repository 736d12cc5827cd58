#pragma once

#include "model/game/game_server_state_base.h"

namespace quav {

// Makes a player the active one for as long as this lives, so that rules which ask the game look at the right
// one.
class ActivePlayerScope {
 public:
  explicit ActivePlayerScope(std::shared_ptr<PlayerState> player)
      : before_(std::exchange(GameServerStateBase::Instance().activePlayer, std::move(player))) {}
  // One that somebody else keeps alive meanwhile.
  explicit ActivePlayerScope(PlayerState& player)
      : ActivePlayerScope(std::shared_ptr<PlayerState>(std::shared_ptr<void>(), &player)) {}
  ActivePlayerScope(const ActivePlayerScope&) = delete;
  ~ActivePlayerScope() { GameServerStateBase::Instance().activePlayer = std::move(before_); }

 private:
  std::shared_ptr<PlayerState> before_;
};

// Puts the frame's time back.
class FrameTimeScope {
 public:
  explicit FrameTimeScope(GameServerStateBase& game) : game_(game) {}
  FrameTimeScope(const FrameTimeScope&) = delete;
  ~FrameTimeScope() { game_.currentFrameTime = before_; }

 private:
  GameServerStateBase& game_;
  const ServerTime before_ = game_.getTime();
};

// The same while confirmed commands are run again, which the player must not notice.
class ReplayScope {
 public:
  explicit ReplayScope(std::shared_ptr<PlayerState> player) : player_(std::move(player)) {
    GameServerStateBase::isForFrontEnd = false;
  }
  ~ReplayScope() { GameServerStateBase::isForFrontEnd = before_; }

 private:
  const FrameTimeScope time_{GameServerStateBase::Instance()};
  bool before_ = GameServerStateBase::isForFrontEnd;
  ActivePlayerScope player_;
};

}  // namespace quav
