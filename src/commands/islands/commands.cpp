#include "commands/command_table.h"
#include "commands/framework/command_registry.h"
#include "commands/islands/land.h"

namespace quav {

void addIslandCommands(CommandRegistry& registry) {
  registry.add<GameAddGrid>();
  registry.add<GameAddIsland>();
  registry.add<GameAddMissingInitialEntityPlacement>();
}

}  // namespace quav
