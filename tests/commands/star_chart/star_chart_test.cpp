#include "commands/star_chart/star_chart.h"

#include "commands/command_test.h"
#include "model/catalogue/spinner_board_static.h"

namespace quav {
namespace {

using enum ValidationCode;
constexpr std::int32_t chart = 470, stepToken = 8, spinToken = 9, kitchen = 321;
constexpr std::int32_t coinSlot = 5, palmSlot = 6, kitchenSlot = 7, monsterSlot = 8, boardSlot = 9, last = 19;

struct StarChartTest : CommandTest {
  StarChartTest() {
    catalogue().spinnerBoard(chart)->prizes = {
        {coinSlot + 1, coins, 50},         {palmSlot + 1, decoration, 1}, {kitchenSlot + 1, kitchen, 1},
        {monsterSlot + 1, monsterKind, 1}, {boardSlot + 1, chart, 1},     {last + 1, mango, 2}};
    forgetQuests();
    player().registerActiveBoard(std::make_shared<SpinnerBoardProgress>(RNG::create(5), chart));
  }
  static SpinnerBoardProgress& board() { return *player().getActiveBoardProgress(); }
  static void hold(std::int32_t item, std::int64_t count) {
    player().inventory.internalSetItem({item, count});
  }
  // The player had a free spin so many hours ago.
  static void spun(std::int32_t hoursAgo, std::int32_t days = 1) {
    player().spinnerData.lastDailySpin = game().getTime();
    player().spinnerData.lastDailySpin.addHours(-hoursAgo);
    player().spinnerData.consecutiveDays = days;
  }
  static void learn(std::int32_t quest) {
    const auto definition = QuestStatic::Create();
    definition->databaseId = quest;
    player().activeQuests.push_back(Quest::Create(std::shared_ptr<const QuestStatic>(definition)));
  }
};

TEST_F(StarChartTest, DiceMoveTheTokenAndYieldThings) {
  const auto onTheWay = [] { board().position = 2; };
  const auto free = command<GameBonusSpin>(chart, GameBonusSpin::FREE);
  const auto paid = command<GameBonusSpin>(chart, GameBonusSpin::PAID);
  run({
      {"the first one is sure",
       {},
       free,
       "board 0 position: 0 -> 3; item 4: 250 -> 260; spinners days: 0 -> 1; spinners freeSpin: 0 -> "
       "1704121200000"},
      {"later it is drawn", onTheWay, free,
       "board 0 position: 2 -> 6; board 0 rng drawn; item 4: 250 -> 260; spinners days: 0 -> 1; spinners "
       "freeSpin: 0 -> 1704121200000"},
      {"the same three times", [=] { onTheWay(), board() = {RNG::create(30), chart}, board().position = 2; },
       free,
       "board 0 position: 2 -> 12; board 0 rng drawn; spinners days: 0 -> 1; spinners freeSpin: 0 -> "
       "1704121200000"},
      {"not beyond the last slot", [] { board().position = 18; }, free,
       "board 0 position: 18 -> 19; board 0 rng drawn; item 4: 250 -> 260; spinners days: 0 -> 1; spinners "
       "freeSpin: 0 -> 1704121200000"},
      {"beyond it", [] { board().position = 20; }, free, INCORRECT_OBJECT_TYPE},
      {"without a board", {}, command<GameBonusSpin>(471, GameBonusSpin::FREE), INCORRECT_OBJECT_TYPE},
      {"for a token", [=] { onTheWay(), listen(QuestEventName::STARCHART_THROW, chart); }, paid,
       "board 0 position: 2 -> 6; board 0 rng drawn; item 4: 250 -> 260; item 9: 1 -> none; quest -49 log "
       "count: 0 -> 1"},
      {"without one", [] { hold(spinToken, 0); }, paid, INSUFFICIENT_CURRENCY},
      {"of an unknown kind", [] { hold(spinToken, 0); }, command<GameBonusSpin>(chart, 2),
       INSUFFICIENT_CURRENCY},
  });
}

TEST_F(StarChartTest, OneSpinADayIsFree) {
  const auto free = command<GameBonusSpin>(chart, GameBonusSpin::FREE);
  const auto again = [](std::int32_t position, std::int32_t quest) {
    return [=] { spun(0, 5), board().position = position, learn(quest); };
  };
  run({
      {"a second one", [] { spun(1, 1), board().position = 2; }, free,
       "board 0 position: 2 -> 6; board 0 rng drawn; item 4: 250 -> 260; spinners days: 1 -> 2; spinners "
       "freeSpin: 1704117600000 -> 1704121200000"},
      {"on the same day", [] { spun(0); }, free, TIMER_DELAYED},
      {"the fifth day brings a token", [] { spun(20, 4); }, free,
       "board 0 position: 0 -> 3; item 4: 250 -> 260; item 9: 1 -> 2; spinners days: 4 -> 5; spinners "
       "freeSpin: 1704049200000 -> 1704121200000"},
      {"a day was missed", [] { spun(50, 4); }, free,
       "board 0 position: 0 -> 3; item 4: 250 -> 260; spinners days: 4 -> 1; spinners freeSpin: "
       "1703941200000 -> 1704121200000"},
      {"players learn on the first slot", again(0, 298), free,
       "board 0 position: 0 -> 3; item 4: 250 -> 260; spinners days: 5 -> 1"},
      {"but not later", again(2, 298), free, TIMER_DELAYED},
      {"unless they learn more", again(2, 299), free,
       "board 0 position: 2 -> 6; board 0 rng drawn; item 4: 250 -> 260; spinners days: 5 -> 1"},
  });
}

TEST_F(StarChartTest, MenusKnowWhetherThereIsAFreeSpin) {
  EXPECT_TRUE(hasDailySpin());
  spun(0);
  EXPECT_FALSE(hasDailySpin());
  player().spinnerData.dailyBoardId = 0;
  EXPECT_TRUE(hasDailySpin());
}

TEST_F(StarChartTest, PrizesWithinReachCanBeCollected) {
  const auto collect = [](std::int32_t slot, std::int32_t y = -1) {
    const std::int32_t x = y < 0 ? -1 : 0;
    return command<GameBonusCollect>(chart, slot, y < 0 ? 0 : homeIsland, 0, x, y, false);
  };
  const auto at = [](std::int32_t position, std::int64_t steps) {
    return [=] { board().position = position, hold(stepToken, steps); };
  };
  const auto ending = [=](std::int32_t inHours) {
    return [=] {
      at(last, 0)();
      board().boardExpiry = game().getTime();
      board().boardExpiry.addHours(inHours);
    };
  };
  const auto full = [] {
    catalogue().getItemByID(mango)->storeVisible = true;
    board().position = last;
    hold(mango, 100000);
  };
  run({
      {"a step too far", at(3, 1), collect(coinSlot), INSUFFICIENT_CURRENCY},
      {"with steps", at(3, 2), collect(coinSlot),
       "board 0 lastCollected: 0 -> 5; board 0 position: 3 -> 5; item 4: 250 -> 300; item 8: 2 -> none"},
      {"twice", [=] { at(5, 0)(), board().lastCollected = 5; }, collect(coinSlot), NO_ITEMS_FOUND},
      {"no prize there", at(10, 0), collect(10), NO_ITEMS_FOUND},
      {"a tree", at(10, 0), collect(palmSlot, 5),
       "board 0 lastCollected: 0 -> 6; decoration 19: none -> on island 1; inventory instanceCounter: 18 -> "
       "19"},
      {"a tree for nowhere", at(10, 0), collect(palmSlot), INVALID_LOCATION},
      {"a tree for nowhere, and too far", at(0, 0), collect(palmSlot), INSUFFICIENT_CURRENCY},
      {"a tree on the castle", at(10, 0),
       command<GameBonusCollect>(chart, palmSlot, homeIsland, 0, 7, 7, false), INVALID_GRID_SPACE},
      {"a kitchen", at(10, 0), collect(kitchenSlot, 5),
       "board 0 lastCollected: 0 -> 7; inventory instanceCounter: 18 -> 19; inventory myGlobalRNG drawn; "
       "structure 19: none -> on island 1"},
      {"a monster", at(10, 0), collect(monsterSlot, 5),
       "board 0 lastCollected: 0 -> 8; inventory instanceCounter: 18 -> 19; monster "
       "19: none -> on island 1; order 19: none -> 1 of 50 for 17 of 3, 34 of 4; quests questCounter: -13 -> "
       "-15; quests questRNG drawn"},
      {"a board", at(10, 0), collect(boardSlot), INCORRECT_OBJECT_TYPE},
      {"the last one", at(last, 0), collect(last), "board 0 lastCollected: 0 -> 19; item 50: 3 -> 5"},
      {"the last one, and all begins anew", ending(1), collect(last),
       "board 0 position: 19 -> 0; item 50: 3 -> 5"},
      {"the last one after the end", ending(-1), collect(last),
       "board 0 lastCollected: 0 -> 19; item 50: 3 -> 5"},
      {"into a full vault", full, collect(last), INSUFFICIENT_INVENTORY_SPACE},
      {"without a board", {}, command<GameBonusCollect>(471, 1, 0, 0, -1, -1, false), INCORRECT_OBJECT_TYPE},
  });
}

TEST_F(StarChartTest, TheLastStepsAreForSale) {
  struct Case {
    std::int32_t slot, hoursLeft;
    std::int64_t held;
    std::string missing;
    bool isForSale;
  };
  for (const Case& one :
       {Case{last, -1, 3, "2", true}, Case{last, 1, 3, "", false}, Case{last, -1, 5, "0", false},
        Case{last, -1, 6, "", false}, Case{coinSlot, -1, 3, "2", false}}) {
    SCOPED_TRACE(fmt::format("slot {}, {} steps, {} hours left", one.slot, one.held, one.hoursLeft));
    board().position = last - 5;
    board().boardExpiry = game().getTime();
    board().boardExpiry.addHours(one.hoursLeft);
    hold(stepToken, one.held);
    const auto collect = game().command<GameBonusCollect>(chart, one.slot, 0, 0, -1, -1, false);
    const InventoryEntityList missing = collect->missingItems(player());
    EXPECT_EQ(missing.empty() ? "" : std::to_string(missing[0]->count), one.missing);
    EXPECT_EQ(collect->diamondCost(player()) > 0, one.isForSale);
  }
  const auto spin = game().command<GameBonusSpin>(chart, GameBonusSpin::PAID);
  EXPECT_EQ(spin->diamondCost(player()), 0);
  hold(spinToken, 0);
  EXPECT_GT(spin->diamondCost(player()), 0);
}

TEST_F(StarChartTest, TheServerBringsNewBoards) {
  const auto fresh = std::make_shared<SpinnerBoardProgress>(RNG::create(7), chart);
  int told = 0;
  const Tracked listener;
  game().StarChartBoardUpdated.subscribe(&listener, [&] { ++told; });
  run({
      {"any", {}, command<GameBonusNewBoard>(0), ""},
      {"unknown", {}, command<GameBonusNewBoard>(471), INCORRECT_OBJECT_TYPE},
      {"a fresh one",
       [] {
         board().position = 7;
         listen(QuestEventName::STARCHART_ACQUIRED, chart);
       },
       command<ResponseBonusNewBoard>(fresh),
       "board 0 position: 7 -> 0; board 0 rng drawn; quest -45 log count: 0 -> 1"},
  });
  EXPECT_EQ(told, 1);
}

}  // namespace
}  // namespace quav
