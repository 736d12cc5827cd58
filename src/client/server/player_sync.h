#pragma once

#include <functional>
#include <memory>
#include <vector>

namespace quav {

class GameServerState;
class JsonObject;
class PlayerState;
class ServerCommandQueue;
struct ResponseCommandsAccepted;

// Keeps the two players of the client in step with the server's. What the server accepts becomes part of the
// snapshot. When the two no longer agree, the server's player takes the place of both, and whatever it has
// not confirmed is lost.
class PlayerSync {
 public:
  explicit PlayerSync(GameServerState& game) : game_(game) {}

  void handleCommandsAccepted(const ResponseCommandsAccepted& response);
  void handleCommandsRejected();

  bool needPlayerSync = false;  // until the server has sent its player
  void forcePlayerSync();
  void checkPlayerSync();  // every frame
  void internalHandleSyncState(std::shared_ptr<PlayerState> player);
  void internalRevertToSavedSnapshot();  // gives up all that the server has not confirmed
  // Whoever visits a friend stays there, or the visit's banner would stay alone and hold up all that waits.
  void replacePlayer(const std::function<void()>& replace);

 private:
  bool isAnswerTo(const ServerCommandQueue& batch, const ResponseCommandsAccepted& response);
  void addToSnapshot(const ServerCommandQueue& commands, std::vector<JsonObject>& confirmed);
  void runServerCommands(ServerCommandQueue& commands);
  void confirm(const ServerCommandQueue& batch);  // the last one that the snapshot contains
  void letGoalsCatchUp();
  void realPlayerSync();
  // Whether that player lacks something that this one has done.
  bool isSetBackBy(const PlayerState& player) const;
  // Whether the server no longer has what it once confirmed, or never had, because it is another one.
  bool isForgottenBy(const PlayerState& player) const;

  GameServerState& game_;
  bool isAsked_ = false;       // the server, for its player
  bool isRefused_ = false;     // a batch, and so all that came after it
  bool isAccepted_ = false;    // the batch that waits, whose answer is being read
  bool namesNumbers_ = false;  // the server, of the batches that it answers
};

}  // namespace quav
