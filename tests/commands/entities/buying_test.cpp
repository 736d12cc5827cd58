#include "commands/entities/buying_entities.h"

#include "commands/command_test.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/xp_table.h"

namespace quav {
namespace {

using enum ValidationCode;

struct BuyingTest : CommandTest {
  static constexpr std::int32_t hotel = 303, cave = 304, farmKind = 320;  // of the catalogue

  // To a free spot of the first grid.
  static auto buy(std::int32_t kind, std::int32_t islandId = homeIsland, std::int32_t x = 13) {
    return command<GameEntityBuy>(kind, islandId, 0, x, 0, false);
  }
  static void hold(std::int32_t item, std::int64_t count) {
    player().inventory.internalSetItem({item, count});
  }
  static void settle() {
    player().info.level = 4;
    player().addIslandPopulated(otherIsland, game().getTime());
  }
};

TEST_F(BuyingTest, NewThingsComeToAnIsland) {
  using enum QuestEventName;
  run({
      {"a decoration", [] { listen(ENTITY_BUY, 0); }, buy(decoration),
       "decoration 19: none -> on island 1; inventory instanceCounter: 18 -> 19; item 3: none -> 1; item 4: "
       "250 -> 235; quest -33 log count: 0 -> 1"},
      {"one from stock", [] { listen(ENTITY_BUY, 0), hold(decoration, 1); }, buy(decoration),
       "decoration 19: none -> on island 1; inventory instanceCounter: 18 -> 19; item 400: 1 -> none"},
      {"a monster", [] { listen(MONSTER_HATCH, monsterKind); }, buy(monsterKind),
       "achievement 1001 log goals 0 count: none -> 1; achievement 1001 log goals 0 result: none -> false; "
       "achievement 1004 log goals 0 count: none -> 0; achievement 1004 log goals 0 result: none -> false; "
       "inventory instanceCounter: 18 -> 19; item 3: none -> 5; item 4: 250 -> 200; "
       "monster 19: none -> on island 1; order 19: none -> 1 of 50 for 17 of 3, 34 of 4; quest -3 log count: "
       "0 -> 1; quest 2 log goals 0 count: none -> 0; quest 2 log goals 0 result: none -> false; quests "
       "questCounter: -13 -> -15; quests questRNG drawn"},
      {"one that was found", [] { hold(monsterKind, 1), player().info.level = 2; }, buy(monsterKind),
       "achievement 1001 log goals 0 count: none -> 1; achievement 1001 log goals 0 result: none -> false; "
       "achievement 1004 log goals 0 count: none -> 0; achievement 1004 log goals 0 result: none -> false; "
       "inventory instanceCounter: 18 -> 19; item 200: 1 -> none; monster 19: none -> "
       "on island 1; order 19: none -> 1 of 51 for 21 of 3, 43 of 4; quest 2 log goals 0 count: none -> 0; "
       "quest 2 log goals 0 result: none -> false; quests questCounter: -13 -> -15; quests questRNG drawn"},
      {"a monster of another island", [] { settle(), listen(TELEPORT_ISLAND_STATIC, otherIsland); },
       buy(monsterKind, otherIsland, 9),
       "inventory instanceCounter: 21 -> 22; island 2 collection contents 200: none -> 1; "
       "item 3: none -> 5; item 4: 250 -> 200; monster 22: none -> on island 2; order 22: none -> 1 of 53 "
       "for 29 of 3, 58 of 4; quest -24 log count: 0 -> 1; quests questCounter: -13 -> -15; quests questRNG "
       "drawn"},
      {"a second farm", [] { listen(STRUCTURE_OWNED, farmKind); }, buy(farmKind),
       "inventory instanceCounter: 18 -> 19; inventory myGlobalRNG drawn; item 3: none -> 6; item 4: 250 -> "
       "190; order 19: none -> 1 of 81, 100 of 4 for 2 of 3; quest -44 log count: 0 -> 1; quests "
       "questCounter: -13 -> -15; quests questRNG drawn; structure 19: none -> on island 1"},
      {"for diamonds", [] { listen(STRUCTURE_BUY_DIAMONDS, 407), player().info.level = 2; }, buy(407),
       "decoration 19: none -> on island 1; inventory instanceCounter: 18 -> 19; item 2: 10 -> 5; item 3: "
       "none -> 1; quest -43 log count: 0 -> 1"},
  });
}

TEST_F(BuyingTest, AMonsterIsAsOldAsTheOthersOnItsIsland) {
  settle();
  play<GameEntityBuy>(monsterKind, otherIsland, 0, 9, 0, false);
  EXPECT_EQ(getPlayerMonsters(player(), otherIsland).at(0)->getLevel(), 4);
}

TEST_F(BuyingTest, NotEverythingCanBeBought) {
  const auto grown = [] { player().info.level = 9, hold(coins, 9999); };
  const auto settled = [=] { grown(), settle(); };
  run({
      {"nothing", {}, buy(-1), INVALID_COST_LIST},
      {"an item", {}, buy(mango), PLACING_INVALID_ITEM_TYPE},
      {"too dear", [] { hold(coins, 49); }, buy(monsterKind), INSUFFICIENT_CURRENCY},
      {"too early", {}, buy(cave), INSUFFICIENT_LEVEL},
      {"not for sale", {}, buy(castle), PLACING_INVALID_ITEM_TYPE},
      {"where no island is", {}, buy(monsterKind, 99), INVALID_ISLAND},
      {"on the wrong island", settled, buy(hotel, otherIsland, 9), INVALID_ISLAND},
      {"one too many", [=] { grown(), play<GameEntityBuy>(cave, homeIsland, 0, 2, 0, false); }, buy(cave),
       LIMIT_EXCEEDED},
      {"onto something else",
       {},
       command<GameEntityBuy>(decoration, homeIsland, 0, 7, 7, false),
       INVALID_GRID_SPACE},
      {"elsewhere, as long as islands had no rules", [=] { settled(), game().staticDataVersion = 14750; },
       buy(cave, otherIsland, 9), INVALID_ISLAND},
  });
}

TEST_F(BuyingTest, NothingHasAPriceWhereNoIslandIs) {
  for (const std::int32_t kind : {monsterKind, farmKind, decoration})
    EXPECT_TRUE(game().command<GameEntityBuy>(kind, 99, 0, 0, 0, false)->cost(player()).empty());
}

// A table with the same value everywhere.
TEST_F(BuyingTest, EachCopyOfAStructureHasItsPrice) {
  XPTable diamonds;
  diamonds.offset = diamonds.exponent = 0;
  StructureStatic building;
  building.databaseId = farmKind;  // of which the player has one
  building.cost = {std::make_shared<InventoryEntity>(coins, 20),
                   std::make_shared<InventoryEntity>(coins, 60)};
  const auto price = [&] {
    const InventoryEntityList cost = GameEntityBuy::buyCost(player(), building, homeIsland, true);
    return listToString(&cost);
  };
  EXPECT_EQ(price(), "[[4, 60]]");
  entity(farm)->setSpecialAcquisition(true);
  EXPECT_EQ(price(), "[[4, 20]]");
  entity(farm)->setSpecialAcquisition(false);
  building.cost.pop_back();
  EXPECT_EQ(price(), "[[4, 20]]") << "the last one, without a table";
  building.diamondMultiplesCost.setObject(&diamonds);
  diamonds.scale = 47900;
  EXPECT_EQ(price(), "[[2, 40]]");
  diamonds.scale = 9500;
  EXPECT_EQ(price(), "[[4, 20]]");
  building.level = 1;
  diamonds.exponent = 1000;
  diamonds.scale = 1'000'000;  // 1000 × (0.03 + 1 + 1); with 1 + 1 first it would be a little less
  EXPECT_EQ(price(), "[[2, 2030]]");
}

TEST_F(BuyingTest, TheServerGivesWhatIsMissing) {
  run({
      {"coins", [] { hold(coins, 20); }, command<GameEntityBuyMissing>(monsterKind, homeIsland),
       "item 4: 20 -> 50"},
      {"enough", {}, command<GameEntityBuyMissing>(monsterKind, homeIsland), ""},
      {"for nothing", {}, command<GameEntityBuyMissing>(-1, homeIsland), INVALID_COST_LIST},
      {"nowhere", {}, command<GameEntityBuyMissing>(monsterKind, 99), INVALID_ISLAND},
  });
}

}  // namespace
}  // namespace quav
