#include "commands/account/account_sync.h"
#include "commands/command_table.h"
#include "commands/framework/command_registry.h"

namespace quav {

void addAccountCommands(CommandRegistry& registry) {
  registry.add<ResponseAccountSyncState>();
  registry.add<ResponseGameLogout>();
}

}  // namespace quav
