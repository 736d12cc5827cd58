#include "commands/command_table.h"
#include "commands/framework/command_registry.h"
#include "commands/inventory/items.h"
#include "commands/inventory/piggybank.h"
#include "commands/inventory/tokens.h"

namespace quav {

void addInventoryCommands(CommandRegistry& registry) {
  registry.add<GameEscrowCollect>();
  registry.add<GameInventoryLotto>();
  registry.add<GameInventorySell>();
  registry.add<GamePiggybankCollect>();
  registry.add<GameTokensCollect>();
  registry.add<ResponseInventoryAdd>();
  registry.add<ResponseTokensUpdate>();
}

}  // namespace quav
