#include "base/containers.h"
#include "client/automatic_commands.h"
#include "client/neighbours/made_up_airships.h"
#include "client/neighbours/made_up_answers.h"
#include "client/neighbours/made_up_letters.h"
#include "client/neighbours/made_up_market.h"
#include "client/neighbours/made_up_purchases.h"
#include "client/neighbours/neighbours.h"
#include "client/served_game.h"
#include "commands/friends/friends.h"
#include "commands/market/buying_at_the_market.h"
#include "commands/market/views.h"
#include "commands/orders/helping.h"
#include "commands/purchases/purchases.h"
#include "commands/quests/collecting.h"
#include "commands/quests/daily.h"
#include "commands/quests/progress.h"
#include "model/catalogue/daily_quest_static_state.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/loot_bag_static.h"
#include "model/game/last_viewed.h"
#include "model/game/server_command_queue.h"
#include "model/player/coupon_list.h"
#include "model/player/entities/structure.h"
#include "model/player/friend.h"
#include "model/rules/levels.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/market/news_paper.h"
#include "model/rules/market/player_market.h"
#include "model/rules/orders.h"
#include "model/rules/quests/quest.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/roles.h"

namespace quav {
namespace {

// Without a server the game answers itself.
struct OfflineTest : ServedTest, ServedGame {
  OfflineTest() {
    GameServerState::disableServer = true;
    restart();
    startPlaying();
  }
  ~OfflineTest() override { GameServerState::disableServer = false; }

  void agree() {
    do {
      game().sender->internalForceCommandsNow();
      frame();
      frame();
    } while (game().outstandingCommands() > 0);
    EXPECT_EQ(difference(text(game().lastSaveSnapshot), text(game().activePlayer)), "");
    EXPECT_TRUE(server.requests().empty());
  }
};

TEST_F(OfflineTest, NothingGoesOnWaitingForAServer) {
  play<GainCommand>(coins, 5);
  game().lastSavedQueue = std::exchange(game().currentQueue, std::make_shared<ServerCommandQueue>());
  game().saves->recordState();
  restart();
  agree();
}

TEST_F(OfflineTest, TheMarketSells) {
  play<GainCommand>(xp, 200'000);
  play<GainCommand>(coins, 5000);
  ASSERT_EQ(game().tryCommand(game().command<GameMarketPaper>()), ValidationCode::SUCCESS);
  agree();
  ASSERT_TRUE(game().lastViewed->paper);
  const PaperListing ad = game().lastViewed->paper->ads.at(3);
  const std::int64_t before = count(ad.listing.itemId);
  ASSERT_EQ(game().tryCommand(game().command<GameMarketBuy_v2>(
                ad.owner.user, ad.listing.marketSlot, ad.listing.itemId, ad.listing.count, ad.listing.price)),
            ValidationCode::SUCCESS);
  agree();
  EXPECT_EQ(count(ad.listing.itemId), before + ad.listing.count);

  // Who has saved enough finds something to build with at everybody's.
  const auto materials = findDefinition<StructureStatic>(tuning().castle.Id())->structureUpgradeItems();
  for (const Neighbour& neighbour : neighbours()) {
    EXPECT_TRUE(std::ranges::any_of(game().lastViewed->paper->ads, [&](const PaperListing& other) {
      return other.owner.user == neighbour.userId &&
             contains(materials, findDefinition<EntityStatic>(other.listing.itemId));
    })) << neighbour.name;
  }
}

TEST_F(OfflineTest, TheAirshipWantsSomethingAndEachDayHasItsQuests) {
  agree();
  const WorldEntityPtr ship = player().findEntity(homeIsland, airship);
  ASSERT_TRUE(ship);
  const QuestPtr order = getOrder(player(), ship->instanceId);
  ASSERT_TRUE(order);
  EXPECT_GE(order->data->goals.goals.size(), 2u);  // more than there is at level 1
  for (const QuestGoal& part : order->data->goals.goals) {
    EXPECT_TRUE(getOrder(player(), static_cast<std::int32_t>(part.value)));
  }
  play<GainCommand>(xp, 200'000);
  // Who asks twice at once gets them once: a second lot would suit only who has collected some meanwhile.
  ServerCommandQueue twice;
  for (int i = 0; i < 2; ++i) twice.Add(game().command<GameRequestQuests>(true));
  EXPECT_EQ(std::ranges::count(answerTo(twice, player())->commands(), ResponseRequestQuests::commandCode,
                               [](const auto& answer) { return answer->commandType(); }),
            1);
  ASSERT_EQ(game().tryCommand(game().command<GameRequestQuests>(true)), ValidationCode::SUCCESS);
  agree();
  const auto dailies = [] { return game().getQuestManager().getDailyQuests(player()); };
  const std::int32_t most = game().staticData->dailyStaticState->maxDailyQuests;
  EXPECT_EQ(std::ssize(dailies()), most);

  // The one that follows on another begins later.
  const std::int32_t reached = dailies().front()->getDatabaseID();
  play<ResponseQuestComplete>(std::vector{reached});
  ASSERT_EQ(game().tryCommand(game().command<GameQuestCollect>(reached)), ValidationCode::SUCCESS);
  ASSERT_EQ(game().tryCommand(game().command<GameRequestQuests>(false)), ValidationCode::SUCCESS);
  agree();
  EXPECT_EQ(std::ssize(dailies()), most);
  EXPECT_EQ(game().getQuestManager().getNumUnlockedDailyQuests(player()), most - 1);
}

// Also for who was past their levels when the catalogue gained them.
TEST_F(OfflineTest, TheHatcherysPlacesComeWithTheNextLevel) {
  play<GainCommand>(xp, 100'000);
  agree();
  for (const auto& one : {game().activePlayer, game().lastSaveSnapshot})
    one->findHatchery()->craftingQueue.slotCount = 2;
  play<GainCommand>(xp, xpToLevel(player()));
  agree();
  EXPECT_EQ(player().findHatchery()->craftingQueue.slotCount, 4);
}

// Only what was not done in time is lost.
TEST_F(OfflineTest, WhatWasDoneForADayCanBeCollectedLater) {
  play<GainCommand>(xp, 200'000);
  game().tryCommand(game().command<GameRequestQuests>(true));
  agree();
  const auto dailies = game().getQuestManager().getDailyQuests(player());
  ASSERT_GE(dailies.size(), 3u);
  const std::int32_t done = dailies[0]->getDatabaseID(), late = dailies[1]->getDatabaseID(),
                     open = dailies[2]->getDatabaseID();
  play<ReachCommand>(done);
  frame();  // at midnight what has run out is dropped
  EXPECT_FALSE(player().getQuest(done)->timer.end.isValid());
  play<ReachCommand>(late);
  frame(3 * millisPerDay);  // the player has left at once
  EXPECT_EQ(game().tryCommand(game().command<GameQuestExpire>(open)), ValidationCode::SUCCESS);
  for (const std::int32_t reached : {done, late})
    EXPECT_EQ(game().tryCommand(game().command<GameQuestCollect>(reached)), ValidationCode::SUCCESS);
  agree();
}

// It may have grown, or been cleared away, before anybody asked for it.
TEST_F(OfflineTest, NoGoalWaitsForWhatCannotComeAnyMore) {
  constexpr std::int32_t first = 9001, driftwood = 330;
  const std::string growth = R"({"goalType": 0, "event": 14, "op": 1, "value": "300", "count": 5})",
                    clearing = R"({"goalType": 0, "event": 11, "op": 1, "value": "330", "count": 2})",
                    byOrder = R"({"goalType": 0, "event": 13, "op": 1, "value": "300", "count": 1})",
                    ofMonster = R"({"goalType": 0, "event": 13, "op": 1, "value": "200", "count": 1})",
                    hatching = R"({"goalType": 0, "event": 3, "op": 1, "value": "200", "count": 1})";
  const auto of = [](int type, const std::string& one, const std::string& other) {
    return fmt::format(R"({{"goalType": {}, "count": 1, "goals": [{}, {}]}})", type, one, other);
  };
  constexpr int all = 1, any = 2, together = 3, either = 4;
  const std::vector<std::string> goals = {growth, clearing, of(together, byOrder, hatching),
                                          of(all, hatching, ofMonster), of(any, growth, clearing),
                                          // These can still be reached.
                                          hatching, of(any, growth, hatching),
                                          of(either, hatching, ofMonster)};
  for (std::size_t i = 0; i < goals.size(); ++i) {
    data->Quests.Items.push_back(QuestStatic::Create(
        -1, readJson(fmt::format(
                R"({{"database_id": {}, "properties": 1, "rewards": [], "next": [], "goals": {}}})",
                first + i, goals[i]))));
  }
  restart(17832);
  const auto reached = [&] {
    play<GainCommand>(coins, 1);
    agree();
    std::vector<std::int32_t> done;
    for (const QuestPtr& quest : player().activeQuests) {
      if (quest->getDatabaseID() >= first && quest->IsDone()) done.push_back(quest->getDatabaseID() - first);
    }
    return done;
  };
  EXPECT_EQ(reached(), std::vector<std::int32_t>());
  for (const auto& one : {game().activePlayer, game().lastSaveSnapshot}) {
    one->findEntity(homeIsland, castle)->setLevel(game().getStaticData()->structure(castle)->maxLevel);
    one->findEntity(homeIsland, pipfrond)->setLevel(tuning().maxMonsterLevel);
    while (const auto pile = one->findEntity(homeIsland, driftwood)) one->destroyInstanceItem(pile);
  }
  EXPECT_EQ(reached(), (std::vector<std::int32_t>{0, 1, 2, 3, 4}));
}

TEST_F(OfflineTest, TicketsOfAMonthGoWithIt) {
  constexpr std::int32_t ofMonth = 13, ofAllTime = 12;
  for (const auto& one : {game().activePlayer, game().lastSaveSnapshot}) one->info.tutorialComplete = true;
  agree();
  for (const std::int32_t ticket : {ofMonth, ofAllTime}) play<GainCommand>(ticket, 3);
  const auto ofMonthAfter = [this](int days) {
    frame(days * millisPerDay);
    agree();
    return count(ofMonth);
  };
  EXPECT_EQ(ofMonthAfter(1), 3);
  EXPECT_EQ(ofMonthAfter(31), 0);
  EXPECT_EQ(count(ofAllTime), 3);
}

// The mailbox begins with its last key. In older games those of purchases came after all of letters.
TEST_F(OfflineTest, ALetterLiesAboveWhatWasBoughtBeforeIt) {
  const auto verify = [] {
    const auto purchase = game().command<GameMakePurchase>(
        std::string("me"), std::string("com.vellumfen.quav2.coins.99"), false);
    const GameVerifyPurchase question("receipt", purchase, "android");
    return std::dynamic_pointer_cast<ResponseVerifyPurchase>(answerToReceipt(question, player()));
  };
  player().info.tutorialComplete = true;
  const Mail parcel = verify()->mail.at(0);
  Mail old = parcel;
  old.id = "purchase-" + parcel.id.substr(parcel.id.rfind('-') + 1);
  for (const Mail& bought : {parcel, old}) {
    Mailbox& mailbox = *player().mailbox;
    mailbox = {};
    mailbox.addMail(bought);
    pass(millisPerDay);
    EXPECT_EQ(verify()->message, "ALREADY_REWARDED");
    const Mail letter = makeNextLetter(player(), game().getTime()).value();
    mailbox.addMail(letter);
    EXPECT_EQ(mailbox.getLastMailId(), letter.id);
  }
}

TEST_F(OfflineTest, APackBringsWhatTheCatalogueHas) {
  constexpr std::int32_t starterPack = 4, nothing = 4080;
  Offer& pack = *game().couponList->coupons.at(starterPack);
  auto& items = pack.bonusItems.at(0)->fixedItems;
  const std::size_t known = items.size();
  items.emplace(items.begin(), nothing, 1);
  const auto purchase = game().command<GameMakePurchase>(
      std::string("me"), std::string("com.vellumfen.quav2.starterpack.99"), false);
  purchase->setOffer(pack);
  game().tryCommand(std::make_shared<GameVerifyPurchase>("receipt", purchase, "android"));
  agree();
  ASSERT_EQ(player().mailbox->mail().size(), 1u);
  EXPECT_EQ(player().mailbox->mail().begin()->second.entities.size(), known);
}

TEST_F(OfflineTest, OneIsOnesOwnFriend) {
  game().tryCommand(game().command<GameGetFriends>());
  agree();
  EXPECT_EQ(player().friendMap.size(), 1u);
  // Whom one adds together with the question is among the friends too.
  game().tryCommand(game().command<GameAddFriend>(std::string("TINKA222")));
  game().tryCommand(game().command<GameGetFriends>());
  agree();
  EXPECT_TRUE(player().friendMap.contains("neighbour-tinka"));
}

TEST(NeighboursTest, TakeAndSellNothingTwiceToWhoStartsTheGameAgain) {
  for (const bool isFirst : {true, false}) {
    const PlayedGame game(EngineOptions{.data = TestFolder::path});
    const Neighbour& friendly = *findNeighbour("neighbour-bramble");
    const ServerTime now = game.game().getTime();
    PlayerMarket stall;
    askForHelp(friendly, stall, now);
    ASSERT_FALSE(stall.boatRequests.empty());
    const auto& [part, wanted] = *stall.boatRequests.begin();
    EXPECT_EQ(stall.boatAssists.contains(part), !isFirst);
    const auto help = game.game().command<GameOrderHelpFriend>(std::string(friendly.userId), part,
                                                               wanted.itemId, wanted.count, wanted.price);
    EXPECT_EQ(takeHelp(*help, now), isFirst);

    const auto offers = makeNewsPaper(now)->ads;
    EXPECT_EQ(offers.empty(), !isFirst);
    for (const PaperListing& ad : offers) {
      const auto purchase = game.game().command<GameMarketBuy_v2>(
          ad.owner.user, ad.listing.marketSlot, ad.listing.itemId, ad.listing.count, ad.listing.price);
      EXPECT_TRUE(takeFromStall(*purchase, now));
    }
  }
  TestFolder::clear();
}

}  // namespace
}  // namespace quav
