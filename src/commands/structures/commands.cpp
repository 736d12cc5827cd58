#include "commands/command_table.h"
#include "commands/structures/slots.h"
#include "commands/structures/speedups.h"
#include "model/game/command_registry.h"

namespace quav {

void addStructureCommands(CommandRegistry& registry) {
  registry.add<GameHatcherySyncSlots>();
  registry.add<GameStructureAddSlot>();
  registry.add<GameStructureSpeedup>();
  registry.add<GameStructureSpeedupAd>();
}

}  // namespace quav
