#include "commands/inventory/items.h"
#include "base/enum_names.h"

#include "commands/command_test.h"
#include "commands/inventory/piggybank.h"
#include "commands/inventory/tokens.h"
#include "commands/seen_by_player.h"

namespace quav {
namespace {

using enum ValidationCode;

constexpr std::int32_t hammer = 11;

TEST_F(CommandTest, ItemsAreSoldForWhatTheyAreWorthAtMost) {
  constexpr std::int32_t most = 16;  // half of 16.5 for each
  run({
      {"for all they are worth",
       {},
       command<GameInventorySell>(mango, 2, most),
       "item 10: none -> 16; item 4: 250 -> 266; item 50: 3 -> 1"},
      {"for more", {}, command<GameInventorySell>(mango, 2, most + 1), INV_SELL_INVALID_PRICE},
      {"for less than nothing", {}, command<GameInventorySell>(mango, 2, -1), INV_SELL_INVALID_PRICE},
      {"for nothing", {}, command<GameInventorySell>(mango, 2, 0), "item 50: 3 -> 1"},
      {"none", {}, command<GameInventorySell>(mango, 0, 0), INV_SELL_INVALID_COUNT},
      {"more than there are", {}, command<GameInventorySell>(mango, 4, 0), NO_ITEMS_FOUND},
      {"what nobody knows", {}, command<GameInventorySell>(99999, 1, 1), INV_SELL_INVALID_PRICE},
  });
}

TEST_F(CommandTest, ItemsComeAndGo) {
  SeenByPlayer seen;
  const auto waiting = [] { player().inventoryEscrow.internalSetItem({mango, 5}); };
  run({
      {"out of escrow", waiting, command<GameEscrowCollect>(mango, 5),
       "escrow 50: 5 -> none; item 50: 3 -> 8"},
      {"more than waits", waiting, command<GameEscrowCollect>(mango, 6), NO_ITEMS_FOUND},
      {"none out of escrow", waiting, command<GameEscrowCollect>(mango, 0), INV_SELL_INVALID_COUNT},
      {"for a draw", {}, command<GameInventoryLotto>(mango, 1, std::string("wheel")), "item 50: 3 -> 2"},
      {"too many for a draw",
       {},
       command<GameInventoryLotto>(mango, 4, std::string("wheel")),
       NO_ITEMS_FOUND},
      {"from the server", {}, command<ResponseInventoryAdd>(mango, 4), "item 50: 3 -> 7"},
  });
  EXPECT_EQ(seen.take(), "+5 of 50");
}

TEST_F(CommandTest, APiggyBankBreaksForMoreThanAMillion) {
  SeenByPlayer seen;
  const auto saved = [](std::int64_t count) {
    return [=] {
      player().inventory.internalSetItem({piggybankCoin, count});
      player().inventory.internalSetItem({hammer, 1});
    };
  };
  const auto open = [](std::int64_t count) {
    return command<GamePiggybankCollect>(hammer, count, std::string("m"));
  };
  run({
      {"a million", saved(1'000'000), open(1'000'000), INVALID_COST_LIST},
      {"one more", saved(1'000'001), open(1'000'001),
       "item 10: 1000001 -> 10; item 11: 1 -> none; item 2: 10 -> 11"},
      {"nearly three millions", saved(3'000'000), open(2'999'999),
       "item 10: 3000000 -> 11; item 11: 1 -> none; item 2: 10 -> 12"},
      {"more than is in it", saved(1'000'001), open(1'000'002), INVALID_COST_LIST},
      {"with a fruit", saved(2'000'000),
       command<GamePiggybankCollect>(mango, std::int64_t{2'000'000}, std::string()), COST_MISMATCH},
      {"without a hammer", [=] { saved(2'000'000)(), player().inventory.internalSetItem({hammer, 0}); },
       open(2'000'000), INSUFFICIENT_CURRENCY},
  });
  EXPECT_EQ(seen.take(), "-1000001 of 10; +1 of 2; +10 of 10; -2999999 of 10; +2 of 2; +10 of 10");
}

TEST_F(CommandTest, TokensAreCollectedUpToATime) {
  constexpr std::int32_t starterPack = 483, startOfStarterPack = 2;
  const auto collect = [](std::int64_t time) {
    const auto made = game().command<GameTokensCollect>(ServerTime(time));
    const ValidationCode code = made->valid(player());
    if (code == SUCCESS) runOnBoth(made);
    return fmt::format("{}: {} mangos, {} packs, {} left", nameOf(code), count(mango), count(starterPack),
                       player().tokenBox->getTokenDictionary().size());
  };
  EXPECT_EQ(collect(20), "UNKNOWN_FAILURE: 3 mangos, 0 packs, 0 left");
  TokenBox box;
  box.addToken({ServerTime(10), mango, 1});
  box.addToken({ServerTime(20), starterPack, 1});
  box.addToken({ServerTime(30), mango, 4});
  runOnBoth(game().command<ResponseTokensUpdate>(box));
  EXPECT_EQ(collect(25), "UNKNOWN_FAILURE: 3 mangos, 0 packs, 3 left");
  EXPECT_EQ(collect(20), "SUCCESS: 4 mangos, 1 packs, 1 left");
  EXPECT_EQ(player().latestTokenCollected(), ServerTime(20));
  EXPECT_EQ(player().inventory.hasTimeStamp(startOfStarterPack)->time, game().getTime());
  runOnBoth(game().command<ResponseTokensUpdate>(box));  // what has been collected does not count again
  EXPECT_EQ(collect(30), "SUCCESS: 8 mangos, 1 packs, 2 left");
}

}  // namespace
}  // namespace quav
