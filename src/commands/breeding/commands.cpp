#include "commands/command_table.h"
#include "commands/framework/command_registry.h"

namespace quav {

void addBreedingCommands(CommandRegistry& /*registry*/) {}

}  // namespace quav
