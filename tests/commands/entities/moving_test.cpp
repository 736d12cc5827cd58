#include "commands/entities/moving.h"

#include "commands/command_test.h"
#include "commands/crafting/queueing.h"
#include "commands/entities/buying_entities.h"
#include "commands/entities/gifts.h"
#include "commands/entities/selling.h"

namespace quav {
namespace {

using enum ValidationCode;

struct MovingTest : CommandTest {
  static constexpr std::int32_t castleId = 1, mailbox = 6, next = 19, cloverRecipe = 1102;

  static void buildHotel() {
    player().info.level = 3;
    player().inventory.internalSetItem({coins, 9999});
    play<GameEntityBuy>(303, homeIsland, 0, 13, 14, false);
  }
  static void store(std::int32_t id) {
    buildHotel();
    play<GameEntityStorage>(id);
  }
  void hour() { pass(3600'000); }
};

TEST_F(MovingTest, ThingsMoveOnTheirIsland) {
  const auto move = [](std::int32_t id, std::int32_t islandId, std::int32_t x, std::int32_t y) {
    return command<GameEntityMove>(id, islandId, 0, x, y, true);
  };
  run({
      {"a monster",
       {},
       move(pipfrond, homeIsland, 13, 0),
       "monster 7 flip: false -> true; monster 7 x: 3 -> 13; monster 7 y: 3 -> 0"},
      {"over itself",
       {},
       move(pipfrond, homeIsland, 4, 3),
       "monster 7 flip: false -> true; monster 7 x: 3 -> 4"},
      {"the hatchery, though nobody can buy it",
       {},
       move(nursery, homeIsland, 13, 0),
       "structure 3 flip: false -> true; structure 3 x: 6 -> 13; structure 3 y: 12 -> 0"},
      {"the mailbox", {}, move(mailbox, homeIsland, 13, 14), INCORRECT_OBJECT_TYPE},
      {"to another island", {}, move(pipfrond, otherIsland, 3, 3), INVALID_ISLAND},
      {"onto something else", {}, move(pipfrond, homeIsland, 7, 7), INVALID_GRID_SPACE},
      {"nobody", {}, move(nobody, homeIsland, 3, 3), INCORRECT_OBJECT_TYPE},
  });
}

TEST_F(MovingTest, ThingsGoIntoStorageAndComeBack) {
  const auto restore = [](std::int32_t id, std::int32_t islandId) {
    return command<GameEntityRestore>(id, islandId, 0, 3, 3, false);
  };
  run({
      {"a monster without a hotel", {}, command<GameEntityStorage>(pipfrond), HOTEL_NOT_FOUND},
      {"a monster", buildHotel, command<GameEntityStorage>(pipfrond),
       "inventory storage storage 0: none -> 7; monster 7: on island 1 -> on island 0; monster 7 x: 3 -> 0; "
       "monster 7 y: 3 -> 0"},
      {"a structure", buildHotel, command<GameEntityStorage>(farm),
       "inventory storage storage 0: none -> 4; structure 4: on island 1 -> on island 0; structure 4 x: 12 "
       "-> 0; structure 4 y: 3 -> 0"},
      {"the castle, which could not come back", buildHotel, command<GameEntityStorage>(castleId),
       INCORRECT_OBJECT_TYPE},
      {"into a full hotel",
       [] {
         buildHotel();
         for (int i = 0; i < 6; ++i) {
           play<GameEntityBuy>(monsterKind, homeIsland, 0, 13, 0, false);
           play<GameEntityStorage>(next + 1 + i);
         }
       },
       command<GameEntityStorage>(pipfrond), INSUFFICIENT_STORAGE},
      {"a decoration, which becomes an item",
       {},
       command<GameEntityStorage>(tree),
       "decoration 9: on island 1 -> none; item 400: none -> 1"},
      {"nobody", {}, command<GameEntityStorage>(nobody), UNKNOWN_FAILURE},
      {"twice, when it took no hotel",
       [] {
         game().staticDataVersion = 14653;
         play<GameEntityStorage>(pipfrond);
       },
       command<GameEntityStorage>(pipfrond), INCORRECT_OBJECT_TYPE},
      {"back home", [&] { store(pipfrond), hour(); }, restore(pipfrond, homeIsland),
       "inventory storage storage 0: 7 -> none; monster 7: on island 0 -> on island 1; monster 7 x: 0 -> 3; "
       "monster 7 y: 0 -> 3; order 7 quest timer start: 1704121200000 -> 1704124800000"},
      {"to where it never was", [] { store(pipfrond); }, restore(pipfrond, 99), INVALID_ISLAND},
      {"from an island", {}, restore(pipfrond, homeIsland), INCORRECT_OBJECT_TYPE},
  });
}

TEST_F(MovingTest, MonstersAndStructuresAreSold) {
  run({
      {"a monster with its coins", [&] { listen(QuestEventName::ENTITY_SELL, 0), hour(); },
       command<GameEntitySell>(pipfrond),
       "item 4: 250 -> 267; monster 7: on island 1 -> none; order 7: 1 of 50 for 19 of 3, 38 of 4 -> none; "
       "quest -26 log count: 0 -> 1"},
      {"with a costume", [] { entity<Monster>(pipfrond)->unlockCostume(); },
       command<GameEntitySell>(pipfrond),
       "item 4: 250 -> 346; monster 7: on island 1 -> none; order 7: 1 of 50 for 19 of 3, 38 of 4 -> none"},
      {"a farm",
       {},
       command<GameEntitySell>(farm),
       "item 4: 250 -> 265; order 4: 1 of 81, 100 of 4 for 3 of 3 -> none; structure 4: on island 1 -> none"},
      {"a farm, once", [] { game().clientVersion = 15990, game().staticDataVersion = 15939; },
       command<GameEntitySell>(farm),
       "item 4: 250 -> 260; order 4: 1 of 81, 100 of 4 for 3 of 3 -> none; structure 4: on island 1 -> none"},
      {"a farm with what has ripened in it", [&] { play<GameCraftQueueAdd>(farm, cloverRecipe), hour(); },
       command<GameEntitySell>(farm), STRUCTURE_NOT_EMPTY},
      {"a farm with what still grows", [] { play<GameCraftQueueAdd>(farm, cloverRecipe); },
       command<GameEntitySell>(farm),
       "item 4: 246 -> 261; order 4: 1 of 81, 100 of 4 for 3 of 3 -> none; structure 4: on island 1 -> none"},
      {"one in storage", [] { store(pipfrond); }, command<GameEntitySell>(pipfrond),
       "inventory storage storage 0: 7 -> none; item 4: 9499 -> 9506; monster 7: on island 0 -> none; order "
       "7: 1 of 50 for 19 of 3, 38 of 4 -> none"},
      {"the last monster", [] { play<GameEntitySell>(bombu); }, command<GameEntitySell>(pipfrond),
       LAST_ENTITY_OF_TYPE},
      {"the last one that is not in storage", [] { store(bombu); }, command<GameEntitySell>(pipfrond),
       "item 4: 9499 -> 9506; monster 7: on island 1 -> none; order 7: 1 of 50 for 19 of 3, 38 of 4 -> none"},
      {"the same, once", [] { store(bombu), game().staticDataVersion = 14750; },
       command<GameEntitySell>(pipfrond), LAST_ENTITY_OF_TYPE},
      {"a hotel with a guest", [] { store(pipfrond); }, command<GameEntitySell>(next), STRUCTURE_NOT_EMPTY},
      {"an empty hotel", buildHotel, command<GameEntitySell>(next),
       "item 4: 9499 -> 9874; order 19: 3 of 81, 100 of 4 for 8 of 3 -> none; structure 19: on island 1 -> "
       "none"},
      {"a decoration", {}, command<GameEntitySell>(tree), INCORRECT_OBJECT_TYPE},
      {"the castle", {}, command<GameEntitySell>(castleId), INCORRECT_OBJECT_TYPE},
      {"nobody", {}, command<GameEntitySell>(nobody), INCORRECT_OBJECT_TYPE},
  });
}

TEST_F(MovingTest, MonstersGetGifts) {
  run({
      {"mangos",
       {},
       command<GameMonsterGift>(pipfrond, mango, 3),
       "item 50: 3 -> none; monster 7 level: 1 -> 3; monster 7 xp: 0 -> 8"},
      {"none", {}, command<GameMonsterGift>(pipfrond, mango, 0), INV_SELL_INVALID_COUNT},
      {"too many", {}, command<GameMonsterGift>(pipfrond, mango, 4), NO_ITEMS_FOUND},
      {"nobody's", {}, command<GameMonsterGift>(nobody, mango, 1), INCORRECT_OBJECT_TYPE},
  });
}

}  // namespace
}  // namespace quav
