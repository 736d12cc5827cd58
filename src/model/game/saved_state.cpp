#include "base/error.h"
#include "base/log.h"
#include "model/game/game_server_state_base.h"
#include "model/game/player_scope.h"
#include "model/game/server_command_queue.h"
#include "model/player/player_state.h"
#include "model/rules/new_player.h"
#include "model/rules/quests/quest_validation.h"
#include "model/rules/roles.h"

namespace quav {
namespace {

constexpr const char* CURRENT_SESSION_ID_KEY = "sessionId";
constexpr const char* CURRENT_SESSION_INDEX_KEY = "sessionIndex";
constexpr const char* CURRENT_SEQUENCE_INDEX_KEY = "sequenceIndex";
constexpr const char* CURRENT_QUEUE_KEY = "currentQueue";
constexpr const char* SAVED_QUEUE_KEY = "savedQueue";

std::shared_ptr<ServerCommandQueue> readQueue(const JsonObject& state, const char* key) {
  return state.containsKey(key) ? std::make_shared<ServerCommandQueue>(state.getJsonObject(key)) : nullptr;
}

// Nothing can be played without these, and no later start could go on with such a player.
void requireHome(const PlayerState& player) {
  player.limbo();
  if (!player.hasIsland(coreIslandId())) throw NotFoundError("the player has no core island");
}

}  // namespace

JsonObjectBuilder GameServerStateBase::toJsonBuilder() const {
  JsonObjectBuilder json;
  json.add(CURRENT_SESSION_ID_KEY, currentSessionId);
  json.add(CURRENT_SESSION_INDEX_KEY, currentSessionIndex);
  json.add(CURRENT_SEQUENCE_INDEX_KEY, currentSequenceIndex);
  if (currentQueue && !currentQueue->isEmpty()) json.add(CURRENT_QUEUE_KEY, currentQueue->toJson());
  if (lastSavedQueue) json.add(SAVED_QUEUE_KEY, lastSavedQueue->toJson());
  json.add("staticDataVersion", getStaticDataVersion());
  json.add("dataFormatVersion", getDataFormatVersion());
  return json.add("clientVersion", getClientVersion());
}

void GameServerStateBase::fromJson(int dataFormat, const JsonObject& json) {
  // Everything is read before anything is replaced.
  const bool isNew = Value(json).isNull();
  const JsonObject state = isNew ? JsonObject(Table()) : json.getJsonObject("state");
  const std::string sessionId = state.getString(CURRENT_SESSION_ID_KEY).value_or("");
  const std::int32_t sessionIndex = state.getInt(CURRENT_SESSION_INDEX_KEY);
  const std::int32_t sequenceIndex = state.getInt(CURRENT_SEQUENCE_INDEX_KEY);
  auto sent = readQueue(state, SAVED_QUEUE_KEY);
  auto unsent = readQueue(state, CURRENT_QUEUE_KEY);
  auto snapshot = isNew ? std::make_shared<PlayerState>()
                        : std::make_shared<PlayerState>(dataFormat, json.getJsonObject("playerData"));
  if (isNew) {
    setupServerStateForNewPlayer(snapshot);
    giveUpgradeOrders(snapshot);
    snapshot =
        snapshot->deepCopy();  // reading completes what was just made, and so it is the same after a restart
  }
  requireHome(*snapshot);
  validateAchievements(snapshot);
  if (!isNew && json.containsKey("confirmed")) {
    for (const JsonObject& batch : json.getJsonArray("confirmed").objects()) {
      ServerCommandQueue queue(batch);
      runAgain(queue, snapshot);
    }
  }
  std::shared_ptr<PlayerState> player = snapshot->deepCopy();

  if (!isNew) {
    currentSessionId = sessionId;
    currentSessionIndex = sessionIndex;
    currentSequenceIndex = sequenceIndex;
  }
  lastSaveSnapshot = std::move(snapshot);
  lastSavedQueue = std::move(sent);
  currentQueue = unsent ? std::move(unsent) : std::make_shared<ServerCommandQueue>();
  setPlayer(std::move(player));
  runUnconfirmedAgain(activePlayer);
}

// From their JSON: what one of them has brought, such as a goal, is the player's and has gone on since.
void GameServerStateBase::runUnconfirmedAgain(const std::shared_ptr<PlayerState>& player) {
  for (const auto& batch : {lastSavedQueue, currentQueue}) {
    if (!batch) continue;
    ServerCommandQueue unchanged(batch->toJson());
    runAgain(unchanged, player);
  }
}

// The player has seen these commands before. One that fails now must cost neither the save nor the others:
// the server decides what becomes of it.
bool GameServerStateBase::runAgain(ServerCommandQueue& queue, const std::shared_ptr<PlayerState>& player) {
  const ReplayScope scope(player);
  const auto commands = queue.commands();
  bool isDone = true;
  for (const std::shared_ptr<ServerCommand>& command : commands) {
    try {
      if (command) processGameCommand(*command);
    } catch (const std::exception&) {
      Log::currentException("running a command again");
      isDone = false;
    }
  }
  return isDone;
}

void GameServerStateBase::resetPlayerState(int dataFormat, const JsonObject& json) {
  resetPlayerState(std::make_shared<PlayerState>(dataFormat, json));
}

void GameServerStateBase::resetPlayerState(std::shared_ptr<PlayerState> stateData) {
  requireHome(*stateData);
  if (activePlayer) stateData->friendMap = activePlayer->friendMap;  // which the server sends by themselves
  std::shared_ptr<PlayerState> player = stateData->deepCopy();
  lastSaveSnapshot = std::move(stateData);
  setPlayer(std::move(player));
  lastSavedQueue = nullptr;
  currentQueue = std::make_shared<ServerCommandQueue>();
}

// The snapshot itself goes on, since reading a player back changes details that the server would miss.
bool GameServerStateBase::replayOntoSnapshot(const std::vector<JsonObject>& batches) {
  std::vector<ServerCommandQueue> queues(batches.begin(), batches.end());
  bool isDone = true;
  for (ServerCommandQueue& queue : queues) isDone = runAgain(queue, lastSaveSnapshot) && isDone;
  return isDone;
}

void GameServerStateBase::startNextSession(std::string sessionId, std::int32_t sessionIndex) {
  currentSessionId = std::move(sessionId);
  currentSessionIndex = sessionIndex;
  currentSequenceIndex = 0;
  currentQueue = std::make_shared<ServerCommandQueue>();
}

JsonObject GameServerStateBase::expectedServerState() const { return lastSaveSnapshot->toJson(); }

std::shared_ptr<PlayerState> GameServerStateBase::expectedPlayer() {
  std::shared_ptr<PlayerState> player = lastSaveSnapshot->deepCopy();
  runUnconfirmedAgain(player);
  return player;
}

}  // namespace quav
