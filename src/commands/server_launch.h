#pragma once

#include <memory>

#include "model/game/command_attributes.h"
#include "model/game/server_command.h"

namespace quav {

class ServerCommandQueue;

// Commands that the server has the client run in the player's name, in the next frame.
struct ResponseLaunchCommands : Command<1125, "launch_commands_response", ServerCommandResponse> {
  enum Mode : std::int32_t {
    MODE_SKIP_INVALIDS,    // leaves out what the player may not do
    MODE_CUT_SHORT,        // ends there
    MODE_IGNORE_VALIDITY,  // runs everything
  };

  void ownKeys(JsonKeys& json) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::shared_ptr<ServerCommandQueue> commands;
  std::int32_t mode = MODE_SKIP_INVALIDS;
};

// How the client gathers commands from now on.
struct ResponseSettingsCommandAttributes
    : Command<9001, "response_command_attributes", ServerCommandResponse> {
  void ownKeys(JsonKeys& json) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::optional<CommandAttributes> attributes;
  // The kinds that it is about, which changes nothing here.
  std::optional<std::vector<std::int32_t>> commandList;
};

}  // namespace quav
