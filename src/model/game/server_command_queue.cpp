#include "model/game/server_command_queue.h"

#include <algorithm>

#include "model/game/game_server_state_base.h"
#include "model/game/server_command.h"
#include "model/json_keys.h"

namespace quav {

ServerCommandQueue::ServerCommandQueue(const JsonObject& json)
    : sessionId(json.getString("session").value_or("")),
      sessionIndex(json.getInt("sessIndex")),
      sequenceIndex(json.getInt("seq")),
      commandsAsJson(json.getJsonArray("commands").objects()) {}

JsonObject ServerCommandQueue::toJson() const {
  JsonObjectBuilder json;
  if (!sessionId.empty()) json.add("session", sessionId);
  if (sessionIndex != 0) json.add("sessIndex", sessionIndex);
  if (sequenceIndex != 0) json.add("seq", sequenceIndex);
  return json.add("commands", asJson(commandsAsJson)).build();
}

const JsonObject& ServerCommandQueue::Add(std::shared_ptr<ServerCommand> command) {
  commands();
  commandsAsJson.push_back(command->toJson());
  commandsAsObjects.push_back(std::move(command));
  return commandsAsJson.back();
}

void ServerCommandQueue::UpdateJson() {
  commands();
  for (std::size_t i = 0; i < commandsAsJson.size(); ++i) {
    if (commandsAsObjects[i]) commandsAsJson[i] = commandsAsObjects[i]->toJson();
  }
}

const std::vector<std::shared_ptr<ServerCommand>>& ServerCommandQueue::commands() {
  for (std::size_t i = commandsAsObjects.size(); i < commandsAsJson.size(); ++i) {
    commandsAsObjects.push_back(GameServerStateBase::Instance().internalCreateCommand(commandsAsJson[i]));
  }
  return commandsAsObjects;
}

std::int32_t countOutstanding(const std::function<bool(const ServerCommand&)>& isMeant) {
  const GameServerStateBase& game = GameServerStateBase::Instance();
  std::int32_t count = 0;
  for (const auto& queue : {game.lastSavedQueue, game.currentQueue}) {
    if (!queue) continue;
    for (const auto& command : queue->commands()) count += command && isMeant(command->inner());
  }
  return count;
}

}  // namespace quav
