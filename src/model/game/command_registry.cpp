#include "model/game/command_registry.h"

#include "base/log.h"
#include "model/game/server_command.h"

namespace quav {

std::shared_ptr<ServerCommand> CommandRegistry::create(const JsonObject& json) const {
  std::int32_t number = 0;
  try {
    number = json.getInt("command");
    const auto maker = makers_.find(number);
    if (maker == makers_.end()) {
      Log::error("INVALID_COMMAND: no constructor for command: {}", json);
      return nullptr;
    }
    std::shared_ptr<ServerCommand> command = maker->second();
    command->fromJson(json);
    return command;
  } catch (const Error& error) {
    // Not with what is in it: that may be a receipt.
    Log::error("INVALID_COMMAND: {} cannot be read: {}", number, error.what());
    return nullptr;
  }
}

}  // namespace quav
