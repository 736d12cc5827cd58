#include "commands/crafting/collecting.h"

#include "commands/command_test.h"
#include "commands/crafting/selling.h"
#include "model/catalogue/offer.h"
#include "model/rules/quests/quest_event_name.h"

namespace quav {
namespace {

using enum ValidationCode;
constexpr std::int32_t whirlpool = 305, wishingWell = 3379, deconstructor = 3548, cave = 304;

struct CollectingTest : CommandTest {
  CollectingTest() { forgetQuests(); }
  // Finished in this second.
  std::function<void()> done(std::int32_t structure, std::int32_t recipe,
                             std::vector<std::int32_t> kept = {}) {
    return [=, this] {
      CraftingQueue& queue = queueOf(structure);
      queue.specializedData = kept;
      queue.addQueue(recipe, 60, game().getTime());
      pass(60'000);
    };
  }
  static void fillVault() { player().inventory.internalSetItem({80, 100'000}); }
};

TEST_F(CollectingTest, FinishedWorkPays) {
  using enum QuestEventName;
  const auto mango = done(farm, 1100), upgrade = done(farm, 1525), clearing = done(driftwood, 1540);
  run({
      {"a harvest", [=] { listen(CRAFT_ITEM, 50), mango(); }, command<GameCraftQueueCollect>(farm, 0),
       "item 3: none -> 2; item 50: 3 -> 4; quest -1 log count: 0 -> 1; structure 4 craft queue 0: 1100 for "
       "60 s since 1704121200000 -> none"},
      {"a second too early", [&] { queueOf(farm).addQueue(1100, 61, game().getTime()), pass(60'000); },
       command<GameCraftQueueCollect>(farm, 0), NO_ITEMS_FOUND},
      {"the next one, which is not done",
       [&] { mango(), queueOf(farm).addQueue(1100, 60, game().getTime()); },
       command<GameCraftQueueCollect>(farm, 1), NO_ITEMS_FOUND},
      {"into a full vault", [&] { done(farm, 1101)(), fillVault(); }, command<GameCraftQueueCollect>(farm, 0),
       INSUFFICIENT_INVENTORY_SPACE},
      {"an upgrade", upgrade, command<GameCraftQueueCollect>(farm, 0),
       "item 10: none -> 1; item 3: none -> 2; structure 4 craft queue 0: 1525 for 60 s since 1704121200000 "
       "-> none; structure 4 level: 1 -> 2"},
      {"an upgrade that it has", [&] { upgrade(), entity(farm)->setLevel(2); },
       command<GameCraftQueueCollect>(farm, 0),
       "item 10: none -> 1; item 3: none -> 2; structure 4 craft queue 0: 1525 for 60 s since 1704121200000 "
       "-> none"},
      {"a breeding ground's own growth, after it has bred", done(breeder, 1525, {200, 201}),
       command<GameCraftQueueCollect>(breeder, 0),
       "item 10: none -> 1; item 3: none -> 2; structure 2 craft queue 0: 1525 for 60 s since 1704121200000 "
       "-> none; structure 2 craft start: 1704121200000 -> 1704121260000; structure 2 level: 1 -> 2"},
      {"a monster, which waits in storage", done(farm, 1240), command<GameCraftQueueCollect>(farm, 0),
       "inventory instanceCounter: 18 -> 19; inventory storage storage 0: none -> 19; "
       "item 3: none -> 1; monster 19: none -> on island 0; order 19: none -> 1 of 50 for 17 of 3, 34 of 4; "
       "quests questCounter: -13 -> -15; quests questRNG drawn; structure 4 craft queue 0: 1240 for 60 s "
       "since 1704121200000 -> none"},
      {"the clearing of driftwood", [&] { listen(OBSTACLE_REMOVE, 330), clearing(), fillVault(); },
       command<GameCraftQueueCollect>(driftwood, 0),
       "item 3: none -> 3; item 80: 100000 -> 100001; quest -11 log count: 0 -> 1; structure 10: on island 1 "
       "-> none"},
      {"nothing", {}, command<GameCraftQueueCollect>(farm, 0), NO_ITEMS_FOUND},
      {"a tree", {}, command<GameCraftQueueCollect>(tree, 0), INCORRECT_OBJECT_TYPE},
  });
}

TEST_F(CollectingTest, MixturesComeOut) {
  const std::int32_t pool = build(whirlpool);
  run({
      {"as something new", done(pool, 120, {1330, 114, 15}), command<GameCraftQueueCollect>(pool, 0),
       "item 10: none -> 2; item 3: none -> 1; item 83: none -> 1; structure 19 craft queue 0: 120 for 60 s "
       "since 1704121200000 -> none; structure 19 craft start: 1704121200000 -> 1704121260000"},
      {"as they went in", done(pool, 120, {0, 114, 50}), command<GameCraftQueueCollect>(pool, 0),
       "item 114: none -> 1; item 3: none -> 1; item 50: 3 -> 4; structure 19 craft queue 0: 120 for 60 s "
       "since 1704121200000 -> none; structure 19 craft start: 1704121200000 -> 1704121260000"},
  });
}

TEST_F(CollectingTest, WishesAndPiecesPaySinceSomeVersion) {
  const std::int32_t well = build(wishingWell), press = build(deconstructor);
  const auto wish = done(well, 1320, {1320}), pieces = done(press, 3557, {1125});
  run({
      {"a wish", wish, command<GameCraftQueueCollect>(well, 0),
       "item 10: none -> 1; item 3: none -> 3; item 50: 3 -> 4; structure 19 craft queue 0: 1320 for 60 s "
       "since 1704121200000 -> none; structure 19 craft rng drawn; structure 19 craft start: 1704121200000 "
       "-> 1704121260000"},
      {"a wish of old", [=] { game().clientVersion = 17741, wish(); },
       command<GameCraftQueueCollect>(well, 0),
       "item 10: none -> 1; item 3: none -> 1; structure 19 craft queue 0: 1320 for 60 s since 1704121200000 "
       "-> none; structure 19 craft start: 1704121200000 -> 1704121260000"},
      {"pieces", pieces, command<GameCraftQueueCollect>(press, 0),
       "item 10: none -> 1; item 143: none -> 1; item 3: none -> 1; structure 20 craft queue 0: 3557 for 60 "
       "s since 1704121200000 -> none; structure 20 craft rng drawn; structure 20 craft start: 1704121200000 "
       "-> 1704121260000"},
      {"pieces of old", [=] { game().clientVersion = 17795, pieces(); },
       command<GameCraftQueueCollect>(press, 0),
       "item 10: none -> 1; item 3: none -> 1; structure 20 craft queue 0: 3557 for 60 s since 1704121200000 "
       "-> none; structure 20 craft start: 1704121200000 -> 1704121260000"},
  });
}

TEST_F(CollectingTest, ExplorersBringThingsHome) {
  const std::int32_t hole = build(cave, 3);
  player().info.level = 5;
  const auto home = [=, this](std::int32_t gene) {
    return [=, this] {
      entity(pipfrond)->setBusy(true);
      done(hole, 1310, {1310, gene, pipfrond})();
    };
  };
  run({
      {"by their genes", home(1300), command<GameCraftQueueCollect>(hole, 0),
       "item 10: none -> 2; item 3: none -> 4; item 36: none -> 1; item 80: none -> 1; monster 7 busy: true "
       "-> false; order 7 quest timer start: 1704121200000 -> 1704121260000; structure 19 craft queue 0: "
       "1310 for 60 s since 1704121200000 -> none; structure 19 craft rng drawn; structure 19 craft start: "
       "1704121200000 -> 1704121260000"},
      {"but nothing out of season", home(1306), command<GameCraftQueueCollect>(hole, 0),
       "item 10: none -> 2; item 3: none -> 4; item 80: none -> 1; monster 7 busy: true -> false; order 7 "
       "quest timer start: 1704121200000 -> 1704121260000; structure 19 craft queue 0: 1310 for 60 s since "
       "1704121200000 -> none; structure 19 craft rng drawn; structure 19 craft start: 1704121200000 -> "
       "1704121260000"},
      {"without a gene", home(0), command<GameCraftQueueCollect>(hole, 0),
       "item 10: none -> 2; item 3: none -> 4; item 80: none -> 1; monster 7 busy: true -> false; order 7 "
       "quest timer start: 1704121200000 -> 1704121260000; structure 19 craft queue 0: 1310 for 60 s since "
       "1704121200000 -> none; structure 19 craft rng drawn; structure 19 craft start: 1704121200000 -> "
       "1704121260000"},
      {"as they did once", [=] { game().clientVersion = 17486, home(1306)(); },
       command<GameCraftQueueCollect>(hole, 0),
       "item 10: none -> 2; item 174: none -> 1; item 3: none -> 4; item 80: none -> 1; monster 7 busy: true "
       "-> false; order 7 quest timer start: 1704121200000 -> 1704121260000; structure 19 craft queue 0: "
       "1310 for 60 s since 1704121200000 -> none; structure 19 craft rng drawn; structure 19 craft start: "
       "1704121200000 -> 1704121260000"},
  });
}

// What is shown before is what comes out.
TEST_F(CollectingTest, PreviewsComeTrue) {
  const std::int32_t well = build(wishingWell), hole = build(cave, 3), press = build(deconstructor);
  for (const auto& prepare :
       {done(well, 1321, {1321}), done(hole, 1312, {1312, 1300, pipfrond}), done(press, 3557, {1126})})
    prepare();
  for (const std::int32_t structure : {well, hole, press}) {
    const auto collect = game().command<GameCraftQueueCollect>(structure, 0);
    std::map<std::int32_t, std::int64_t> shown;
    for (const InventoryEntityPtr& item : collect->reward(player()))
      shown[item->getDatabaseID()] += item->count;
    for (auto& [item, total] : shown) total += count(item);
    game().processGameCommand(*collect);
    for (const auto& [item, total] : shown) EXPECT_EQ(count(item), total) << structure << ": " << item;
  }
}

TEST_F(CollectingTest, TheAirshipGoesAndComesBack) {
  const std::int32_t ship = build(airship);
  const auto cycle = [=, this](std::int32_t phase) {
    return [=, this] {
      queueOf(ship).internalClearQueue();
      done(ship, 1510, {phase})();
      pass(10'000);
    };
  };
  run({{"away", cycle(1), command<GameCraftQueueCollect>(ship, 0),
        "item 10: none -> 72; item 3: none -> 1; structure 19 craft queue 0: 1510 for 60 s since "
        "1704121200000 -> 1511 for 64800 s since 1704121270000; structure 19 craft specialized: 1 -> 2; "
        "structure 19 craft start: 1704121200000 -> 1704121270000"},
       {"back since ten seconds", cycle(2), command<GameCraftQueueCollect>(ship, 0),
        "item 10: none -> 72; item 3: none -> 1; structure 19 craft queue 0: 1510 for 60 s since "
        "1704121200000 -> 1510 for 3600 s since 1704121260000; structure 19 craft specialized: 2 -> 1; "
        "structure 19 craft start: 1704121200000 -> 1704121260000"}});
}

TEST_F(CollectingTest, EggsAreSold) {
  using enum QuestEventName;
  const auto egg = done(nursery, 1240);
  run({
      {"a second after they are done", [&] { listen(ENTITY_SELL, 0), egg(), pass(1000); },
       command<GameCraftQueueSell>(nursery, 0),
       "item 4: 250 -> 257; quest -26 log count: 0 -> 1; structure 3 craft queue 0: 1240 for 60 s since "
       "1704121200000 -> none"},
      {"in the same second", egg, command<GameCraftQueueSell>(nursery, 0), NO_ITEMS_FOUND},
      {"a mango", [&] { done(farm, 1100)(), pass(1000); }, command<GameCraftQueueSell>(farm, 0),
       INCORRECT_OBJECT_TYPE},
      {"nothing", {}, command<GameCraftQueueSell>(nursery, 0), NO_ITEMS_FOUND},
      {"a tree", {}, command<GameCraftQueueSell>(tree, 0), INCORRECT_OBJECT_TYPE},
  });
}

}  // namespace
}  // namespace quav
