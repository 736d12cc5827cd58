#include "commands/command_table.h"
#include "commands/crafting/collecting.h"
#include "commands/crafting/queueing.h"
#include "commands/crafting/selling.h"
#include "model/game/command_registry.h"

namespace quav {

void addCraftingCommands(CommandRegistry& registry) {
  registry.add<GameCraftBuyMissing>();
  registry.add<GameCraftQueueAdd>();
  registry.add<GameCraftQueueAddPair>();
  registry.add<GameCraftQueueCancel>();
  registry.add<GameCraftQueueCollect>();
  registry.add<GameCraftQueueSell>();
}

}  // namespace quav
