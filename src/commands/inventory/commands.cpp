#include "commands/command_table.h"
#include "commands/inventory/items.h"
#include "commands/inventory/piggybank.h"
#include "commands/inventory/tokens.h"
#include "model/game/command_registry.h"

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
