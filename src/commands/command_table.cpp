#include "commands/command_table.h"

#include "commands/account/account_sync.h"
#include "commands/framework/command_registry.h"
#include "commands/framework/server_launch.h"

namespace quav {

void addCommands(CommandRegistry& registry) {
  registry.add<ResponseLaunchCommands>();
  registry.add<ResponseSettingsCommandAttributes>();

  registry.add<ResponseAccountSyncState>();
  registry.add<ResponseGameLogout>();
}

}  // namespace quav
