#include "app/game_fixture.h"
#include "base/numbers.h"
#include "client/neighbours/neighbours.h"
#include "commands/market/views.h"
#include "commands/orders/ordering.h"
#include "engine/platform/ads.h"
#include "engine/platform/platform.h"
#include "engine/ui/sprite_widget.h"
#include "island/landmarks/ui_piggybank.h"
#include "menus/market/market_entry_user.h"
#include "menus/market/market_menu_user.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/last_viewed.h"
#include "model/game/server_command_queue.h"
#include "model/player/entities/monster.h"
#include "model/ports/interface_port.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/market/news_paper.h"
#include "model/rules/market/player_market.h"

namespace quav {
namespace {

// The home island of somebody who has come far enough for the market, which stands on new land.
class MarketTest : public IslandFixture {
 public:
  MarketTest() {
    player().info.level = 8;
    player().info.tutorialComplete = true;
    player().inventory.internalSetItem({coconut, 12});
    player().inventory.internalSetItem({CoinsID(), 5000});
    sync();
  }
  static constexpr std::int32_t coconut = 51;

  static const PlayerMarket& stall() { return *player().market; }
  static const MarketListing& listing() { return stall().listings.at(0); }
};

TEST_F(MarketTest, AListingIsMadeChangedTakenBackAndSold) {
  play(R"(
click "MARKET"
wait "menu_market_selection"
wait 0.5)");
  shoot("market_selection");
  play(R"(
click "menu_market_selection/Sell"
wait "menu_market_user"
wait 0.5)");
  shoot("market_stall");
  const Ref<SceneObject> place = find("market_entry_000");
  game().marketupdated();
  run(0.1);
  EXPECT_TRUE(place) << "which the player may just be tapping";
  play(R"(click "market_entry_000")");
  run(0.1);
  EXPECT_TRUE(place->isActive()) << "it slides out of the stall first";
  shoot("market_slot_leaves");
  play(R"(
expect "Instructions"
expect no "menu_market_user/Close"
wait 0.5)");
  shoot("market_sale_empty");
  play(R"(
expect 6 "Vault entry"
drag "sale_entry_51/Item sprite" by 100 -40
expect "Star burst"
wait no "Star burst"
drag "sale_entry_51/Item sprite" to "Item display"
wait 0.5
drag "Sliders/Quantity/Slider/Knob" by 120 0
drag "Sliders/Price/Slider/Knob" by 200 0
wait 0.3)");
  shoot("market_sale");
  play(R"(
click "Finish"
wait 1)");
  ASSERT_TRUE(stall().listings.contains(0));
  EXPECT_EQ(count(coconut), 12 - listing().count);
  const std::int32_t price = listing().price;
  shoot("market_listed");

  play(R"(
click "market_entry_000"
wait 0.5)");
  shoot("market_changes");
  play(R"(
click "Advertise in market"
drag "Quantity slider/Slider/Knob" by -60 0
click "Modify"
wait 0.5
click "market_entry_000"
click "Modify"
expect "menu_popup_notification/Text" "*in 00:0*"
click "menu_popup_notification/OK"
wait no "menu_popup_notification"
click "Delist tab"
click "Take back"
expect "menu_popup_notification/Text" "Not yet*"
click "menu_popup_notification/OK"
wait no "menu_popup_notification")");
  shoot("market_take_back");
  EXPECT_EQ(listing().advertise, -1);
  EXPECT_LT(listing().price, price);
  play(R"(
pass 3m
click "Take back"
wait "market_entry_000/Plus icon"
wait 1)");
  EXPECT_EQ(count(coconut), 12);
  const std::int64_t coins = count(CoinsID());
  EXPECT_LT(coins, 5000);
  EXPECT_EQ(textOf(*find("Coins")->find("Amount")), groupedNumber(coins));

  // What is advertised is sold by the next time that the player looks.
  play(R"(
click "market_entry_001"
click "sale_entry_51/Item sprite"
click "Finish"
wait "market_entry_001/Price"
expect "market_entry_001/Item quantity" "x1"
click "menu_market_user/Close"
wait no "menu_market_user"
click "MARKET"
wait "menu_market_selection"
click "menu_market_selection/Sell"
expect "market_entry_001/Item name" "Sold! Collect"
wait 0.5)");
  shoot("market_sold");
  play(R"(
click "market_entry_001"
expect "market_entry_001/Plus icon"
click "market_entry_005"
expect "menu_popup_confirmation/Text" "Add a place*"
wait 0.5
click "menu_popup_confirmation/Yes"
wait "menu_popup_buy_materials")");
  EXPECT_GT(count(CoinsID()), coins);
  EXPECT_EQ(count(coconut), 11);
  EXPECT_EQ(stall().size, 5) << "that takes more diamonds";
}

TEST_F(MarketTest, WhatWasJustSoldCannotBeThrownAway) {
  player().market->listings[0] = {0, coconut, 2, 20, -1};
  play(R"(
click "MARKET"
wait "menu_market_selection"
click "menu_market_selection/Sell"
wait "menu_market_user"
wait 1
click "market_entry_000"
expect "Trash tab")");
  player().market->soldItems[0] = {"Ada", 0, {}};
  play(R"(
wait no "Trash tab"
expect "market_entry_000/Item name" "Sold! Collect")");
}

TEST_F(MarketTest, WhoComesHomeSeesThatSomethingWasSold) {
  EXPECT_FALSE(hasNews(tuning().market.Id()));
  player().market->listings[0] = {0, coconut, 2, 20, 0};
  sync();
  EXPECT_TRUE(hasNews(tuning().market.Id()));
}

TEST_F(MarketTest, SomebodyComesByEvenWithoutAnAdvertisement) {
  player().market->listings[0] = {0, coconut, 2, 20, -1};
  const auto look = [this] {
    play(R"(
click "MARKET"
wait "menu_market_selection"
click "menu_market_selection/Sell"
wait "menu_market_user"
wait 1)");
    const bool isSold = stall().isSold(0);
    play("click \"menu_market_user/Close\"\nwait no \"menu_market_user\"\npass 1h");
    return isSold;
  };
  EXPECT_FALSE(look());
  EXPECT_TRUE(look() || look() || look());
}

TEST_F(MarketTest, OthersSellToWhoeverCanPay) {
  play(R"(
click "MARKET"
wait "menu_market_selection"
click "menu_market_selection/Buy"
click "menu_popup_notification/OK"
wait "Newspaper entry"
wait 1)");
  shoot("market_newspaper");
  play(R"(
click "Newspaper entry[1]"
wait "menu_popup_market_buy"
expect no "menu_popup_market_buy/Seller portrait"
wait 0.5)");
  shoot("market_buy");
  EXPECT_LT(find("menu_popup_market_buy")->find("Frame")->transform().position().x, 0) << "over its tile";
  play(R"(
click "menu_popup_market_buy/Buy"
wait no "menu_popup_market_buy")");
  const std::int64_t coins = count(CoinsID());
  EXPECT_LT(coins, 5000);
  EXPECT_EQ(std::ranges::count(game().lastViewed->paper->ads, ListingStatus::SOLD, &PaperListing::status), 1);
  run(1);
  shoot("market_bought");
  play(R"(
click "Newspaper entry[1]"
wait "menu_popup_market_buy"
expect no "menu_popup_market_buy/Buy"
expect "menu_popup_market_buy/Visit"
click "menu_popup_market_buy/Close"
wait no "menu_popup_market_buy")");

  // At the stall of another seller the same can be had, but not without coins.
  player().inventory.internalSetItem({CoinsID(), 0});
  play(R"(
click "Newspaper entry[2]"
wait "menu_popup_market_buy"
click "menu_popup_market_buy/Visit"
wait "menu_market_user"
wait 1)");
  shoot("market_other_stall");
  play(R"(expect no "menu_market_user/Close")");
  // What the player has come for can still be had.
  const auto entries = engine.scene().all<MarketEntryUser>();
  const auto offered = std::ranges::find(entries, MarketEntryUser::State::offered, &MarketEntryUser::state);
  ASSERT_NE(offered, entries.end());
  play("click \"" + (*offered)->object().name() + "\"");
  play(R"(
click "menu_popup_market_buy/Buy"
wait "menu_popup_buy_materials"
wait 0.5)");
  shoot("market_poor");
  play(R"(
click "menu_popup_buy_materials/No"
wait no "menu_popup_buy_materials")");
  EXPECT_EQ(count(CoinsID()), 0);
  player().inventory.internalSetItem({CoinsID(), 5000});
  const Ref<SceneObject> place = (*offered)->object();
  const auto tooEarly =
      std::ranges::find(entries, MarketEntryUser::State::unreachable, &MarketEntryUser::state);
  ASSERT_NE(tooEarly, entries.end());
  const SpriteWidget& dusky = (*tooEarly)->object().find("Price")->find("Icon")->require<SpriteWidget>();
  const Color before = dusky.color();
  play(R"(
click "menu_popup_market_buy/Buy"
wait no "menu_popup_market_buy")");
  ASSERT_TRUE(place) << "the others stay where they are";
  EXPECT_EQ(textOf(*place->find("Item name")), "Sold");
  EXPECT_EQ(dusky.color(), before) << "and look as they did";
  play(R"(
click "menu_market_user/Back"
wait "menu_market_newspaper")");

  // Whoever has no room is told so.
  player().inventory.internalSetItem({CoinsID(), 5000});
  player().inventory.internalSetItem({coconut, 10'000});
  play(R"(
click "Newspaper entry[2]"
click "menu_popup_market_buy/Buy"
expect "menu_popup_notification/Text" "There is no room*"
click "menu_popup_notification/OK"
expect "menu_popup_market_buy/Buy")");
}

TEST_F(MarketTest, WhoLacksSomethingHearsWhoSellsIt) {
  const auto wish =
      game()
          .command<GameOrderComplete>(getPlayerMonsters(player(), coreIslandId()).at(0)->instanceId)
          ->cost(player())
          .front();
  const std::int32_t wanted = wish->getDatabaseID(), other = 80;
  player().inventory.internalSetItem({wanted, 0});
  const auto paper = std::make_shared<NewsPaper>();
  paper->ads = {{{0, other, 5, 50, 0}, {"ada", "Ada"}}};
  game().lastViewed->paper = paper;
  player().latestPaper = game().getTime();
  play(R"(
click "PIPFROND"
wait "menu_monster_order"
wait 1
drag "Item sprite[1]" to "PIPFROND"
wait "menu_popup_buy_materials"
wait 1
expect no "Market button"
click "menu_popup_buy_materials/No"
wait no "menu_popup_buy_materials")");

  paper->ads.push_back({{1, wanted, 4, 80, 0}, {"ada", "Ada"}});
  paper->ads.push_back({{2, wanted, 2, 30, 0}, {"bo", "Bo"}});
  play(R"(
drag "Item sprite[1]" to "PIPFROND"
wait "Market button"
wait 0.5)");
  shoot("market_link");
  play(R"(
click "Market button"
click "menu_popup_notification/OK"
wait "menu_market/Market item"
wait 1
expect 2 "Market item"
expect "Market item[1]/Item cost" "30"
click "Market item[1]"
click "Market item[2]"
wait 0.5
expect no "Market item[1]/Visit"
expect "Market item[2]/Visit")");
  shoot("market_sought");
  play(R"(
click "Market item[2]/Item name"
expect no "Market item[2]/Visit"
click "Market item[1]"
click "Market item[1]/Visit"
wait "menu_market_user"
wait 1)");
  shoot("market_sought_stall");
  play(R"(
click "menu_market_user/Back"
wait "menu_market/Market item"
wait 1
expect 1 "Market item"
click "Market item"
click "Market item/Buy"
click "menu_popup_notification/OK"
wait no "menu_popup_notification"
expect "Market item/Sold drape")");

  // What was bought counts for the wish at once.
  player().inventory.internalSetItem({wanted, 20});
  play(R"(
click "menu_market/Close"
wait no "menu_market"
expect "menu_monster_order/Checkmark")");
  shoot("market_wish");

  // And so for a building that is to grow.
  const std::int32_t plank = other;
  player().inventory.internalSetItem({plank, 0});
  play(R"(
key back
wait no "menu_monster_order"
click "CASTLE"
wait "menu_castle"
click "ContextButton_Upgrade"
wait "menu_upgrade"
wait 1
expect no "menu_upgrade/Requirement[1]/Checkmark"
click "menu_upgrade/Upgrade"
click "Market button"
wait "menu_market/Market item"
wait 1)");
  player().inventory.internalSetItem({plank, 20});
  play(R"(
click "menu_market/Close"
wait no "menu_market"
expect "menu_upgrade/Requirement[1]/Checkmark")");
}

TEST_F(MarketTest, FriendsHaveStallsToo) {
  const Neighbour &marlo = neighbours()[0], &tinka = neighbours()[1];
  for (const Neighbour& one : {marlo, tinka}) player().friendMap[one.userId] = friendOf(one);
  game().lastSaveSnapshot = player().deepCopy();
  play(R"(
click "MARKET"
wait "menu_market_selection"
click "menu_market_selection/Sell"
wait "menu_market_user"
wait 1
click "ContextButton_Market_Friends"
wait "Friend entry"
wait 0.5)");
  shoot("market_friends");
  play(R"(
click "Friend entry[Tinka]"
expect "menu_market_user/Title text" "Tinka's stall"
expect "Visit island"
click "menu_market_user/Back"
expect "menu_market_user/Title text" "Islander's stall"
click "Friend entry[Tinka]"
expect "menu_market_user/Title text" "Tinka's stall"
click "Close friends"
expect no "Friend entry"
click "menu_market_user/Visit island"
wait no "menu_market_user"
wait no "menu_loading_island"
wait 4
expect no "Coins")");
  ASSERT_TRUE(game().isVisiting());

  // There the host's stall can be seen too, and what the player can pay.
  auto* stall = UIManager::Instance()->PushMenu<MarketMenuUser>("menu_market_user");
  stall->Init();
  stall->FetchMarket(tinka.userId);
  play(R"(
expect "menu_market_user/Title text" "Tinka's stall"
expect "Coins"
wait 1)");
  shoot("market_visit");
  play(R"(
click "ContextButton_Market_Friends"
click "Friend entry[Marlo]"
expect "menu_market_user/Title text" "Marlo's stall"
click "menu_market_user/Back"
expect "menu_market_user/Title text" "Tinka's stall"
click "menu_market_user/Close"
wait no "menu_market_user"
expect no "Coins")");
}

// Without a server that answers.
class MarketMenuTest : public MenuFixture {};

TEST_F(MarketMenuTest, TheNewspaperHasRoomForAnAdvertisementAndNobodyWaitsForEver) {
  const std::string title = "Caf&#xE9; &#xZZ;on the beach";
  engine.platform().ads().offer(
      "native_market",
      {.nativeAds = R"({"ad_list": [{"id": 7, "placement": "native_market", "action": "Go", "title": ")" +
                    title + R"(", "description": "Lemonade for all who sing along."}]})"});
  player().info.level = 8;
  const auto paper = std::make_shared<NewsPaper>();
  for (std::int32_t i = 0; i < 10; ++i) paper->ads.push_back({{i, 50 + i % 3, i, 10 * i, 0}, {"ada", "Ada"}});
  game().lastViewed->paper = paper;
  ui->PushMenu<MenuScript>("menu_market_newspaper")->Init();
  run(0.5);
  EXPECT_TRUE(find("Loading widget")->isActive());
  run(11);
  play(R"(
expect no "Loading widget"
expect 10 "Newspaper entry"
expect "Native ad/Item name" "Café ZZ;on the beach"
click "Native ad")");
  shoot("market_ad");
  ui->PopAll();
  run(1);
  ui->PushMenu<MenuScript>("menu_market_newspaper")->Init();
  run(0.5);
  const auto isQuestion = [](const auto& command) {
    return command->commandType() == GameMarketPaper::commandCode;
  };
  EXPECT_EQ(std::ranges::count_if(game().currentQueue->commands(), isQuestion), 1);
  ui->PopAll();
  run(1);

  auto* stall = ui->PushMenu<MarketMenuUser>("menu_market_user");
  stall->Init();
  stall->FetchMarket("ada");
  run(11);
  play(R"(
expect "Unreachable"
expect no "Loading spinner")");
}

TEST_F(MarketMenuTest, WhereNobodySellsThePaperComesAtOnce) {
  player().info.level = 8;
  game().lastViewed->paper = std::make_shared<NewsPaper>();  // the one before was as empty
  ui->PushMenu<MenuScript>("menu_market_newspaper")->Init();
  run(0.5);
  const auto answer = game().command<ResponseMarketPaper>();
  answer->paper = std::make_shared<NewsPaper>();
  game().processGameCommand(*answer);
  run(1);
  play(R"(expect no "Loading widget")");
}

// The bank as it is, with so many coins and hammers.
class PiggybankTest : public IslandFixture {
 public:
  static constexpr std::int32_t bank = 1051, elsewhere = 2;
  void fill(std::int64_t coins, std::int64_t hammers) {
    if (player().info.level < 8) reach(8);
    player().info.tutorialComplete = true;
    player().inventory.internalSetItem({tuning().piggybankCoin.Id(), coins});
    player().inventory.internalSetItem({tuning().piggybankHammer.Id(), hammers});
  }
};

TEST_F(PiggybankTest, ItTakesAHammerAndEnoughInside) {
  fill(900'000, 1);
  play(R"(
click "PIGGYBANK"
wait "menu_piggybank"
expect disabled "menu_piggybank/Buy"
wait 0.5)");
  shoot("piggybank_empty");
  play(R"(click "menu_piggybank/Close")");
  run(1);
  fill(25'500'000, 0);
  first(bank).DisplayMenu();
  play(R"(
expect "menu_piggybank/Diamond amount" "25"
expect "menu_piggybank/Buy/Label" "Buy a hammer")");
  UIManager::Instance()->PopAll();
  run(1);

  // A hammer that has come by mail is taken out for it, however full the vault is.
  constexpr std::int32_t mango = 50;
  player().inventory.internalSetItem({mango, 100'000});
  Mail parcel;
  parcel.id = "parcel";
  parcel.entities["hammer"].dbId = tuning().piggybankHammer.Id();
  parcel.entities["hammer"].amount = 1;
  parcel.entities["hammer"].islandId = elsewhere;
  player().mailbox->addMail(parcel);
  const std::int64_t diamonds = count(DiamondsID());
  auto& view = dynamic_cast<UIPiggybank&>(first(bank));
  view.collectMailId = "parcel", view.collectAttachmentId = "hammer";
  view.DisplayMenu();
  run(0.5);
  shoot("piggybank");
  play(R"(
click "menu_piggybank/Buy"
wait no "menu_piggybank")");
  EXPECT_EQ(count(DiamondsID()), diamonds + 25);
  EXPECT_EQ(count(tuning().piggybankHammer.Id()), 0);
  EXPECT_TRUE((*player().mailbox)["parcel"].allAttachmentsCollected());
}

TEST_F(PiggybankTest, AdvertisersSendTheirRewardsByMail) {
  player().info.tutorialComplete = true;
  const auto rewards = std::make_shared<Mailbox>();
  for (const auto& [id, currency, amount] :
       {std::tuple("one", DiamondsID(), 50), std::tuple("two", CoinsID(), 1200)}) {
    Mail mail;
    mail.id = id;
    mail.entities["reward"].dbId = currency;
    mail.entities["reward"].amount = amount;
    mail.entities["reward"].islandId = elsewhere;  // for which it is meant
    player().mailbox->addMail(mail);
    rewards->addMail(mail);
  }
  const std::int64_t diamonds = count(DiamondsID()), coins = count(CoinsID());
  InterfacePort::current().showOfferWallRewards(rewards);
  play(R"(
expect "menu_popup_tapjoy_rewards/Text" "*: 2"
expect "menu_popup_tapjoy_rewards/Entry[2]/Count label" "1,200"
wait 0.5)");
  shoot("advertisers");
  play(R"(
click "menu_popup_tapjoy_rewards/Collect"
wait no "menu_popup_tapjoy_rewards")");
  EXPECT_EQ(count(DiamondsID()), diamonds + 50);
  EXPECT_EQ(count(CoinsID()), coins + 1200);
}

}  // namespace
}  // namespace quav
