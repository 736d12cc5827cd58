#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "client/server/server_channel.h"
#include "model/game/command_attributes.h"
#include "model/player/server_time.h"

namespace quav {

class GameServerState;
class ServerCommandQueue;

// Decides when the player's commands leave. They go in batches, one at a time, and each is sent until the
// server has answered it.
class CommandSender {
 public:
  explicit CommandSender(GameServerState& game) : game_(game) {}

  void checkCommandQueue();  // every frame
  // Sends at the next chance, even when there is nothing to send: the server may have news.
  void internalForceCommandsNow();

  // Asks the game server for something else. The answer comes like that to a batch.
  void sendCommandRequest(const std::string& name, const JsonObject& data);
  bool isBusy() const { return channel_.isBusy(); }

  // Commands read from elsewhere take the place of the player's own.
  void overrideCommandQueue(std::shared_ptr<ServerCommandQueue> queue);
  bool overrideCommandQueueBusy() const { return isBusy() || isOverriding_; }

  // How long commands wait for others. Gets only stricter until the next batch leaves.
  CommandAttributes combinedCommandAttribute;
  ServerTime lastCommandTime;

  // The saved commands were made under other versions. They go first, and the game continues from there.
  bool attemptSyncOutdatedCommands = false;

 private:
  bool isDue() const;
  bool isWaitingBatchSent() const;
  void transmitNextQueue();
  void transmitWaitingBatch();
  void continueWithCurrentVersions();
  void onCommandRequest(const HttpAnswer& answer);

  GameServerState& game_;
  ServerChannel channel_{"game_request_fail"};
  bool isOverriding_ = false;
};

}  // namespace quav
