#include "client/server/command_sender.h"

#include <algorithm>

#include "client/game_server_state.h"
#include "client/neighbours/made_up_answers.h"
#include "client/neighbours/made_up_rifts.h"
#include "client/saves/save_files.h"
#include "client/server/connection_status.h"
#include "client/server/player_sync.h"
#include "client/server/server_addresses.h"
#include "client/server/server_response.h"
#include "client/server/server_session.h"
#include "model/game/server_command_queue.h"
#include "model/rules/replies/server_replies.h"

namespace quav {

// --- when

void CommandSender::checkCommandQueue() {
  // Whatever left now would be lost with this player, and only keep the server's from coming.
  if (isBusy() || game_.playerSync->needPlayerSync) return;
  if (attemptSyncOutdatedCommands) {
    // Without a server this is a single step, and no end of the program may come in between.
    game_.saves->recordTogether([this] {
      if (game_.outstandingCommands() > 0) transmitNextQueue();
      if (game_.outstandingCommands() == 0) continueWithCurrentVersions();
    });
  } else if (isDue()) {
    transmitNextQueue();
  }
}

bool CommandSender::isDue() const {
  const ServerCommandQueue& queue = *game_.currentQueue;
  const CommandAttributes& limits = combinedCommandAttribute;
  const std::int64_t quiet = lastCommandTime.elapsedSeconds(game_.now());
  const std::int32_t count = queue.commandCount();
  return game_.lastSavedQueue || queue.immediateCommands > 0 ||
         (quiet > limits.targetDelay && count > limits.targetQueue) ||
         (quiet > limits.warnDelay && count > 0) || count > limits.warnQueue;
}

void CommandSender::internalForceCommandsNow() { ++game_.currentQueue->immediateCommands; }

// --- sending

void CommandSender::transmitNextQueue() {
  ConnectionStatus& connection = *game_.connectionStatus;
  const ServerTime now = game_.internalNowCalanderTime();
  if (!(isWaitingBatchSent() ? connection.timeToRepeat(now) : connection.timeToSend(now))) return;
  if (!game_.session->checkAuthSession()) return;
  if (!game_.lastSavedQueue) {
    game_.lastSavedQueue = std::exchange(game_.currentQueue, std::make_shared<ServerCommandQueue>());
    combinedCommandAttribute = game_.getDefaultAttributes();
    return transmitWaitingBatch();
  }
  transmitWaitingBatch();
  lastCommandTime = game_.now();
  if (combinedCommandAttribute.targetDelay <= 1) {
    lastCommandTime.addSeconds(2 - std::max(combinedCommandAttribute.targetDelay, 0));
  }
}

// In this session, whose numbers it bears then.
bool CommandSender::isWaitingBatchSent() const {
  const auto& batch = game_.lastSavedQueue;
  return batch && !GameServerState::disableServer && batch->sessionId == game_.currentSessionId &&
         batch->sessionIndex == game_.currentSessionIndex &&
         batch->sequenceIndex == game_.currentSequenceIndex + 1;
}

void CommandSender::transmitWaitingBatch() {
  ServerCommandQueue& batch = *game_.lastSavedQueue;
  if (GameServerState::disableServer) {
    batch.sessionIndex = batch.sequenceIndex = 0;  // no server knows the player that comes of it
    ResponseCommandsAccepted answer;
    answer.commands = answerTo(batch, *game_.activePlayer);
    game_.playerSync->handleCommandsAccepted(answer);
    announceRifts(game_.getTime());
    return;
  }
  if (!isWaitingBatchSent()) {
    batch.sessionId = game_.currentSessionId;
    batch.sessionIndex = game_.currentSessionIndex;
    batch.sequenceIndex = game_.currentSequenceIndex + 1;
    // Once it has left, the next start of the game must know that it may have arrived.
    game_.saves->recordState();
  }
  sendCommandRequest(GameServerState::REQUEST_SUBMIT_COMMANDS, batch.toJson());
}

void CommandSender::sendCommandRequest(const std::string& name, const JsonObject& data) {
  if (!game_.session->checkAuthSession()) return;
  game_.connectionStatus->packetSent(game_.internalNowCalanderTime());
  const JsonArray requests = JsonArrayBuilder()
                                 .add(JsonObjectBuilder()
                                          .add(GameServerState::REQUEST_KEY, name)
                                          .add(GameServerState::REQUEST_DATA_KEY, data))
                                 .build();
  channel_.send(GameAddress(), game_.session->loginInformation.token, {{"data", requests.toString().value()}},
                [this](const HttpAnswer& answer) { onCommandRequest(answer); });
  game_.SendMetricEvent("game_request", {{"request", "0"}});
}

void CommandSender::onCommandRequest(const HttpAnswer& answer) {
  isOverriding_ = false;
  const bool isGood = answer.status == 200;
  game_.SendMetricEvent(isGood ? "game_request_success" : "game_request_fail",
                        {{"status", std::to_string(answer.status)}});
  if (isGood) handleServerResponse(game_, answer.body);
}

// --- special queues

void CommandSender::continueWithCurrentVersions() {
  attemptSyncOutdatedCommands = false;
  game_.session->close();
  game_.session->loadedVersions.reset();
  game_.currentSessionIndex = game_.currentSequenceIndex = 0;
  game_.saves->bringUpToDate();
}

void CommandSender::overrideCommandQueue(std::shared_ptr<ServerCommandQueue> queue) {
  game_.currentQueue = std::move(queue);
  isOverriding_ = true;
  internalForceCommandsNow();
}

}  // namespace quav
