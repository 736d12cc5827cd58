#include "commands/server_launch.h"

#include "model/game/game_server_state_base.h"
#include "model/game/server_command_queue.h"

namespace quav {

void ResponseLaunchCommands::ownKeys(JsonKeys& json) {
  if (json.reading() && json.reading()->containsKey("commandBatch")) {
    commands = std::make_shared<ServerCommandQueue>(json.reading()->getJsonObject("commandBatch"));
  } else if (json.writing() && commands) {
    json.writing()->add("commandBatch", commands->toJson());
  }
  json.keyUnless("commandMode", mode, MODE_SKIP_INVALIDS);
}

void ResponseLaunchCommands::internalProcess(PlayerState&, MetricsData&) {
  if (GameServerStateBase::isForFrontEnd) GameServerStateBase::Instance().launch(*this);
}

void ResponseSettingsCommandAttributes::ownKeys(JsonKeys& json) {
  if (json.reading() ? json.reading()->containsKey("data") : attributes.has_value())
    json.key("data", attributes);
  json.keyUnless("commandList", commandList, {});
}

void ResponseSettingsCommandAttributes::internalProcess(PlayerState&, MetricsData&) {
  if (commandList) return;
  GameServerStateBase::Instance().internalSetDefaultAttributes(attributes.value_or(CommandAttributes()));
}

}  // namespace quav
