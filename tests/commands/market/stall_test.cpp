#include "commands/market/stall.h"

#include "commands/market/market_test.h"

namespace quav {
namespace {

using enum ValidationCode;

constexpr std::int32_t diamonds = 2;

TEST_F(MarketTest, Selling) {
  constexpr std::int32_t least = 38, most = 62;  // three quarters and five quarters of 3 times 16.5
  const auto sell = [](std::int32_t slot, std::int32_t item, std::int32_t count, std::int32_t price) {
    return command<GameMarketSell>(slot, item, count, price, 0);
  };
  const auto sellTo = [=](std::int32_t price) { return sell(1, mango, 3, price); };
  const auto quest = openAnd([] { listen(QuestEventName::MARKET_AD_CREATE, 0); });
  const auto oldCatalogue = openAnd([] { game().staticDataVersion = 14343; });
  run({
      {"as cheap as can be", quest, sellTo(least),
       "item 50: 3 -> none; market items 1: none -> [50, 3, 38, 0]; quest -27 log count: 0 -> 1"},
      {"as dear as can be", open, sellTo(most), "item 50: 3 -> none; market items 1: none -> [50, 3, 62, 0]"},
      {"cheaper", open, sellTo(least - 1), INSUFFICIENT_CURRENCY},
      {"dearer", open, sellTo(most + 1), INSUFFICIENT_CURRENCY},
      {"too early", {}, sellTo(least), INSUFFICIENT_LEVEL},
      {"beside the stall", open, sell(5, mango, 3, least), INSUFFICIENT_CRAFTING_SLOTS},
      {"before the stall", open, sell(-1, mango, 3, least), INSUFFICIENT_CRAFTING_SLOTS},
      {"where something is offered", open, sell(0, mango, 3, least), REQUIREMENTS_NOT_MET},
      {"what is not for sale", open, sell(1, diamonds, 1, 100), INCORRECT_OBJECT_TYPE},
      {"what once was for sale", oldCatalogue, sell(1, diamonds, 1, 0),
       "item 2: 10 -> 9; market items 1: none -> [2, 1, 0, 0]"},
      {"what nobody knows", oldCatalogue, sell(1, 99999, 1, 0), INCORRECT_OBJECT_TYPE},
      {"more than there are", open, sell(1, mango, 4, most), INSUFFICIENT_CURRENCY},
      {"nothing", open, sell(1, mango, 0, 0), INV_SELL_INVALID_COUNT},
  });
}

TEST_F(MarketTest, Collecting) {
  const auto collect = [](std::int32_t slot) { return command<GameMarketCollect>(slot); };
  const auto quest = [] { openSold(), listen(QuestEventName::MARKET_AD_SELL, mango); };
  run({
      {"what was paid", quest, collect(0),
       "item 4: 250 -> 290; market items 0: [50, 2, 40, 0] -> none; market sales 0: [\"Ann\", 0, \"\"] -> "
       "none; quest -28 log count: 0 -> 2"},
      {"too early", {}, collect(0), INSUFFICIENT_LEVEL},
      {"unsold", open, collect(0), QUEST_INCOMPLETE},
      {"nothing there", open, collect(1), QUEST_INACTIVE},
      {"no such slot", open, collect(-1), INSUFFICIENT_CRAFTING_SLOTS},
  });
}

TEST_F(MarketTest, ChangingAListing) {
  constexpr std::int32_t least = 25;
  const auto modify = [](std::int32_t slot, std::int32_t price) {
    return command<GameMarketModifyListing>(slot, price, 1);
  };
  const auto later = [this](std::int64_t seconds) {
    return [=, this] { openJustModified(), pass(seconds * 1000); };
  };
  run({
      {"cheaper", open, modify(0, least),
       "market items 0: [50, 2, 40, 0] -> [50, 2, 25, 1]; market modified: 0 -> 1704121200000"},
      {"too cheap", open, modify(0, least - 1), INV_SELL_INVALID_PRICE},
      {"as it is", open, modify(0, 40),
       "market items 0: [50, 2, 40, 0] -> [50, 2, 40, 1]; market modified: 0 -> 1704121200000"},
      {"dearer", open, modify(0, 41), INV_SELL_INVALID_PRICE},
      {"again at once, though nothing is there", later(119), modify(1, least), TIMER_DELAYED},
      {"again in time", later(120), modify(0, least),
       "market items 0: [50, 2, 40, 0] -> [50, 2, 25, 1]; market modified: 1704121200000 -> 1704121320000"},
      {"nothing there", open, modify(1, least), NO_ITEMS_FOUND},
      {"sold", openSold, modify(0, least), NO_ITEMS_FOUND},
      {"thrown away", open, command<GameMarketTrash>(0), "market items 0: [50, 2, 40, 0] -> none"},
      {"thrown away once it is sold", openSold, command<GameMarketTrash>(0), REQUIREMENTS_NOT_MET},
      {"nothing to throw away", open, command<GameMarketTrash>(1), REQUIREMENTS_NOT_MET},
      {"no such slot", open, command<GameMarketTrash>(5), INSUFFICIENT_CRAFTING_SLOTS},
  });
}

TEST_F(MarketTest, TakingBack) {
  const auto delist = [](const std::string& user, std::int32_t slot) {
    return command<GameMarketDelist>(user, slot);
  };
  const auto fullVault = openAnd([] { player().inventory.internalSetItem({mango, 100'000}); });
  run({
      {"asked for", open, delist("me", 0), ""},
      {"nothing there", open, delist("me", 1), NO_ITEMS_FOUND},
      {"somebody else's", open, delist("Ann", 0), UNKNOWN_FAILURE},
      {"too soon", openJustModified, delist("me", 0), TIMER_DELAYED},
      {"into a full vault", fullVault, delist("me", 0), INSUFFICIENT_INVENTORY_SPACE},
      {"into a full vault, as it once was", [=] { fullVault(), game().staticDataVersion = 11722; },
       delist("me", 0), ""},
      {"without the fee", openAnd([] { player().inventory.internalSetItem({coins, 7}); }), delist("me", 0),
       INSUFFICIENT_CURRENCY},
  });
  EXPECT_EQ(GameMarketDelist::buybackCoinCost({0, mango, 1, 199, 0}), 39);
}

TEST_F(MarketTest, NothingGoesWithoutAStall) {
  open();
  player().market = nullptr;
  const std::shared_ptr<ServerCommand> commands[] = {
      game().command<GameMarketSell>(0, mango, 1, 16, 0), game().command<GameMarketCollect>(0),
      game().command<GameMarketModifyListing>(0, 16, 0),  game().command<GameMarketTrash>(0),
      game().command<GameMarketDelist>("me", 0),          game().command<GameMarketUnlockSlot>()};
  for (const auto& one : commands)
    EXPECT_EQ(one->valid(player()), REQUIREMENTS_NOT_MET) << one->commandName();
}

TEST_F(MarketTest, MoreSlots) {
  const auto rich = openAnd([] { player().inventory.internalSetItem({diamonds, 20}); });
  run({
      {"one more", rich, command<GameMarketUnlockSlot>(), "item 2: 20 -> none; market size: 5 -> 6"},
      {"too dear", open, command<GameMarketUnlockSlot>(), INSUFFICIENT_CURRENCY},
      {"all there are", [=] { rich(), market().size = 16; }, command<GameMarketUnlockSlot>(),
       INSUFFICIENT_CRAFTING_SLOTS},
  });
}

}  // namespace
}  // namespace quav
