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

const std::vector<std::shared_ptr<ServerCommand>>& ServerCommandQueue::commands() {
  for (std::size_t i = commandsAsObjects.size(); i < commandsAsJson.size(); ++i) {
    commandsAsObjects.push_back(GameServerStateBase::Instance().internalCreateCommand(commandsAsJson[i]));
  }
  return commandsAsObjects;
}

namespace {

std::vector<std::shared_ptr<ServerCommand>> outstandingCommands() {
  const GameServerStateBase& game = GameServerStateBase::Instance();
  std::vector<std::shared_ptr<ServerCommand>> all;
  for (const auto& queue : {game.lastSavedQueue, game.currentQueue}) {
    if (queue) all.insert(all.end(), queue->commands().begin(), queue->commands().end());
  }
  std::erase(all, nullptr);
  return all;
}

}  // namespace

bool isOutstanding(const std::function<bool(const ServerCommand&)>& isMeant) {
  return std::ranges::any_of(outstandingCommands(), [&](const auto& command) { return isMeant(*command); });
}

std::int32_t countOutstanding(std::int32_t commandType) {
  return static_cast<std::int32_t>(
      std::ranges::count(outstandingCommands(), commandType, &ServerCommand::commandType));
}

}  // namespace quav
