#include "commands/market/buying_at_the_market.h"

#include "commands/market/market_test.h"
#include "commands/market/stall.h"
#include "commands/market/views.h"
#include "commands/seen_by_player.h"
#include "model/game/last_viewed.h"
#include "model/rules/market/news_paper.h"
#include "model/rules/space.h"

namespace quav {
namespace {

using enum ValidationCode;

TEST_F(MarketTest, BuyingPaysAtOnce) {
  const auto buy = [](std::int32_t item, std::int32_t count, std::int32_t price) {
    return command<GameMarketBuy_v2>(std::string("Ann"), 3, item, count, price);
  };
  const auto nearlyFull = openAnd(
      [] { player().inventory.internalSetItem({mango, getPlayerInventoryLimit(player()) * 10 - 5}); });
  run({
      {"two mangos", open, buy(mango, 2, 250), "item 4: 250 -> none"},
      {"too early", {}, buy(mango, 2, 250), INSUFFICIENT_LEVEL},
      {"too dear", open, buy(mango, 2, 251), INSUFFICIENT_CURRENCY},
      {"for less than nothing", open, buy(mango, 2, -1), INV_SELL_INVALID_PRICE},
      {"nothing", open, buy(mango, 0, 1), INV_SELL_INVALID_COUNT},
      {"what nobody knows", open, buy(99999, 2, 1), INCORRECT_OBJECT_TYPE},
      {"as much as fits", nearlyFull, buy(mango, 5, 1), "item 4: 250 -> 249"},
      {"more than fits", nearlyFull, buy(mango, 6, 1), INSUFFICIENT_INVENTORY_SPACE},
      {"more than fits, for an old client", [=] { nearlyFull(), game().clientVersion = 11894; },
       buy(mango, 6, 1), "item 4: 250 -> 249"},
      {"as it once was", open, command<GameMarketBuy>(std::string("Ann"), 3, mango, 2, 250), ""},
  });
}

TEST_F(MarketTest, GoodsComeWithTheAnswer) {
  constexpr std::int32_t coconut = 51;
  SeenByPlayer seen;
  int answers = 0;
  Tracked listener;
  game().MarketPurchaseResponseReceived.subscribe(&listener, [&](const ServerCommand&) { ++answers; });
  const auto quest = [] {
    forgetQuests();
    listen(QuestEventName::CRAFT_ITEM, coconut);
  };
  const auto oldClient = [=] { quest(), game().clientVersion = 16016; };
  const auto oldCatalogue = [=] { quest(), game().staticDataVersion = 14749; };
  run({
      {"bought", quest, command<ResponseMarketBuy_v2>(coconut, 2, false),
       "escrow 51: none -> 2; quest -1 log count: 0 -> 2"},
      {"bought by an old client", oldClient, command<ResponseMarketBuy_v2>(coconut, 2, false),
       "escrow 51: none -> 2"},
      {"nothing", quest, command<ResponseMarketBuy_v2>(coconut, 0, false), ""},
      {"paid back", quest, command<ResponseMarketBuy_v2>(coins, 100, true), "item 4: 250 -> 350"},
      {"paid back to an old client", [] { game().clientVersion = 17577; },
       command<ResponseMarketBuy_v2>(coins, 100, true), "escrow 4: none -> 100"},
      {"before anything was paid back", oldCatalogue, command<ResponseMarketBuy_v2>(coconut, 2, true),
       "escrow 51: none -> 2; quest -1 log count: 0 -> 2"},
      {"bought as it once was",
       {},
       command<ResponseMarketBuy>(coconut, 2, 100),
       "item 4: 250 -> 150; item 51: none -> 2"},
      {"taken off the stall",
       {},
       command<ResponseMarketDelist>(coconut, 2, 20),
       "item 4: 250 -> 230; item 51: none -> 2"},
      {"nothing taken off", {}, command<ResponseMarketDelist>(coconut, 0, 20), ""},
  });
  EXPECT_EQ(seen.take(), "+100 of 4; +100 of 4; +2 of 51; -20 of 4");
  EXPECT_EQ(answers, 12);  // each once more in its replay
}

TEST_F(MarketTest, StallsAndPapersAreShown) {
  int news = 0;
  Tracked listener;
  game().marketupdated.subscribe(&listener, [&] { ++news; });
  const auto paper = [](std::vector<PaperListing> ads) {
    const auto made = std::make_shared<NewsPaper>();
    made->ads = std::move(ads);
    return made;
  };
  const auto stall = [](const std::string& owner, std::int32_t price) {
    const auto made = std::make_shared<PlayerMarket>(7);
    made->owner = MarketOwner{owner, owner};
    made->listings[0] = {0, mango, 2, price, 0};
    return made;
  };
  const auto ads = paper(
      {{twoMangos, {"Ann", "Ann"}}, {twoMangos, {"Bob", "Bob"}}, {{1, mango, 1, 9, 0}, {"Ann", "Ann"}}});
  const auto sold = [] {
    std::string text;
    for (const PaperListing& ad : game().lastViewed->paper->ads)
      text += ad.status == ListingStatus::SOLD ? "x" : "-";
    return text;
  };
  run({{"a stall before any paper", open, command<ResponseMarketView>(stall("Ann", 40)), ""},
       {"a first paper, without ads", open, command<ResponseMarketPaper>(paper({})), ""}});
  EXPECT_EQ(sold(), "");
  run({{"a paper", open, command<ResponseMarketPaper>(ads), ""},
       {"an empty one", open, command<ResponseMarketPaper>(paper({})), ""}});
  EXPECT_EQ(sold(), "---");
  EXPECT_EQ(player().latestPaper, game().getTime());
  run({{"somebody's stall", open, command<ResponseMarketView>(stall("Ann", 40)), ""}});
  EXPECT_EQ(sold(), "--x");
  run({{"the same, cheaper", open, command<ResponseMarketView>(stall("Ann", 39)), ""}});
  EXPECT_EQ(sold(), "x-x");
  run({{"the player's own", open, command<ResponseMarketView>(stall("me", 60)),
        "market items 0: [50, 2, 40, 0] -> [50, 2, 60, 0]; market owner name: \"\" -> \"me\"; market owner "
        "user: \"\" -> \"me\"; market size: 5 -> 7"}});
  EXPECT_EQ(game().lastViewed->market, player().market);
  EXPECT_EQ(news, 7);
}

TEST_F(MarketTest, WhatIsOfferedWhileTheServerAnswersStays) {
  open();
  const auto answer = game().command<ResponseMarketView>(std::make_shared<PlayerMarket>(market()));
  answer->market->owner = MarketOwner{"me", "Me"};
  answer->market->soldItems[0] = {"Ann", 0, {}};
  const auto sell = game().command<GameMarketSell>(1, mango, 3, 50, 0);
  ASSERT_EQ(sell->valid(player()), SUCCESS);
  game().processGameCommand(*sell);
  game().currentQueue->Add(sell);
  constexpr std::int32_t part = -8;
  market().boatRequests[part] = {part, mango, 4, 30, 0};  // friends are asked for help
  game().processGameCommand(*answer);
  EXPECT_TRUE(market().boatRequests.contains(part));
  EXPECT_TRUE(market().listings.contains(1));
  EXPECT_TRUE(market().isSold(0));
  EXPECT_FALSE(answer->market->listings.contains(1));
}

TEST_F(MarketTest, ThePaperIsNewForAWhile) {
  open();
  const auto ask = [&] { return game().command<GameMarketPaper>()->valid(player()); };
  EXPECT_EQ(ask(), SUCCESS);
  player().latestPaper = game().getTime();
  pass(29'999);
  EXPECT_EQ(ask(), TIMER_DELAYED);
  pass(1);
  EXPECT_EQ(ask(), SUCCESS);
  player().info.level = 4;
  EXPECT_EQ(ask(), INSUFFICIENT_LEVEL);
  EXPECT_EQ(game().command<GameMarketView>(std::string("Ann"))->valid(player()), INSUFFICIENT_LEVEL);
}

}  // namespace
}  // namespace quav
