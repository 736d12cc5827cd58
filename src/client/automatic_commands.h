#pragma once

#include <deque>

#include "commands/server_launch.h"

namespace quav {

class GameServerState;

// What happens in the player's name without the player.
class AutomaticCommands {
 public:
  explicit AutomaticCommands(GameServerState& game) : game_(game) {}

  void update();  // every frame
  static bool isAutomatic(const ServerCommand& command);

  // Of quests that players do not see, those that are done. After every command.
  void checkInvisibleQuests();

  // A server with other content may refuse that somebody likes something. It may have meant another command
  // of that batch, and so likes are told once more, but then no longer until the next start: each refusal
  // takes along what the player has done.
  void noteRefusal(ServerCommandQueue& batch);

  // What the server has asked for, until the next frame at home runs it.
  void addServerForcedCommands(const ResponseLaunchCommands& launch) { launches_.push_back(launch); }
  JsonArray launchesToJson() const;
  void launchesFromJson(const JsonArray& json);

 private:
  void collectEscrow();
  void collectTokens();
  void addUnlockedGrids();
  void findLikes();
  void runServerLaunches();
  void run(const ResponseLaunchCommands& launch);

  GameServerState& game_;
  int refusedLikes_ = 0;  // batches with some
  std::deque<ResponseLaunchCommands> launches_;
};

}  // namespace quav
