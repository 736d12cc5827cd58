#include "commands/command_table.h"
#include "commands/exploring/missions.h"
#include "commands/exploring/rift.h"
#include "commands/framework/command_registry.h"

namespace quav {

void addExploringCommands(CommandRegistry& registry) {
  registry.add<GameDeconstructItem>();
  registry.add<GameExploreCave>();
  registry.add<GameMakeAWish>();
  registry.add<GameRiftExploreCollect>();
  registry.add<GameRiftExplorePrep>();
}

}  // namespace quav
