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
  void UpdateJson();  // takes it anew, from commands that have changed since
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

// How many such things the player has asked for that the server has not confirmed.
std::int32_t countOutstanding(const std::function<bool(const ServerCommand&)>& isMeant);

// The same by their kind. Whoever sends another one hears the answers to these first.
template <class Deed>
std::int32_t countOutstanding() {
  return countOutstanding([](const ServerCommand& command) { return dynamic_cast<const Deed*>(&command); });
}

//   isOutstanding<GameMarketDelist>([slot](const auto& delist) { return delist.slot == slot; })
template <class Deed>
bool isOutstanding(const std::function<bool(const Deed&)>& isMeant) {
  const auto isIt = [&](const ServerCommand& command) {
    const auto* deed = dynamic_cast<const Deed*>(&command);
    return deed && isMeant(*deed);
  };
  return countOutstanding(isIt) > 0;
}

}  // namespace quav
