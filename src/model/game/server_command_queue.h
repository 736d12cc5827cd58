#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "json/json_builders.h"

namespace quav {

class ServerCommand;

// A batch of commands, in order. The JSON of each is what counts: it is taken when the command is added, and
// goes on as it is, whether or not this client knows the command.
class ServerCommandQueue {
 public:
  ServerCommandQueue() = default;
  explicit ServerCommandQueue(const JsonObject& json);
  JsonObject toJson() const;

  bool isEmpty() const { return commandsAsJson.empty(); }
  std::int32_t commandCount() const { return static_cast<std::int32_t>(commandsAsJson.size()); }
  const JsonObject& Add(std::shared_ptr<ServerCommand> command);  // gives the JSON that it took
  // As objects, made when they are first asked for; none for each that this client does not know.
  const std::vector<std::shared_ptr<ServerCommand>>& commands();

  std::string sessionId;
  std::int32_t sessionIndex = 0;       // 0 while not set
  std::int32_t sequenceIndex = 0;      // the same
  std::int32_t immediateCommands = 0;  // those that should not wait for others; does not travel

 private:
  std::vector<JsonObject> commandsAsJson;
  std::vector<std::shared_ptr<ServerCommand>> commandsAsObjects;
};

// Whether such a command of the player is on its way, and the server has not confirmed it.
bool isOutstanding(const std::function<bool(const ServerCommand&)>& isMeant);

// How many of one kind are on their way. Whoever sends another one hears the answers to these first.
std::int32_t countOutstanding(std::int32_t commandType);

}  // namespace quav
