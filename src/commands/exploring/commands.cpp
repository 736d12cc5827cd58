#include "commands/command_table.h"
#include "commands/exploring/hidden_objects.h"
#include "commands/exploring/missions.h"
#include "commands/exploring/rift.h"
#include "commands/exploring/teleporting.h"
#include "model/game/command_registry.h"

namespace quav {

void addExploringCommands(CommandRegistry& registry) {
  registry.add<GameDeconstructItem>();
  registry.add<GameExploreCave>();
  registry.add<GameHiddenObjCollect>();
  registry.add<GameHiddenObjForceSpawn>();
  registry.add<GameMakeAWish>();
  registry.add<GameRiftExploreCollect>();
  registry.add<GameRiftExplorePrep>();
  registry.add<GameTeleportCollect>();
  registry.add<GameTeleportCollect2>();
  registry.add<GameTeleportPrep>();
  registry.add<GameTeleportPrep2>();
  registry.add<GameTeleportPrepBuyMissing>();
}

}  // namespace quav
