#include "commands/command_table.h"

#include "commands/every_command.h"
#include "model/game/command_registry.h"

namespace quav {

void addCommands(CommandRegistry& registry) {
  EveryCommand::visit([&]<class Kind> { registry.add<Kind>(); });
}

}  // namespace quav
