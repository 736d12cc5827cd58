#include "commands/exploring/rift.h"

#include "commands/command_test.h"
#include "model/catalogue/entities/chromatic_fragment_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/loot_table_static.h"
#include "model/rules/schedules/schedules.h"

namespace quav {
namespace {

using enum ValidationCode;
constexpr std::int32_t redFragment = 230, greenFragment = 232, baseCrystal = 90, blueMonster = 221;

struct RiftTest : CommandTest {
  RiftTest() {
    player().info.level = 5;
    player().inventory.internalSetItem({redFragment, 100});
    const auto rifts = Schedules::Instance();
    rifts->Init(
        ServerTime(), ServerTime(),
        readJson(fmt::format(
            R"({{"rs": [{{"id":"open", "event_start_times":[{{"start":{0}, "end":{1}}}], "monsters":[200], "islands":[1],
           "fragmentAmountBonuses":[]}},
           {{"id":"shut", "event_start_times":[{{"start":{1}, "end":{1}}}], "monsters":[200], "islands":[1]}}]}})",
            start - 1000, start + 3600'000)));
  }
  using Text = std::string;
  static auto prep(std::int32_t monster, std::int32_t fragment, std::int64_t fragments,
                   Text schedule = "open", std::int32_t island = homeIsland) {
    return command<GameRiftExplorePrep>(gate(), monster, island, fragment, fragments, -1, std::int64_t{0},
                                        schedule);
  }
  static std::int32_t& gate() {
    static std::int32_t id;
    return id;
  }
};

TEST_F(RiftTest, MonstersGoThroughTheRift) {
  gate() = build(rift);
  run({
      {"without fragments", [] { listen(QuestEventName::CHROMATIC_RIFT, 200); }, prep(pipfrond, -1, 0),
       "item 4: 250 -> 50; monster 7: on island 1 -> on island 0; monster 7 x: 3 -> 0; monster 7 y: 3 -> 0; "
       "quest -47 log count: 0 -> 1; structure 19 craft queue 0: none -> 1410 for 300 s since 1704121200000; "
       "structure 19 craft rng "
       "drawn; structure 19 craft specialized: none -> 7, 220, 2, 232; structure 19 craft start: 0 -> "
       "1704121200000"},
      {"with enough",
       {},
       prep(pipfrond, redFragment, 40),
       "item 230: 100 -> 60; item 4: 250 -> 50; monster 7: on island 1 -> on island 0; monster 7 x: 3 -> 0; "
       "monster 7 y: 3 -> 0; structure 19 craft queue 0: none -> 1410 for 300 s since 1704121200000; "
       "structure 19 craft rng drawn; structure 19 craft specialized: none -> 7, 220, 2, 232; structure 19 "
       "craft start: 0 -> 1704121200000"},
      {"with too few", [] { queueOf(gate()).useSeed(3); }, prep(pipfrond, redFragment, 1),
       "item 230: 100 -> 99; item 4: 250 -> 50; monster 7: on island 1 -> on island 0; monster 7 x: 3 -> 0; "
       "monster 7 y: 3 -> 0; structure 19 craft queue 0: none -> 1400 for 300 s since 1704121200000; "
       "structure 19 craft rng drawn; structure 19 craft specialized: none -> 7, 200, 2, 231, 1, 230; "
       "structure 19 craft start: 0 -> 1704121200000"},
      {"with a colour that they cannot have", [] { player().inventory.internalSetItem({greenFragment, 1}); },
       prep(pipfrond, greenFragment, 1), INVALID_COMBINATION},
      {"with more than there are", {}, prep(pipfrond, redFragment, 101), INSUFFICIENT_ITEM},
      {"when it is shut", {}, prep(pipfrond, -1, 0, "shut"), INVALID_TIME},
      {"when it never opens", {}, prep(pipfrond, -1, 0, "gone"), INVALID_OFFER},
      {"of another kind", {}, prep(bombu, -1, 0), INCORRECT_OBJECT_TYPE},
      {"elsewhere", {}, prep(pipfrond, -1, 0, "open", otherIsland), INVALID_ISLAND},
      {"one at a time", [] { queueOf(gate()).addQueue(1400, 60, game().getTime()); }, prep(pipfrond, -1, 0),
       INSUFFICIENT_CRAFTING_SLOTS},
      {"from where they are", [] { player().moveItem(entity(pipfrond), 0, 0, 0, 0, false); },
       prep(pipfrond, -1, 0), INCORRECT_OBJECT_TYPE},
      {"too early", [] { player().info.level = 4; }, prep(pipfrond, -1, 0), INSUFFICIENT_LEVEL},
  });
}

// The crystal takes a fragment's place only when there are as many fragments as there should be.
TEST_F(RiftTest, ACrystalComesOnTop) {
  gate() = build(rift);
  catalogue().playerStaticState->crystalRewardWeight = 100;
  const auto finds = [&] {
    const InventoryEntityList found = prep(pipfrond, -1, 0)()->reward(player());
    return listToString(&found);
  };
  EXPECT_EQ(finds(), "[[232, 1], [90, 1]]");
  catalogue().lootTable(530)->items.clear();
  EXPECT_EQ(finds(), "[[90, 1]]");
}

TEST_F(RiftTest, AnotherMonsterComesBack) {
  gate() = build(rift);
  entity(pipfrond)->setLevel(4);
  entity<Monster>(pipfrond)->name = "Pip";
  const auto away = [](std::int32_t seconds) {
    return [=] {
      player().moveItem(entity(pipfrond), 0, 0, 0, 0, false);
      queueOf(gate()).specializedData = {pipfrond, blueMonster, 2, redFragment, 1, baseCrystal};
      queueOf(gate()).addQueue(1411, seconds, game().getTime());
    };
  };
  const auto collect = [](std::int32_t x) {
    return command<GameRiftExploreCollect>(gate(), homeIsland, 0, x, 5, false);
  };
  run({
      {"too early", away(1), collect(0), NO_ITEMS_FOUND},
      {"where the castle is", away(0), collect(7), INVALID_GRID_SPACE},
      {"where the castle is, when it needs no bed",
       [=] {
         away(0)();
         game().staticDataVersion = 14750;
         entity(1)->setLevel(0);
       },
       collect(7), INVALID_GRID_SPACE},
      {"when none is away", {}, collect(0), NO_ITEMS_FOUND},
      {"when nobody knows the explorer any more",
       [=] {
         away(0)();
         player().destroyInstanceItem(entity(pipfrond));
       },
       collect(0), INCORRECT_OBJECT_TYPE},
      {"to a farm", away(0), command<GameRiftExploreCollect>(tree, homeIsland, 0, 0, 5, false),
       INCORRECT_OBJECT_TYPE},
  });

  away(0)();
  const auto back = collect(0)();
  ASSERT_EQ(back->valid(player()), SUCCESS);
  runOnBoth(back);
  const auto monster = std::dynamic_pointer_cast<Monster>(back->placed);
  ASSERT_TRUE(monster);
  EXPECT_EQ(monster->staticData.Id(), blueMonster);
  EXPECT_EQ(monster->getLevel(), 4);
  EXPECT_EQ(monster->name, "Pip");
  EXPECT_EQ(player().findGridItem(homeIsland, 0, 0, 5), monster);
  EXPECT_FALSE(entity(pipfrond));
  EXPECT_EQ(count(redFragment), 102);
  EXPECT_EQ(count(baseCrystal), 1);

  // As it was, when there is no such colour any more.
  const std::int32_t same = monster->instanceId;
  player().moveItem(monster, 0, 0, 0, 0, false);
  queueOf(gate()).specializedData = {same, 9999};
  queueOf(gate()).addQueue(1411, 0, game().getTime());
  const auto unchanged = collect(0)();
  ASSERT_EQ(unchanged->valid(player()), SUCCESS);
  runOnBoth(unchanged);
  EXPECT_EQ(unchanged->placed->staticData.Id(), blueMonster);
  EXPECT_EQ(unchanged->placed->getLevel(), 4);
}

}  // namespace
}  // namespace quav
