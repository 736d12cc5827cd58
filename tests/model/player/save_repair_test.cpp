#include "model/player/repair/save_repair.h"
#include "model/content_ids.h"

#include "base/log.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/spinner_board_static.h"
#include "model/content_game.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/friend.h"
#include "model/player/island.h"
#include "model/player/repair/upgrade_and_repair.h"
#include "model/rules/entities.h"
#include "model/rules/market/player_market.h"
#include "model/rules/new_player.h"
#include "model/rules/quests/quest.h"
#include "model/rules/quests/quest_static.h"
#include "model/test_catalogue.h"

namespace quav {
namespace {

constexpr std::int32_t well = 3379, deconstructor = 3548, spin = 9;
constexpr std::int32_t latest = 17831;

TEST(UpgradeAndRepair, ConcernsOldSavesAndLongUnusedOnes) {
  const ServerTime january(1484438400000), march(1488326400000);  // 2017
  EXPECT_TRUE(serverBrokenVolumes.requiresFix(13000, 13000, january));
  EXPECT_FALSE(serverBrokenVolumes.requiresFix(13000, 13000, march));
  EXPECT_TRUE(serverUnbreakCastleValue.requiresFix(11591, 11592, march));
  EXPECT_FALSE(serverUnbreakCastleValue.requiresFix(11592, 11592, march));
  EXPECT_FALSE(serverUnbreakCastleValue.requiresFix(100, 11591, march));
}

// A new player whose save says that it is older than it is.
struct RepairTest : testing::Test, ContentGame {
  RepairTest() {
    setupServerStateForNewPlayer(player);
    game().setPlayer(player);
    player->info = PlayerInfo(-1, readJson(R"({"level": 10, "last_login": 1704121200000})"));
  }
  bool repair(std::int32_t from, std::int32_t to, const std::shared_ptr<PlayerState>& whom) {
    whom->info.staticDataVersion = from;
    return updateStaticDataVersion(whom, game().getTime(), 17796, to);
  }
  bool repair(std::int32_t from, std::int32_t to = latest) { return repair(from, to, player); }
  WorldEntityPtr place(std::int32_t kind, std::int32_t islandId, std::int32_t gridId, std::int32_t x,
                       std::int32_t y) {
    const WorldEntityPtr made = createEntityInstanceFromStatic(
        *catalogue().getItemByID(kind), player->myGlobalRNG, player->generateInstanceId());
    made->internalSetPosition(islandId, gridId, x, y, false);
    player->addInstanceItem(made);
    return made;
  }
  std::size_t count(std::int32_t kind) const {
    return std::ranges::count_if(player->getInstanceItems(),
                                 [kind](const auto& entity) { return entity->staticData.Id() == kind; });
  }

  std::shared_ptr<PlayerState> player = std::make_shared<PlayerState>();
};

TEST_F(RepairTest, ANewerSaveIsLeftAlone) {
  player->info.staticDataVersion = 12000;
  const std::string before = player->toJson().ToString();
  EXPECT_FALSE(repair(12000, 11999));
  EXPECT_EQ(player->toJson().ToString(), before);
}

TEST_F(RepairTest, CastleLevelsAreMappedOnce) {
  const WorldEntityPtr home = player->findEntity(homeIsland, castle);
  for (const auto& [level, mapped] : {std::pair{4, 4}, {5, 6}, {7, 10}}) {
    home->setLevel(level);
    repair(11591, 11592);
    EXPECT_EQ(home->getLevel(), mapped);
    repair(11592, 11700);
    EXPECT_EQ(home->getLevel(), mapped);
  }
}

TEST_F(RepairTest, WhoeverIsRepairedGetsTheOrders) {
  // The sync repairs the active player and then the snapshot. Both must have their orders afterwards.
  player->orderMap.clear();
  const auto snapshot = player->deepCopy();
  EXPECT_TRUE(repair(17000));
  EXPECT_TRUE(repair(17000, latest, snapshot));
  for (const auto& whom : {player, snapshot}) {
    for (const auto& monster : getPlayerMonsters(*whom, homeIsland)) {
      EXPECT_TRUE(whom->orderMap.contains(monster->instanceId));
    }
  }
  EXPECT_EQ(game().activePlayer, player);
}

TEST_F(RepairTest, AFailureLeavesTheSaveAsItWas) {
  player->findEntity(homeIsland, castle)->setLevel(5);
  const std::int32_t counter = player->questIdCounter;
  // An island that the catalogue has dropped cannot be swept.
  player->addIslandGridless(77);
  player->addFriend(Friend::makeFake(*player));
  player->latestPaper = ServerTime(5);
  EXPECT_THROW(repair(8000), NotFoundError);
  EXPECT_EQ(player->friendMap.size(), 1);
  EXPECT_EQ(player->latestPaper, ServerTime(5));
  EXPECT_EQ(player->findEntity(homeIsland, castle)->getLevel(), 5);
  EXPECT_EQ(player->questIdCounter, counter);
}

TEST_F(RepairTest, OldAirshipsGoAndNewerOnesStay) {
  constexpr std::int32_t airGrid = 6;
  const WorldEntityPtr ship = player->findEntity(homeIsland, airship);
  const WorldEntityPtr bench = place(decoration, homeIsland, airGrid, 7, 5);
  repair(9200, 9300);
  EXPECT_EQ(player->findEntity(homeIsland, airship), ship);
  repair(9000, 9300);
  EXPECT_EQ(player->findItemInstance(ship->instanceId), nullptr);
  EXPECT_TRUE(player->hasGrid(homeIsland, airGrid));
  EXPECT_TRUE(player->inStorage(*bench));
}

TEST_F(RepairTest, BrokenVolumesAreTurnedUp) {
  for (const auto& [volume, repaired] : {std::pair{17, 17}, {100, 100}, {16, 100}, {101, 100}, {-5, 100}}) {
    const WorldEntityPtr monster = player->findEntity(homeIsland, monsterKind);
    monster->volume = volume;
    repair(12000);
    EXPECT_EQ(monster->volume, repaired);
  }
  // Without a server nobody has ever signed in, which is not long ago.
  const WorldEntityPtr quiet = player->findEntity(homeIsland, monsterKind);
  quiet->volume = 5;
  player->info.lastLogin = {};
  repair(17000);
  EXPECT_EQ(quiet->volume, 5);
}

TEST_F(RepairTest, OfTwoWithOneIdTheBetterStays) {
  player->addIslandPopulated(otherIsland, game().getTime());
  player->addGridPopulated(homeIsland, 1, game().getTime());
  const WorldEntityPtr first = place(monsterKind, homeIsland, 0, 9, 9);
  const auto twinOf = [&](std::int32_t islandId, std::int32_t level) {
    const auto twin = std::make_shared<Monster>(monsterKind, first->instanceId);
    twin->setLevel(level);
    player->getIslandByID(islandId)->addInstanceItemAtPosition(twin, islandId, islandId == homeIsland ? 1 : 0,
                                                               5, 5, false);
    return twin;
  };
  const WorldEntityPtr higher = twinOf(homeIsland, 7);
  repair(17000);
  EXPECT_EQ(player->findItemInstance(first->instanceId), higher);
  EXPECT_EQ(player->findGridItem(homeIsland, 0, 9, 9), nullptr);
  const WorldEntityPtr farther = twinOf(otherIsland, 1);
  repair(17000);
  EXPECT_EQ(player->findItemInstance(first->instanceId), farther);
  EXPECT_EQ(player->getIslandByID(homeIsland)->findInstanceItem(first->instanceId), nullptr);
}

TEST_F(RepairTest, OfOneInStorageAndOneOutsideTheSecondStaysAndCanBeStored) {
  const WorldEntityPtr stored = place(monsterKind, homeIsland, 0, 9, 9);
  player->placeInStorage(stored);
  const auto twin = std::make_shared<Monster>(monsterKind, stored->instanceId);
  player->getIslandByID(homeIsland)->addInstanceItemAtPosition(twin, homeIsland, 0, 9, 9, false);
  repair(17000);
  EXPECT_EQ(player->findItemInstance(twin->instanceId), twin);
  EXPECT_FALSE(player->inStorage(*twin));
  player->placeInStorage(twin);
  EXPECT_TRUE(player->inStorage(*twin));
}

TEST_F(RepairTest, OrdersNeedTheirEntityAndAPossibleItem) {
  player->addIslandPopulated(otherIsland, game().getTime());
  const QuestPtr order = player->orderMap.at(player->findEntity(homeIsland, monsterKind)->instanceId);
  player->addOrder(9999, order);
  player->addOrder(-7, order);
  repair(7699, 7700);
  EXPECT_FALSE(player->orderMap.contains(9999));
  EXPECT_TRUE(player->orderMap.contains(-7));

  const auto impossible = QuestStatic::Create(-1, order->getStaticQuest()->toJson());
  ASSERT_FALSE(impossible->goals.goals.empty());
  impossible->goals.goals[0].value = 99999;  // nothing has this id
  const QuestPtr broken = Quest::Create(std::shared_ptr<const QuestStatic>(impossible));
  for (const std::int32_t id : {player->findEntity(homeIsland, monsterKind)->instanceId,
                                place(monsterKind, otherIsland, 0, 9, 9)->instanceId,
                                player->findEntity(homeIsland, castle)->instanceId}) {
    player->addOrder(id, broken);
    repair(latest);  // of this very version
    EXPECT_EQ(player->orderMap.at(id), broken);
    repair(17000);
    EXPECT_NE(player->orderMap.at(id), broken);
  }
  // A server does the same, and draws all later orders with the same dice.
  const std::int32_t grows = player->findEntity(homeIsland, castle)->instanceId;
  player->removeOrder(grows);
  repair(17000);
  EXPECT_FALSE(player->orderMap.contains(grows));
}

TEST_F(RepairTest, CountersFollowTheNewRules) {
  for (const auto& [before, client, server] : {std::tuple{10, 9, 10}, {-1, -1, -2}, {-4, -5, -4}}) {
    player->questIdCounter = before;
    player->orderMap.clear();
    for (const auto& island : player->getIslands()) {  // nobody who would ask for a new order
      for (const auto& [gridId, grid] : std::map(island->getGrids()))
        player->removeGrid(island->islandDatabaseId, gridId);
    }
    repair(8627, 8628);
    EXPECT_EQ(player->questIdCounter, client);
    EXPECT_EQ(player->serverQuestIdCounter, server);
  }
  const std::int64_t spins = player->inventory.count(spin);
  player->spinnerData.consecutiveDays = 13;
  repair(12103, 12104);
  EXPECT_EQ(player->spinnerData.consecutiveDays, 3);
  EXPECT_EQ(player->inventory.count(spin), spins + 2);
  player->spinnerData.consecutiveDays = 27;
  repair(12000, 12001);
  EXPECT_EQ(player->spinnerData.consecutiveDays, 7);
  player->market->size = 20;
  repair(7699, 7700);
  EXPECT_EQ(player->market->size, 5);
}

TEST_F(RepairTest, TheDiceTutorialEnds) {
  player->collectedQuests = {299};
  player->info.staticDataVersion = latest;
  EXPECT_FALSE(updateStaticDataVersion(player, game().getTime(), 11800, latest));
  EXPECT_TRUE(updateStaticDataVersion(player, game().getTime(), 11799, latest));
  EXPECT_EQ(player->collectedQuests, (std::vector{299, 297}));
}

TEST_F(RepairTest, IslandsGetWhatTheCatalogueHasGained) {
  player->addIslandPopulated(otherIsland, game().getTime());
  const auto& grids = catalogue().island(otherIsland)->grids;
  player->removeGrid(otherIsland, 0);
  repair(14478, 14593);
  ASSERT_TRUE(player->hasGrid(otherIsland, 0));
  EXPECT_EQ(player->getGridItems(otherIsland, 0)->size(), (*grids.find(0))->initialEntities.size());
  for (const auto& [id, entity] : *player->getGridItems(otherIsland, 0))
    EXPECT_EQ(player->findItemInstance(id), entity);

  // The catalogue now has three more structures on grounds that the player holds.
  const auto add = [&](std::int32_t islandId, std::int32_t kind) {
    (*const_cast<IslandStatic::GridMap&>(catalogue().island(islandId)->grids).find(0))
        ->initialEntities.emplace_back(7, 7, catalogue().getItemByID(kind));
  };
  const std::size_t rifts = count(rift), wells = count(well), deconstructors = count(deconstructor);
  add(otherIsland, rift);
  add(homeIsland, well);
  add(homeIsland, deconstructor);
  for (int i = 0; i < 2; ++i) {
    repair(14478);
    EXPECT_EQ(count(rift), rifts + 1);
    EXPECT_EQ(count(well), std::max<std::size_t>(wells, 1));
    EXPECT_EQ(count(deconstructor), std::max<std::size_t>(deconstructors, 1));
  }
  EXPECT_TRUE(player->findItemInstance(player->findRifts().at(0)));
}

TEST_F(RepairTest, TheLogTellsWhatWasRepaired) {
  Tracked listener;
  std::string told;
  Log::onLog().subscribe(&listener, [&](const LogRecord& record) { told += record.text + "\n"; });
  player->info.userGameId = "ANN";
  const QuestPtr order = player->orderMap.at(player->findEntity(homeIsland, monsterKind)->instanceId);
  player->addOrder(9999, order);
  const auto impossible = QuestStatic::Create(-1, order->getStaticQuest()->toJson());
  impossible->goals.goals[0].value = 99999;  // nothing has this id
  player->addOrder(player->findEntity(homeIsland, monsterKind)->instanceId,
                   Quest::Create(std::shared_ptr<const QuestStatic>(impossible)));
  repair(7699);
  for (const char* line : {"Monster order included null item (removed)\nFix a broken monster order: ANN\n",
                           "Removing old orders for: ANN - count: 1\nRemoved quest: \n{",
                           "Update Static Data DONE: 7699 => 17831"})
    EXPECT_NE(told.find(line), std::string::npos) << line << "\n" << told;
}

TEST_F(RepairTest, TheDeconstructorComesBeforeLaterGrounds) {
  // As the server numbers them.
  constexpr std::int32_t first = 0, later = 2;
  ASSERT_FALSE(player->hasGrid(homeIsland, later));
  auto& grids = const_cast<IslandStatic::GridMap&>(catalogue().island(homeIsland)->grids);
  (*grids.find(first))->initialEntities.emplace_back(7, 7, catalogue().getItemByID(deconstructor));
  repair(17800);
  ASSERT_TRUE(player->hasGrid(homeIsland, later));
  const std::int32_t made = player->findEntity(homeIsland, deconstructor)->instanceId;
  const WorldEntityMap& others = *player->getGridItems(homeIsland, later);
  ASSERT_FALSE(others.empty());
  EXPECT_LT(made, others.begin()->first);
}

}  // namespace
}  // namespace quav
