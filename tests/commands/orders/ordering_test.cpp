#include "commands/orders/ordering.h"

#include "commands/command_test.h"
#include "commands/orders/helping.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/xp_table.h"
#include "model/rules/market/player_market.h"
#include "model/rules/order_completion.h"

namespace quav {
namespace {

using enum ValidationCode;
constexpr std::int32_t ship = 18, part = -8, otherPart = -10;
constexpr std::int32_t diamonds = 2, whirlpool = 305, mangoRecipe = 1100;

struct OrdersTest : CommandTest {
  static void hold(std::int32_t item, std::int64_t count) {
    player().inventory.internalSetItem({item, count});
  }

  static void order(std::int32_t orderId, std::int32_t questId, std::vector<QuestGoal> goals,
                    std::initializer_list<std::pair<std::int32_t, std::int64_t>> rewards) {
    const auto definition = QuestStatic::Create();
    definition->databaseId = questId;
    definition->goals.goalType = QuestGoal::GoalType::CompleteAll;
    definition->goals.goals = std::move(goals);
    for (const auto& [item, count] : rewards)
      definition->rewards.push_back(std::make_shared<InventoryEntity>(item, count));
    player().addOrder(orderId, Quest::Create(std::shared_ptr<const QuestStatic>(definition)));
  }
  static QuestGoal goal(QuestEventName event, std::int64_t value, std::int64_t count = 1) {
    return {event, QuestGoal::OperatorType::OpEqual, value, {QuestGoal::CounterType::Count, count}};
  }
  static void wantMangos() {
    order(pipfrond, -2, {goal(QuestEventName::MONSTER_FEED_ORDER, mango, 3)},
          {{xp, 5}, {coins, 30}, {51, 1}});
  }
  // Two parts of the airship's order: four mangos, and one.
  static void loadAirship() {
    using enum QuestEventName;
    order(ship, -6, {goal(ORDER_PART, part), goal(ORDER_PART, otherPart)}, {{coins, 100}});
    order(part, part, {goal(BOAT_FEED, mango, 4)}, {{xp, 30}, {coins, 100}});
    order(otherPart, otherPart, {goal(BOAT_FEED, mango, 1)}, {{xp, 2}});
  }
  static void help(std::int32_t id) {
    player().market->boatRequests[id] = {};
    player().market->boatAssists[id] = {};
  }
};

TEST_F(OrdersTest, MonstersAndStructuresGetWhatTheyWant) {
  const auto favorite = [] { wantMangos(), entity<Monster>(pipfrond)->setFavorite(true); };
  const auto upgrade = [] {
    order(farm, -2, {goal(QuestEventName::MONSTER_FEED_ORDER, coins, 100)}, {{xp, 5}});
    entity<Structure>(farm)->internalQueueRecipe(*catalogue().recipe(1100), game().getTime(), 1.0);
  };
  run({
      {"a monster, whose coins go on",
       [] {
         wantMangos(), listen(QuestEventName::MONSTER_FEED_QUEST, mango);
         entity<Monster>(pipfrond)->ResetCoinProduction(ServerTime(start - 60'000));
       },
       command<GameOrderComplete>(pipfrond),
       "item 10: none -> 49; item 3: none -> 5; item 4: 250 -> 280; item 50: 3 -> none; item 51: none -> 1; "
       "monster 7 xp: 0 -> 5; order 7: 3 of 50 for 5 of 3, 30 of 4, 1 of 51 -> 1 of 50 for 17 of 3, 34 of 4; "
       "quest -4 log count: 0 -> 1; quests questCounter: -13 -> -15; quests questRNG drawn"},
      {"a favourite", favorite, command<GameOrderComplete>(pipfrond),
       "item 10: none -> 49; item 3: none -> 7; item 4: 250 -> 295; item 50: 3 -> none; monster 7 xp: 0 -> "
       "7; order 7: 3 of 50 for 5 of 3, 30 of 4, 1 of 51 -> 1 of 50 for 17 of 3, 34 of 4; quests "
       "questCounter: -13 -> -15; quests questRNG drawn"},
      {"a favourite, once", [=] { favorite(), game().staticDataVersion = 14343; },
       command<GameOrderComplete>(pipfrond),
       "item 10: none -> 49; item 3: none -> 7; item 4: 250 -> 295; item 50: 3 -> none; item 51: none -> 1; "
       "monster 7 xp: 0 -> 7; order 7: 3 of 50 for 5 of 3, 30 of 4, 1 of 51 -> 1 of 50 for 8 of 3, 16 of 4; "
       "quests questCounter: -13 -> -15; quests questRNG drawn"},
      {"a farm, which then works faster", upgrade, command<GameOrderComplete>(farm),
       "item 10: none -> 100; item 3: none -> 5; item 4: 250 -> 150; order 4: 100 of 4 for 5 of 3 -> 1 of "
       "81, 200 of 4 for 2 of 3; quests questCounter: -13 -> -15; quests questRNG drawn; structure 4 craft "
       "queue 0: 1100 for 15 s since 1704121200000 -> 1100 for 13 s since 1704121200000; structure 4 level: "
       "1 -> 2"},
      {"a farm that the catalogue has lost", [=] { upgrade(), entity(farm)->staticData.setId(9999); },
       command<GameOrderComplete>(farm), INCORRECT_OBJECT_TYPE},
      {"a farm that cannot grow", [=] { upgrade(), entity(farm)->setLevel(10); },
       command<GameOrderComplete>(farm), MAX_LEVEL},
      {"with too few mangos", [] { wantMangos(), hold(mango, 2); }, command<GameOrderComplete>(pipfrond),
       REQUIREMENTS_NOT_MET},
      {"later", [] { player().orderMap[pipfrond]->timer.start = ServerTime(start + 1000); },
       command<GameOrderComplete>(pipfrond), QUEST_INACTIVE},
      {"who wants nothing", [] { player().removeOrder(farm); }, command<GameOrderComplete>(farm),
       QUEST_INVALID},
      {"nobody", {}, command<GameOrderComplete>(999), INCORRECT_OBJECT_TYPE},
  });
}

// A mixture keeps its time where other work has its recipe.
TEST_F(OrdersTest, WhatIsMixedStaysWhatItIs) {
  const std::int32_t pool = build(whirlpool);
  order(pool, -2, {goal(QuestEventName::MONSTER_FEED_ORDER, coins, 100)}, {});
  queueOf(pool).internalAddCustom(mangoRecipe, game().getTime(), 1.0);
  play<GameOrderComplete>(pool);
  const double speed = entity<Structure>(pool)->getStructureStatic()->levelSpeed->tableValue(2);
  EXPECT_EQ(queueOf(pool).getTotalSecondsAtIndex(0), static_cast<std::int32_t>(mangoRecipe / speed));
}

TEST_F(OrdersTest, TheAirshipIsLoadedPartByPart) {
  run({
      {"a part", [] { loadAirship(), help(otherPart), hold(mango, 5); },
       command<GameOrderComplete>(otherPart),
       "item 3: none -> 2; item 50: 5 -> 4; market boatAssists -10: [\"\", 0, \"\"] -> none; market "
       "boatRequests -10: [0, 0, 0, 0] -> none; order -10 quest log goals 0 count: none -> 1; order -10 "
       "quest log goals 0 result: none -> true; order -10 quest log result: false -> true; order 18 quest "
       "log goals 0 count: none -> 0; order 18 quest log goals 0 result: none -> false; order 18 quest log "
       "goals 1 count: none -> 1; order 18 quest log goals 1 result: none -> true"},
      {"a part twice", [] { loadAirship(), play<GameOrderComplete>(otherPart); },
       command<GameOrderComplete>(otherPart), ALREADY_COLLECTED},
      {"all, with one part open", [] { loadAirship(), play<GameOrderComplete>(otherPart); },
       command<GameOrderComplete>(ship), QUEST_ORDER_PART_HAS_NO_RESULT},
      {"all",
       [] {
         loadAirship();
         hold(mango, 5);
         play<GameOrderComplete>(part);
         play<GameOrderComplete>(otherPart);
       },
       command<GameOrderComplete>(ship),
       "item 12: none -> 1; item 13: none -> 1; item 4: 350 -> 450; order -10: 1 of 50 for 2 of 3 -> none; "
       "order -8: 4 of 50 for 30 of 3, 100 of 4 -> none; order 18: 1 of -8, 1 of -10 for 100 of 4 -> none; "
       "structure 18 craft queue 0: 1511 for 64800 s since 0 -> 1510 for 3600 s since 1704121200000; "
       "structure 18 craft specialized: 2 -> 1; structure 18 craft start: 0 -> 1704121200000; structure 18 "
       "level: 1 -> 2"},
      {"no such part", {}, command<GameOrderComplete>(part), QUEST_INVALID},
  });
}

TEST_F(OrdersTest, OrdersCanBeCancelled) {
  run({
      {"a monster's", wantMangos, command<GameOrderCancel>(pipfrond),
       "order 7: 3 of 50 for 5 of 3, 30 of 4, 1 of 51 -> 1 of 50 for 17 of 3, 34 of 4; order 7 quest timer "
       "start: none -> 1704121500000; quests questCounter: -13 -> -15; quests questRNG drawn"},
      {"the airship's", loadAirship, command<GameOrderCancel>(ship),
       "order -10: 1 of 50 for 2 of 3 -> none; order -8: 4 of 50 for 30 of 3, 100 of 4 -> none; order 18: 1 "
       "of -8, 1 of -10 for 100 of 4 -> none; structure 18 craft queue 0: 1511 for 64800 s since 0 -> 1510 "
       "for 3600 s since 1704121200000; structure 18 craft specialized: 2 -> 1; structure 18 craft start: 0 "
       "-> 1704121200000"},
      {"nobody's", {}, command<GameOrderCancel>(part), INCORRECT_OBJECT_TYPE},
      {"one that isn't", [] { player().removeOrder(farm); }, command<GameOrderCancel>(farm), QUEST_INVALID},
  });
}

// The more, the dearer.
TEST_F(OrdersTest, MissingItemsCostDiamonds) {
  loadAirship();
  const auto missing = [&](std::int64_t held, std::int32_t id) {
    hold(mango, held);
    return game().command<GameOrderComplete>(id)->diamondCost(player());
  };
  EXPECT_EQ(missing(4, part), 0);
  EXPECT_EQ(missing(3, part), 1);
  EXPECT_EQ(missing(0, part), 4);
  EXPECT_EQ(missing(0, ship), 0);
  order(part, part, {goal(QuestEventName::BOAT_FEED, decoration)}, {});
  EXPECT_EQ(missing(0, part), std::ceil(catalogue().getItemByID(decoration)->getCalculatedDiamondValue()));
  run({
      {"and come at once", [] { loadAirship(), hold(mango, 3); }, command<GameOrderBuyMissing>(part),
       "item 2: 10 -> 9; item 50: 3 -> 4"},
      {"without diamonds", [] { loadAirship(), hold(mango, 0), hold(diamonds, 0); },
       command<GameOrderBuyMissing>(part), INSUFFICIENT_CURRENCY},
      {"for nothing", {}, command<GameOrderBuyMissing>(-99), QUEST_INVALID},
  });
}

TEST_F(OrdersTest, WhatTheCatalogueNoLongerKnowsCostsNothing) {
  const QuestPtr retired = Quest::Create(-1, readJson(R"({"quest_id":4711})"), false);
  EXPECT_TRUE(orderCost(*retired).empty());
}

TEST_F(OrdersTest, TheServerSeesWhatThePlayerSaw) {
  wantMangos();
  loadAirship();
  hold(mango, 99);
  const auto told = [](std::int32_t id) {
    const auto complete = game().command<GameOrderComplete>(id);
    game().processGameCommand(*complete);
    return complete->toJson().containsKey("orderData")
               ? JsonObjectBuilder().add("", complete->toJson().getJsonArray("orderData")).build().ToString()
               : "nothing";
  };
  EXPECT_EQ(told(pipfrond), R"({"":["50", "3"]})");
  EXPECT_EQ(told(part), R"({"":["0", "0"]})");
  EXPECT_EQ(told(-99), "nothing");
}

TEST_F(OrdersTest, FriendsHelpEachOther) {
  const auto full = [] {
    loadAirship();
    for (int id = -1; id > -4; --id) player().market->boatRequests[id] = {};
  };
  const auto helped = [] { loadAirship(), help(part); };
  const auto helpFriend = [](std::int32_t count) {
    return command<GameOrderHelpFriend>("pal", part, mango, count, 30);
  };
  run({
      {"the player asks", loadAirship, command<GameOrderRequestHelp>(part),
       "market boatRequests -8: none -> [50, 4, 30, 0]"},
      {"asks too often", full, command<GameOrderRequestHelp>(part), LIMIT_EXCEEDED},
      {"asks twice", helped, command<GameOrderRequestHelp>(part), QUEST_INVALID},
      {"asks for nothing", {}, command<GameOrderRequestHelp>(part), QUEST_INVALID},
      {"asks for a monster", wantMangos, command<GameOrderRequestHelp>(pipfrond), QUEST_INVALID},
      {"a friend has helped", helped, command<GameOrderCollectHelp>(part),
       "order -8 quest log goals 0 count: none -> 4; order -8 quest log goals 0 result: none -> true; order "
       "-8 quest log result: false -> true; order 18 quest log goals 0 count: none -> 1; order 18 quest log "
       "goals 0 result: none -> true; order 18 quest log goals 1 count: none -> 0; order 18 quest log goals "
       "1 result: none -> false"},
      {"has helped before", [=] { helped(), play<GameOrderCollectHelp>(part); },
       command<GameOrderCollectHelp>(part), UNKNOWN_FAILURE},
      {"nobody has", loadAirship, command<GameOrderCollectHelp>(part), REQUIREMENTS_NOT_MET},
      {"the player helps", {}, helpFriend(3), "item 50: 3 -> none"},
      {"has too few", {}, helpFriend(4), REQUIREMENTS_NOT_MET},
      {"has less than nothing", {}, helpFriend(-1), INVALID_COST_LIST},
  });
  loadAirship();
  player().market = nullptr;
  EXPECT_EQ(game().command<GameOrderRequestHelp>(part)->valid(player()), REQUIREMENTS_NOT_MET);
  EXPECT_EQ(game().command<GameOrderCollectHelp>(part)->valid(player()), REQUIREMENTS_NOT_MET);
}

// --- what the server sends

TEST_F(OrdersTest, TheServerMakesOrdersAndPaysHelpers) {
  const auto answer = [](const std::string& json) {
    const PlayerFacts before(player());
    const auto command = game().internalCreateCommand(readJson(json));
    EXPECT_EQ(command->valid(player()), IS_RESPONSE);
    game().processGameCommand(*command);
    return before.changesTo(PlayerFacts(player()));
  };
  loadAirship();
  const std::string quest = player().orderMap[part]->toJson().ToString();
  player().removeOrder(part);
  player().removeOrder(otherPart);
  EXPECT_EQ(answer(R"({"command":1408,"when":1,"entity":-8,"data":)" + quest + "}"),
            "order -8: none -> 4 of 50 for 30 of 3, 100 of 4");
  EXPECT_EQ(answer(R"({"command":1411,"when":1,"data":[{"monster":-10,"quest":)" + quest + "}]}"),
            "order -10: none -> 4 of 50 for 30 of 3, 100 of 4");
  const std::string help = R"({"command":1407,"when":1,"item":50,"count":4,"cost":)";
  EXPECT_EQ(answer(help + "30}"),
            "escrow 3: none -> 30; escrow 4: none -> 30; item 14: none -> 1; item 16: none -> 1");
  EXPECT_EQ(answer(help + "0}"), "escrow 50: none -> 4");
}

}  // namespace
}  // namespace quav
