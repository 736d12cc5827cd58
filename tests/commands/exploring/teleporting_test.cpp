#include "commands/exploring/teleporting.h"

#include "commands/command_test.h"
#include "commands/crafting/collecting.h"
#include "commands/crafting/queueing.h"
#include "commands/entities/selling.h"
#include "model/catalogue/islands/island_static.h"

namespace quav {
namespace {

using enum ValidationCode;
constexpr std::int32_t teleporterId = 22;  // the next instance, after those of the other island

struct TeleportingTest : CommandTest {
  // A monster that is old enough, and a teleporter to another island that the player has.
  static void prepare() {
    forgetQuests();
    player().info.level = 4;
    player().addIslandPopulated(otherIsland, game().getTime());
    ASSERT_EQ(build(teleporter), teleporterId);
    entity(pipfrond)->setLevel(4);
  }
  static auto send(std::int32_t traveller = pipfrond, std::int32_t islandId = otherIsland) {
    return command<GameTeleportPrep2>(teleporterId, traveller, islandId);
  }
  static auto letOut(std::int32_t islandId = otherIsland, std::int32_t x = 2) {
    return command<GameTeleportCollect2>(teleporterId, islandId, 0, x, 2, false);
  }
  std::function<void()> sent(std::int64_t seconds = 60) {
    return [=, this] {
      prepare();
      play<GameTeleportPrep2>(teleporterId, pipfrond, otherIsland);
      pass(seconds * 1000);
    };
  }
};

TEST_F(TeleportingTest, MonstersLeaveForAnotherIsland) {
  run({
      {"with their coins paid", [&] { prepare(), pass(3600'000); }, send(),
       "item 4: 250 -> 220; monster 7: on island 1 -> on island 0; monster 7 x: 3 -> 0; monster 7 y: 3 -> 0; "
       "order 7 quest timer start: 1704121200000 -> 1704124800000; structure 22 craft queue 0: none -> 1500 "
       "for 60 s since 1704124800000; structure 22 craft specialized: none -> 200, 2, 7; structure 22 craft "
       "start: 0 -> 1704124800000"},
      {"from storage, long ago",
       [] {
         prepare();
         player().placeInStorage(entity(pipfrond));
         game().clientVersion = 14013;
       },
       send(),
       "inventory storage storage 0: 7 -> none; item 4: 250 -> 200; structure 22 craft queue 0: none -> 1500 "
       "for 60 s since 1704121200000; structure 22 craft specialized: none -> 200, 2, 7; structure 22 craft "
       "start: 0 -> "
       "1704121200000"},
      {"from storage", [] { prepare(), player().placeInStorage(entity(pipfrond)); }, send(),
       "inventory storage storage 0: 7 -> none; item 4: 250 -> 200; structure 22 craft queue 0: none -> 1500 "
       "for 60 s since 1704121200000; structure 22 craft specialized: none -> 200, 2, 7; structure 22 craft "
       "start: 0 -> 1704121200000"},
      {"too young", [] { prepare(), entity(pipfrond)->setLevel(3); }, send(), INSUFFICIENT_TELEPORT_LEVEL},
      {"home", prepare, send(pipfrond, homeIsland), TRYING_TO_GO_TO_CORE_ISLAND},
      {"into nowhere", prepare, send(pipfrond, 99), INVALID_ISLAND},
      {"where nobody wants them",
       [] {
         prepare();
         entity(bombu)->staticData.setId(203);
       },
       send(bombu), MONSTER_CANT_GO_TO_ISLAND},
      {"too poor", [] { prepare(), player().inventory.internalSetItem({coins, 49}); }, send(),
       INSUFFICIENT_CURRENCY},
      {"as the last of all",
       [] {
         prepare();
         player().destroyInstanceItem(entity(bombu));
       },
       send(), LAST_ENTITY_OF_TYPE},
      {"two at a time",
       [&] {
         sent()();
         queueOf(teleporterId).slotCount = 2;
         entity(bombu)->setLevel(4);
         player().addInstanceItem(
             createMonster(player(), *catalogue().getItemByID(monsterKind), 1, homeIsland));
       },
       send(bombu), INSUFFICIENT_CRAFTING_SLOTS},
      {"by a farm", prepare, command<GameTeleportPrep2>(farm, pipfrond, otherIsland), INCORRECT_OBJECT_TYPE},
      {"as a tree", prepare, send(tree), INCORRECT_OBJECT_TYPE},
  });
}

TEST_F(TeleportingTest, NoWayNoTrip) {
  prepare();
  IslandStatic& island = *game().getStaticData()->island(otherIsland);
  island.teleportRecipes.erase(island.teleportRecipes.begin());  // the one for a single gene
  EXPECT_EQ(send()()->valid(player()), RECIPE_NOT_FOUND);
  island.teleportRecipes.clear();
}

TEST_F(TeleportingTest, MonstersArriveWhenTheirTimeHasCome) {
  run({
      {"in time", [&] { sent()(), listen(QuestEventName::TELEPORT_ISLAND_STATIC, otherIsland); }, letOut(),
       "island 2 collection contents 200: none -> 1; item 3: none -> 6; monster 7: on island 0 -> on island "
       "2; monster 7 x: 0 -> 2; monster 7 y: 0 -> 2; order 7 quest timer start: 1704121200000 -> none; quest "
       "-24 log count: 0 -> 1; structure 22 craft queue 0: 1500 for 60 s since 1704121200000 -> none; "
       "structure 22 craft start: 1704121200000 -> 1704121260000"},
      {"home, when the island is gone and its recipes with it",
       [&] {
         sent()();
         queueOf(teleporterId).internalClearQueue();
         queueOf(teleporterId).addQueue(9999, 0, game().getTime());
         queueOf(teleporterId).specializedData[1] = 99;
       },
       command<GameTeleportCollect2>(teleporterId, -1, 0, 0, 5, false),
       "item 3: none -> 1; monster 7: on island 0 -> on island 1; monster 7 y: 0 -> 5; order 7 quest timer "
       "start: 1704121200000 -> none; structure 22 craft queue 0: 9999 for 0 s since 1704121260000 -> none"},
      {"too soon", sent(59), letOut(), NO_ITEMS_FOUND},
      {"on another island", sent(), letOut(homeIsland), INVALID_ISLAND},
      {"off the ground", sent(), letOut(otherIsland, 13), INVALID_GRID_SPACE},
      {"after they are gone", [&] { sent()(), player().destroyInstanceItem(entity(pipfrond)); }, letOut(),
       INCORRECT_OBJECT_TYPE},
      {"sold on their way", sent(), command<GameEntitySell>(pipfrond), INCORRECT_OBJECT_TYPE},
      {"sold with the teleporter", sent(), command<GameEntitySell>(teleporterId), STRUCTURE_NOT_EMPTY},
      {"called back", sent(), command<GameCraftQueueCancel>(teleporterId, 0), NO_ITEMS_FOUND},
      {"taken out like a mango", sent(), command<GameCraftQueueCollect>(teleporterId, 0),
       INCORRECT_OBJECT_TYPE},
      {"from a farm", prepare, command<GameTeleportCollect2>(farm, otherIsland, 0, 2, 2, false),
       NO_ITEMS_FOUND},
  });
}

TEST_F(TeleportingTest, TheTeleporterKnowsTheIsland) {
  sent()();
  const auto withoutIsland = letOut(-1)();
  EXPECT_EQ(withoutIsland->valid(player()), SUCCESS);
  EXPECT_EQ(withoutIsland->toJson().getInt("island"), otherIsland);
}

// --- as old clients do it

TEST_F(TeleportingTest, OldClientsPayForTheIsland) {
  const auto send = command<GameTeleportPrep>(teleporterId, pipfrond, otherIsland);
  const auto letOut = command<GameTeleportCollect>(teleporterId, 0, 2, 2, false);
  const auto poor = [] { prepare(), player().inventory.internalSetItem({coins, 60}); };
  const auto sent = [this] {
    prepare();
    play<GameTeleportPrep>(teleporterId, pipfrond, otherIsland);
    pass(3600'000);
  };
  run({
      {"there", prepare, send,
       "item 4: 250 -> 150; monster 7: on island 1 -> on island 0; monster 7 x: 3 -> 0; monster 7 y: 3 -> 0; "
       "structure 22 craft queue 0: none -> 1220 for 20 s since 1704121200000; structure 22 craft "
       "specialized: none -> 200, 2, 7; structure 22 craft start: 0 -> 1704121200000"},
      {"too young", [] { prepare(), entity(pipfrond)->setLevel(3); }, send, REQUIREMENTS_NOT_MET},
      {"too poor", poor, send, INSUFFICIENT_CURRENCY},
      {"what is missing", poor, command<GameTeleportPrepBuyMissing>(teleporterId, otherIsland),
       "item 2: 10 -> 2; item 4: 60 -> 100"},
      {"for nowhere", poor, command<GameTeleportPrepBuyMissing>(teleporterId, 99), INVALID_ISLAND},
      {"and out", sent, letOut,
       "island 2 collection contents 200: none -> 1; monster 7: on island 0 -> on island 2; monster 7 x: 0 "
       "-> 2; monster 7 y: 0 -> 2; structure 22 craft queue 0: 1220 for 20 s since 1704121200000 -> none; "
       "structure 22 craft start: 1704121200000 -> 1704121220000"},
      {"out, with nobody in", prepare, letOut, INCORRECT_OBJECT_TYPE},
  });
}

}  // namespace
}  // namespace quav
