#include "commands/structures/speedups.h"

#include "commands/command_test.h"
#include "commands/structures/slots.h"

namespace quav {
namespace {

using enum ValidationCode;
constexpr std::int32_t diamonds = 2, adCoin = 5, mangoRecipe = 1100, jamRecipe = 1110, eggRecipe = 1240;

// Puts something into a queue that takes so many seconds from now.
void work(CraftingQueue& queue, std::int32_t recipe, std::int32_t seconds) {
  queue.addQueue(recipe, seconds, GameServerState::Instance().getTime());
}

TEST_F(CommandTest, EachQuarterOfAnHourCostsADiamond) {
  const auto speedup = game().command<GameStructureSpeedup>(farm, 0);
  work(queueOf(farm), mangoRecipe, 900);
  for (const auto& [millisLeft, price] : {std::pair{900'000, 2}, {899'999, 1}, {1, 1}, {0, 0}}) {
    speedup->when = ServerTime(start + 900'000 - millisLeft);
    EXPECT_EQ(GameStructureSpeedup::dumbDiamondCost(player(), *speedup), price) << millisLeft;
  }
}

TEST_F(CommandTest, DiamondsFinishWork) {
  const std::int32_t stove = build(321);
  const auto twoJams = [=] {
    work(queueOf(stove), jamRecipe, 60);
    work(queueOf(stove), jamRecipe, 60);
  };
  const auto twoEggs = [] {
    work(queueOf(nursery), eggRecipe, 60);
    work(queueOf(nursery), eggRecipe, 1000);
  };
  const auto hungryLater = [] {
    ServerTime& begin = getOrder(player(), pipfrond)->timer.start;
    begin.addSeconds(1000);
  };
  run({
      {"one after another", twoJams, command<GameStructureSpeedup>(stove, 1),
       "item 2: 10 -> 9; structure 19 craft start: 1704121200000 -> 1704121140000"},
      {"side by side", twoEggs, command<GameStructureSpeedup>(nursery, 1),
       "item 2: 10 -> 8; structure 3 craft queue 1: 1240 for 1000 s since 1704121200000 -> 1240 for 1000 s "
       "since 1704120200000"},
      {"all of them", twoEggs, command<GameStructureSpeedup>(nursery, -1),
       "item 2: 10 -> 7; structure 3 craft queue 0: 1240 for 60 s since 1704121200000 -> 1240 for 60 s since "
       "1704121140000; structure 3 craft queue 1: 1240 for 1000 s since 1704121200000 -> 1240 for 1000 s "
       "since 1704120200000"},
      {"one that is done", [&] { twoEggs(), pass(60'000); }, command<GameStructureSpeedup>(nursery, 0),
       NO_ITEMS_FOUND},
      {"all, when all are done", [&] { twoEggs(), pass(1000'000); },
       command<GameStructureSpeedup>(nursery, -1), NO_ITEMS_FOUND},
      {"a monster's wait", hungryLater, command<GameStructureSpeedup>(pipfrond, 0),
       "item 2: 10 -> 8; order 7 quest timer start: 1704122200000 -> 1704121200000"},
      {"nothing to do", {}, command<GameStructureSpeedup>(farm, 0), NO_ITEMS_FOUND},
      {"a tree", {}, command<GameStructureSpeedup>(tree, 0), INCORRECT_OBJECT_TYPE},
      {"too dear", [&] { twoJams(), player().inventory.internalSetItem({diamonds, 0}); },
       command<GameStructureSpeedup>(stove, 0), INSUFFICIENT_CURRENCY},
  });
}

TEST_F(CommandTest, AdvertisementsShortenWork) {
  const auto holding = [](std::int32_t count, std::int32_t seconds) {
    return [=] {
      player().inventory.internalSetItem({adCoin, count});
      work(queueOf(nursery), eggRecipe, seconds);
    };
  };
  run({
      {"by a quarter of an hour", holding(2, 1000), command<GameStructureSpeedupAd>(nursery, adCoin, 1, 0),
       "item 5: 2 -> 1; structure 3 craft queue 0: 1240 for 1000 s since 1704121200000 -> 1240 for 1000 s "
       "since 1704120300000"},
      {"by no more than is left", holding(2, 30), command<GameStructureSpeedupAd>(nursery, adCoin, 2, 0),
       "item 5: 2 -> none; structure 3 craft queue 0: 1240 for 30 s since 1704121200000 -> 1240 for 30 s "
       "since 1704121170000"},
      {"as they did once",
       [=] {
         holding(1, 1000)();
         game().staticDataVersion = 14750;
       },
       command<GameStructureSpeedupAd>(nursery, adCoin, 1, 0),
       "item 5: 1 -> none; structure 3 craft queue 0: 1240 for 1000 s since 1704121200000 -> 1240 for 1000 s "
       "since 1704120300000"},
      {"outside the queue", holding(2, 1000), command<GameStructureSpeedupAd>(nursery, adCoin, 1, 1),
       NO_ITEMS_FOUND},
      {"without having watched", holding(0, 1000), command<GameStructureSpeedupAd>(nursery, adCoin, 1, 0),
       INSUFFICIENT_CURRENCY},
      {"paid with something else", holding(2, 1000), command<GameStructureSpeedupAd>(nursery, coins, 1, 0),
       INCORRECT_OBJECT_TYPE},
      {"for nothing", holding(2, 1000), command<GameStructureSpeedupAd>(nursery, adCoin, 0, 0),
       INCORRECT_OBJECT_TYPE},
  });
}

TEST_F(CommandTest, StructuresGetSlots) {
  run({
      {"a third one", [] { player().inventory.internalSetItem({diamonds, 20}); },
       command<GameStructureAddSlot>(farm), "item 2: 20 -> 9; structure 4 craft slots: 2 -> 3"},
      {"too dear", {}, command<GameStructureAddSlot>(farm), INSUFFICIENT_CURRENCY},
      {"one too many", [] { queueOf(farm).slotCount = 6; }, command<GameStructureAddSlot>(farm),
       INSUFFICIENT_LEVEL},
      {"a tree's", {}, command<GameStructureAddSlot>(tree), INCORRECT_OBJECT_TYPE},
      {"by the player's level", [] { player().info.level = 10; }, command<GameHatcherySyncSlots>(nursery),
       "structure 3 craft slots: 1 -> 3"},
      {"not yet", {}, command<GameHatcherySyncSlots>(nursery), INSUFFICIENT_LEVEL},
  });
}

}  // namespace
}  // namespace quav
