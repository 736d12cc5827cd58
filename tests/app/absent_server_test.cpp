#include "app/game_fixture.h"
#include "app/practice_program.h"
#include "client/neighbours/made_up_market.h"
#include "client/neighbours/neighbours.h"
#include "client/server/command_sender.h"
#include "client/server/connection_status.h"
#include "client/server/player_sync.h"
#include "client/server/server_session.h"
#include "commands/market/views.h"
#include "island/structures/ui_airship.h"
#include "menus/market/market_buy_confirmation_script.h"
#include "menus/social/visit_banners.h"
#include "menus/social/visiting.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/last_viewed.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/rules/market/player_market.h"

namespace quav {
namespace {

// An evening with a server that comes and goes while its menus are open. What the player saw succeed is there
// in the end, and what could not be has been told.
class AbsentServerTest : protected PracticeProgram, public IslandFixture {
 public:
  static constexpr std::int32_t coconut = 51, airship = 307, observatory = 309;

  AbsentServerTest() : IslandFixture(address) {
    // What waited now would be lost below, and the player told.
    game().sender->internalForceCommandsNow();
    meet([] { return game().outstandingCommands() == 0; });
    player().info.level = 16;
    player().info.tutorialComplete = true;
    player().inventory.internalSetItem({coconut, 12});
    for (const std::int32_t currency : {CoinsID(), DiamondsID()})
      player().inventory.internalSetItem({currency, 5000});
    put(tuning().rift.Id(), coreIslandId());
    // The rift sleeps for two hours a day, and must not fall asleep meanwhile.
    constexpr std::int64_t evening = 1800;  // seconds, far more than it takes
    const Schedules& rifts = *Schedules::Instance();
    if (rifts.GetShortestRiftTimeOnIsland(coreIslandId()) > evening) {
      const std::int32_t welcome = rifts.GetActiveSchedules(coreIslandId())->begin()->first;
      traveller = std::dynamic_pointer_cast<Monster>(put(welcome, coreIslandId()));
      traveller->name = "Wanda";  // as nobody else, whatever names the first two have drawn
    }
    stop();
    adopt(player().toJson());
    comeBack();
    takeServersPlayer();
  }
  ~AbsentServerTest() override { GameServerState::disableServer = true; }

  void takeServersPlayer() {
    game().playerSync->forcePlayerSync();
    meet([] { return !game().playerSync->needPlayerSync; });
    run(3);
  }
  void comeBack() {
    start();
    overrideServerAddress(address);
    game().connectionStatus->lastSend = {};  // nobody waits for the next try
  }
  // The server is back, and has answered all that waited for it.
  void meetAgain() {
    comeBack();
    game().sender->internalForceCommandsNow();
    meet([] { return game().session->isOpen() && game().outstandingCommands() == 0; });
    run(1);
  }
  bool comesTrue(const std::function<bool()>& isOver) {
    for (int i = 0; i < 4000 && !isOver(); ++i) step(frame);
    return isOver();
  }
  void meet(const std::function<bool()>& isOver) { ASSERT_TRUE(comesTrue(isOver)); }
  void open(std::int32_t thing) {
    grid().DeselectEntity();
    grid().AttemptSelectEntity(&first(thing));
  }

  MonsterPtr traveller;  // who can go into the rift; none when it is closed, or soon will be
};

TEST_F(AbsentServerTest, CostsNobodyAnything) {
  // What is taken back from the stall cannot be taken back twice.
  play(R"(
click "MARKET"
wait "menu_market_selection"
click "menu_market_selection/Sell"
wait "menu_market_user"
click "market_entry_000"
click "sale_entry_51/Item sprite"
click "Finish"
wait "market_entry_000/Price"
wait 1)");
  stop();
  play(R"(
click "market_entry_000"
click "Delist tab"
click "Take back"
wait "market_entry_000/Item name[On its way back]"
expect disabled "market_entry_000"
click "market_entry_005"
click "menu_popup_confirmation/Yes"
wait 1)");
  EXPECT_EQ(player().market->size, 6);
  meetAgain();
  play(R"(
expect "market_entry_000/Plus icon"
click "menu_market_user/Close"
wait no "menu_market_user")");
  EXPECT_EQ(count(coconut), 12);

  // The newspaper and new stars are asked for once, however often somebody looks for them.
  stop();
  for (int i = 0; i < 2; ++i) {
    play(R"(
click "MARKET"
wait "menu_market_selection"
click "menu_market_selection/Buy"
wait "menu_market_newspaper"
key back
wait no "menu_market_newspaper")");
  }
  const Tracked astronomer;
  int boards = 0;
  game().StarChartBoardUpdated.subscribe(&astronomer, [&] { ++boards; });
  open(observatory);
  play(R"(
click "ContextButton_Gaze"
wait "menu_zodiac_star_charts"
wait 1)");
  GameStateManager::Instance().LoadZodiacCharts();
  play(R"(
wait "menu_popup_notification/Text"
wait 0.5
expect "menu_popup_notification/Text" "Nobody answers just now*")");
  shoot("absent_stars");
  play(R"(
click "menu_popup_notification/OK"
click "ContextButton_Zodiac_Home"
wait "ContextButton_Shop")");
  meetAgain();  // after 45 seconds the player would be asked what to do
  EXPECT_EQ(boards, 1);

  // Who adds a friend need not wait for it. Whoever does is told, and so is who had a wrong code.
  stop();
  constexpr const char *leave = "key back", *wait = R"(wait "menu_popup_notification"
expect "menu_popup_notification/Text" "Nobody answers just now*"
click "menu_popup_notification/OK")";
  for (const auto& [code, meanwhile] : {std::pair("nobody", leave), std::pair("tinka222", wait)}) {
    play(fmt::format(R"(
click "ContextButton_Friends"
wait 1
click "ContextButton_AddFriend"
click "Friend code input"
text {}
click "Add button"
{}
wait 1
key back
wait 1)",
                     code, meanwhile));
  }
  meetAgain();
  play(R"(
expect "menu_popup_notification/Text" "This is no friend code."
click "menu_popup_notification/OK"
wait no "menu_popup_notification")");
  EXPECT_TRUE(player().friendMap.contains("neighbour-tinka"));

  // Friends are asked for help while the stall is on its way, and somebody jumps into the rift.
  // The airship may be away just now.
  const bool isDocked = comesTrue([this] {
    auto& boat = dynamic_cast<UIAirship&>(first(airship));
    return boat.ActiveOrder() && !boat.AirshipDocking();
  });
  if (isDocked) {
    open(airship);
    play(R"(wait "Request help button" for 600)");  // a server takes its time
  }
  stop();
  if (isDocked) {
    play(R"(
click "menu_airship/Close"
wait no "menu_airship")");
    open(airship);
    play(R"(
wait "Request help button"
click "Request help button[1]"
click "menu_popup_confirmation/Yes"
wait 1
click "menu_airship/Close"
wait no "menu_airship")");
  }
  if (traveller) {
    open(tuning().rift.Id());
    play(fmt::format(R"(
wait "menu_chromatic_rift"
wait 1
drag "{}-Wanda/Picture" to "Rift slot"
wait 1
click "Begin"
wait no "menu_chromatic_rift")",
                     traveller->staticData->entityName));
  }
  meetAgain();

  takeServersPlayer();
  play(R"(expect no "menu_popup_notification")");
  EXPECT_EQ(player().market->size, 6);
  EXPECT_EQ(player().market->boatRequests.size(), isDocked ? 1u : 0u);
  EXPECT_EQ(count(coconut), 12);
  const auto rift = std::dynamic_pointer_cast<Structure>(first(tuning().rift.Id()).InstanceItem());
  EXPECT_EQ(rift->craftingQueue.peek() != nullptr, traveller != nullptr);
}

// The first is on its way already, the other two go together.
TEST_F(AbsentServerTest, WhoChangesTheirMindVisitsTheLastHostOnly) {
  std::vector<std::string> hosts;
  game().visitUpdate.subscribe(&engine, [&](bool) { hosts.push_back(game().uiPlayer->info.userId); });
  stop();
  for (const char* host : {"neighbour-tinka", "neighbour-juna", "neighbour-bramble"}) {
    if (auto* banner = UIManager::Instance()->FindActiveMenuOfType<LoadingIslandMenu>())
      banner->AndroidBackPressed();
    ASSERT_TRUE(visitPlayer(host, 0, host));
    run(1);
  }
  meetAgain();
  run(20);
  EXPECT_EQ(hosts, std::vector<std::string>{"neighbour-bramble"});
}

// No save has the time of the last newspaper, so the client forgets it.
TEST_F(AbsentServerTest, AfterASyncThePaperCanBeReadAgainAtOnce) {
  for (int time = 0; time < 2; ++time) {
    takeServersPlayer();
    play(R"(
click "MARKET"
wait "menu_market_selection"
click "menu_market_selection/Buy"
wait "Newspaper entry" for 600
key back
wait no "menu_market_newspaper")");
  }
}

// After a while the player is asked what to do, and one tap goes on.
TEST_F(AbsentServerTest, TheServerCanBeAwayForLong) {
  stop();
  game().sender->internalForceCommandsNow();
  play(R"(wait "menu_popup_connection_issues" for 60)");
  comeBack();
  play(R"(
wait 20
click "menu_popup_connection_issues/Retry button"
wait no "menu_popup_connection_issues")");
  EXPECT_FALSE(game().lastSavedQueue);

  // The try with which the question comes may be answered after all.
  stop();
  game().sender->internalForceCommandsNow();
  meet([] { return game().connectionStatus->retryCount == 4; });
  start();
  overrideServerAddress(address);
  run(20);
  play(R"(expect no "menu_popup_connection_issues")");
}

TEST_F(AbsentServerTest, NobodyWaitsForEver) {
  stop();
  play(R"(
click "ContextButton_Friends"
wait 11
expect "Friends list/Loading spinner"
click "ContextButton_TopIslands"
wait "menu_topislands/Loading spinner"
wait no "menu_topislands/Loading spinner"
key back
wait no "menu_topislands")");
  ASSERT_TRUE(visitPlayer("neighbour-tinka", 0, "Tinka"));
  run(1);
  comeBack();
  takeServersPlayer();
  EXPECT_EQ(UIManager::Instance()->ActiveMenus(), 0);
}

// The first one fails, and the second does not.
TEST_F(AbsentServerTest, OfTwoQuestionsEachHearsItsOwnAnswer) {
  const auto seller = std::string("neighbour-tinka");
  game().tryCommand(game().command<GameMarketView>(seller));
  const auto stallOfSeller = [&] {
    const auto& stall = game().lastViewed->market;
    return stall && stall->owner && stall->owner->user == seller ? stall : nullptr;
  };
  meet([&] { return stallOfSeller() != nullptr; });
  const PlayerMarket& stall = *stallOfSeller();
  // By the server's clock something new comes there every now and then, but never all at once.
  ServerTime soon(SystemClock().calendarMillis());
  soon.addSeconds(90);
  const auto later = stallOf(*findNeighbour(seller), soon);
  const auto found = std::ranges::find_if(stall.listings, [&](const auto& listing) {
    const auto& [slot, offered] = listing;
    return offered.isSameAs(later->listings[slot]) &&
           findDefinition<EntityStatic>(offered.itemId)->level <= player().info.level;
  });
  ASSERT_NE(found, stall.listings.end());
  const MarketOwner owner = *stall.owner;
  const MarketListing there = found->second;
  MarketListing gone = there;
  gone.marketSlot = 99;
  gone.price += 7;
  const std::int64_t before = count(there.itemId);
  stop();
  const auto buy = [&](const MarketListing& wanted) {
    UIManager& menus = *UIManager::Instance();
    auto* popup =
        menus.PushMenu<MarketBuyConfirmationScript>("menu_popup_market_buy", menus.frontPopupRoot.get());
    popup->Init({wanted, owner});
    popup->BuyItem();
  };
  buy(gone);
  play(R"(
wait "menu_popup_notification/Text"
expect "menu_popup_notification/Text" "The seller takes a while*"
click "menu_popup_notification/OK"
wait no "menu_popup_notification")");
  buy(there);
  comeBack();
  meet([&] { return count(there.itemId) == before + there.count; });
  run(2);
  play(R"(expect no "menu_popup_notification")");

  stop();
  play(R"(
click "ContextButton_Friends"
wait 1
click "ContextButton_AddFriend"
click "Friend code input"
text nobody
click "Add button"
key back
wait 1
click "ContextButton_AddFriend"
click "Friend code input"
text tinka222
click "Add button")");
  meetAgain();
  run(2);
  play(R"(
expect "menu_popup_notification/Text" "This is no friend code."
click "menu_popup_notification/OK"
wait no "menu_popup_notification"
expect no "menu_popup_addfriend")");
}

}  // namespace
}  // namespace quav
