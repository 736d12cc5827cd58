#include "commands/breeding/breeding.h"
#include "commands/command_table.h"
#include "model/game/command_registry.h"

namespace quav {

void addBreedingCommands(CommandRegistry& registry) {
  registry.add<GameBreederBreed>();
  registry.add<GameBreederCollect>();
  registry.add<GameHatcherCollect>();
  registry.add<ServerCheatMonsterLevel>();
}

}  // namespace quav
