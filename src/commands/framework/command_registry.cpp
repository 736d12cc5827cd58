#include "commands/framework/command_registry.h"

#include "base/log.h"
#include "commands/framework/server_command.h"

namespace quav {

std::shared_ptr<ServerCommand> CommandRegistry::create(const JsonObject& json) const {
  try {
    const auto maker = makers_.find(json.getInt("command"));
    if (maker == makers_.end()) {
      Log::error("INVALID_COMMAND: no constructor for command: {}", json);
      return nullptr;
    }
    std::shared_ptr<ServerCommand> command = maker->second();
    command->fromJson(json);
    return command;
  } catch (const Error& error) {
    Log::error("INVALID_COMMAND: {}: {}", error.what(), json);
    return nullptr;
  }
}

}  // namespace quav
