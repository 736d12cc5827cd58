#include "commands/command_table.h"
#include "commands/orders/helping.h"
#include "commands/orders/ordering.h"
#include "model/game/command_registry.h"

namespace quav {

void addOrderCommands(CommandRegistry& registry) {
  registry.add<GameOrderBuyMissing>();
  registry.add<GameOrderCancel>();
  registry.add<GameOrderCollectHelp>();
  registry.add<GameOrderComplete>();
  registry.add<GameOrderHelpFriend>();
  registry.add<GameOrderRequestHelp>();
  registry.add<GameOrderRequestOrder>();
  registry.add<ResponseOrderCreate>();
  registry.add<ResponseOrderCreation>();
  registry.add<ResponseOrderHelpFriend>();
}

}  // namespace quav
