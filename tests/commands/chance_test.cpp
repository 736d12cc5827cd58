#include "commands/command_test.h"
#include "commands/entities/buying.h"
#include "commands/entities/collecting.h"
#include "commands/entities/gifts.h"
#include "commands/entities/moving.h"
#include "commands/entities/selling.h"
#include "commands/exploring/hidden_objects.h"
#include "commands/exploring/teleporting.h"
#include "commands/inventory/items.h"
#include "commands/islands/land.h"
#include "commands/market/buying.h"
#include "commands/market/stall.h"
#include "commands/orders/helping.h"
#include "commands/orders/ordering.h"

namespace quav {
namespace {

// Somebody who tries whatever comes to mind, with what there is and what there isn't.
struct ChanceTest : CommandTest {
  RNG chance = RNG::create(7);

  std::int32_t pick(std::initializer_list<std::int32_t> choices) {
    return choices.begin()[chance.rand(static_cast<std::int32_t>(choices.size()))];
  }
  std::int32_t tile() { return chance.rand(20) - 1; }
  std::int32_t island() { return pick({homeIsland, homeIsland, otherIsland, otherIsland, -1, 0, 99}); }
  std::int32_t thing() {
    const std::vector<WorldEntityPtr> things = player().getInstanceItems();
    const auto count = static_cast<std::int32_t>(things.size());
    return chance.rand(10) ? things[chance.rand(count)]->instanceId : chance.rand(99);
  }
  std::int32_t gate() {
    const std::shared_ptr<Structure> gate = player().findTeleporter();
    return gate ? gate->instanceId : thing();
  }
  std::int32_t slot() { return chance.rand(7) - 1; }
  std::int32_t order() { return chance.rand(2) ? thing() : -chance.rand(99); }
  std::int32_t kind() {
    return pick(
        {200, 201, 202, 204, 303, 304, 314, 320, 321, 322, teleporter, rift, 400, 401, 402, 407, mango, -1});
  }

  std::shared_ptr<ServerCommand> anything() {
    const bool flip = chance.rand(2);
    switch (chance.rand(31)) {
      case 0:
      case 1:
      case 2:
        return game().command<GameEntityBuy>(kind(), island(), chance.rand(3), tile(), tile(), flip);
      case 3:
        return game().command<GameEntityMove>(thing(), island(), chance.rand(3), tile(), tile(), flip);
      case 4:
        return game().command<GameEntitySell>(thing());
      case 5:
        return game().command<GameEntityStorage>(thing());
      case 6:
        return game().command<GameEntityRestore>(thing(), island(), chance.rand(3), tile(), tile(), flip);
      case 7:
        return game().command<GameEntityCollect>(thing());
      case 8:
        return game().command<GameMonsterGift>(thing(), mango, chance.rand(4));
      case 9:
        return game().command<GameAddIsland>(island());
      case 10:
        return game().command<GameAddGrid>(island(), chance.rand(8));
      case 11:
        return game().command<GameHiddenObjCollect>(90, island(), thing());
      case 12:
        return game().command<GameHiddenObjForceSpawn>(island(), thing());
      case 13:
        return game().command<GameTeleportPrep2>(gate(), thing(), island());
      case 14:
        return game().command<GameTeleportCollect2>(gate(), -1, 0, tile(), tile(), flip);
      case 15:
        return game().command<GameTeleportPrep>(gate(), thing(), island());
      case 16:
        return game().command<GameTeleportCollect>(gate(), 0, tile(), tile(), flip);
      case 17:
        return game().command<GameOrderComplete>(order());
      case 18:
        return game().command<GameOrderCancel>(order());
      case 19:
        return game().command<GameOrderBuyMissing>(order());
      case 20:
        return game().command<GameInventorySell>(mango, chance.rand(4), chance.rand(20) - 1);
      case 21:
      case 22:
        return game().command<GameMarketSell>(slot(), mango, chance.rand(4), chance.rand(70), 0);
      case 23:
        return game().command<GameMarketModifyListing>(slot(), chance.rand(60), 1);
      case 24:
        return game().command<GameMarketTrash>(slot());
      case 25:
        return game().command<GameMarketUnlockSlot>();
      case 26:
        return game().command<GameMarketBuy_v2>("Ann", slot(), mango, chance.rand(4), chance.rand(60) - 1);
      case 27:
      case 28:
        return game().command<ResponseMarketBuy_v2>(mango, chance.rand(4), chance.rand(4) == 0);
      case 29:
        return game().command<GameEscrowCollect>(mango, chance.rand(4));
      default:
        return game().command<GameOrderRequestHelp>(order());
    }
  }
};

TEST_F(ChanceTest, ClientAndServerAgreeWhateverThePlayerTries) {
  for (int i = 0; i < 20000; ++i) {
    if (i % 40 == 0) {
      play<GainCommand>(coins, 500);
      play<GainCommand>(xp, 40);
      play<GainCommand>(std::int32_t{2}, 20);
      for (const InventoryEntityPtr& item : player().inventory.getItemList()) {
        ASSERT_GE(item->count, 0) << item->getDatabaseID();
      }
    }
    pass(chance.rand(60'000));
    const auto command = anything();
    SCOPED_TRACE(command->toJson().ToString());
    const ValidationCode code = command->valid(player());
    if (code != ValidationCode::SUCCESS && code != ValidationCode::IS_RESPONSE) continue;
    game().processGameCommand(*command);
    game().currentQueue->Add(command);
    if (i % 100 != 0) continue;
    send();
    confirm();
    ASSERT_EQ(difference(player().toJson().ToString(), game().expectedServerState().ToString()), "");
  }
}

}  // namespace
}  // namespace quav
