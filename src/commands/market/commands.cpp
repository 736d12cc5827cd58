#include "commands/command_table.h"
#include "commands/market/buying_at_the_market.h"
#include "commands/market/stall.h"
#include "commands/market/views.h"
#include "model/game/command_registry.h"

namespace quav {

void addMarketCommands(CommandRegistry& registry) {
  registry.add<GameMarketBuy>();
  registry.add<GameMarketBuy_v2>();
  registry.add<GameMarketCollect>();
  registry.add<GameMarketDelist>();
  registry.add<GameMarketModifyListing>();
  registry.add<GameMarketPaper>();
  registry.add<GameMarketSell>();
  registry.add<GameMarketTrash>();
  registry.add<GameMarketUnlockSlot>();
  registry.add<GameMarketView>();
  registry.add<ResponseMarketBuy>();
  registry.add<ResponseMarketBuy_v2>();
  registry.add<ResponseMarketDelist>();
  registry.add<ResponseMarketPaper>();
  registry.add<ResponseMarketView>();
}

}  // namespace quav
