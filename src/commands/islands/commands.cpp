#include "commands/command_table.h"
#include "commands/islands/land.h"
#include "model/game/command_registry.h"

namespace quav {

void addIslandCommands(CommandRegistry& registry) {
  registry.add<GameAddGrid>();
  registry.add<GameAddIsland>();
  registry.add<GameAddMissingInitialEntityPlacement>();
}

}  // namespace quav
