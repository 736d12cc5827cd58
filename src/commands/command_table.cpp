#include "commands/command_table.h"

#include "commands/buying_missing.h"
#include "commands/server_launch.h"
#include "model/game/command_registry.h"

namespace quav {

void addCommands(CommandRegistry& registry) {
  registry.add<GameDiamondsBuyMissing>();
  registry.add<ResponseLaunchCommands>();
  registry.add<ResponseSettingsCommandAttributes>();

  addAccountCommands(registry);
  addPurchaseCommands(registry);
  addInventoryCommands(registry);
  addMarketCommands(registry);
  addStarChartCommands(registry);
  addFriendCommands(registry);
  addMailCommands(registry);
  addEntityCommands(registry);
  addIslandCommands(registry);
  addStructureCommands(registry);
  addBreedingCommands(registry);
  addCraftingCommands(registry);
  addExploringCommands(registry);
  addOrderCommands(registry);
  addQuestCommands(registry);
}

}  // namespace quav
