#include "commands/command_table.h"
#include "commands/framework/command_registry.h"
#include "commands/structures/slots.h"
#include "commands/structures/speedups.h"

namespace quav {

void addStructureCommands(CommandRegistry& registry) {
  registry.add<GameHatcherySyncSlots>();
  registry.add<GameStructureAddSlot>();
  registry.add<GameStructureSpeedup>();
  registry.add<GameStructureSpeedupAd>();
}

}  // namespace quav
