#include "model/player/player_state.h"
#include "model/content_ids.h"

#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/islands/island_static.h"
#include "model/content_game.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/friend.h"
#include "model/player/island.h"
#include "model/rules/entities.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/mail/token_box.h"
#include "model/rules/new_player.h"
#include "model/rules/quests/quest_manager.h"
#include "model/rules/quests/quest_static.h"
#include "model/test_catalogue.h"

namespace quav {
namespace {

constexpr std::int32_t limboIsland = 0;

struct PlayerTest : testing::Test, ContentGame {
  PlayerTest() {
    setupServerStateForNewPlayer(player);
    game().setPlayer(player);
  }
  WorldEntityPtr place(std::int32_t kind, std::int32_t islandId, std::int32_t x = 0, std::int32_t y = 0) {
    const WorldEntityPtr made = createEntityInstanceFromStatic(
        *catalogue().getItemByID(kind), player->myGlobalRNG, player->generateInstanceId());
    made->internalSetPosition(islandId, 0, x, y, false);
    player->addInstanceItem(made);
    return made;
  }

  std::shared_ptr<PlayerState> player = std::make_shared<PlayerState>();
};

TEST_F(PlayerTest, ANewPlayerHasWhatTheCatalogueGives) {
  PlayerState fresh;
  EXPECT_EQ(fresh.inventory.count(coins), 250);
  fresh.addItem(inventory, coins, 5);
  EXPECT_EQ(PlayerState().inventory.count(coins), 250);
  EXPECT_EQ(fresh.getIslands().size(), 2u);
  EXPECT_FALSE(fresh.hasGrid(homeIsland, 0));
  EXPECT_EQ(fresh.tokenBox, nullptr);
  EXPECT_EQ(fresh.generateInstanceId(), 1);
}

TEST_F(PlayerTest, ComesBackAsItWasSaved) {
  player->info.userId = "me";
  player->info.level = 7;
  player->addItem(escrow, coins, 10000000000);
  player->placeInStorage(player->findItemInstance(place(monsterKind, homeIsland, 9, 9)->instanceId));
  player->addIslandPopulated(otherIsland, game().getTime());
  player->placeInStorage(place(monsterKind, otherIsland, 9, 9));
  player->voterBox.addVote("u", 1);
  player->setLatestTokenCollected(ServerTime(77));

  // Monsters that were never saved have no lockout; from then on they have an empty one.
  const JsonObject saved = player->deepCopy()->toJson();
  const PlayerState again(game().getClientVersion(), readJson(saved.ToString()));
  EXPECT_EQ(again.toJson().ToString(), saved.ToString());
  EXPECT_EQ(again.getStorageItems().size(), 2u);
  EXPECT_EQ(again.latestTokenCollected(), ServerTime(77));
  EXPECT_EQ(again.getInstanceItems().size(), player->getInstanceItems().size());
}

TEST_F(PlayerTest, PiecesThatAreMissing) {
  const PlayerState onlyProfile(-1, readJson(R"({"player_info": {"user": "u", "level": 3}})"));
  EXPECT_EQ(onlyProfile.info.level, 3);
  EXPECT_TRUE(onlyProfile.getIslands().empty());
  EXPECT_EQ(onlyProfile.questIdCounter, -1);
  EXPECT_TRUE(onlyProfile.mailbox && onlyProfile.tokenBox && onlyProfile.market);

  // An empty object is no mailbox, and goes on being none.
  const PlayerState noMail(-1, readJson(R"({"mail": {}, "tokenBox": {}, "market": {}})"));
  EXPECT_FALSE(noMail.mailbox || noMail.tokenBox);
  EXPECT_TRUE(noMail.market);
  EXPECT_FALSE(PlayerState(-1, noMail.toJson()).mailbox);

  const PlayerState tester(-1, readJson(R"({"tester": {"cheatTime": 30}})"));
  EXPECT_EQ(tester.activeTime, 30);
  EXPECT_EQ(tester.testerAccountCreation, ServerTime(start + 30000));
  EXPECT_THROW(PlayerState(-1, readJson(R"({"quests": {}})")), NullAccessError);
}

TEST_F(PlayerTest, VisitorsSeeTheIslandsAndTheProfile) {
  const JsonObject visit = player->toVisitJson();
  EXPECT_TRUE(visit.containsKey("islands") && visit.containsKey("market"));
  EXPECT_FALSE(visit.containsKey("inventory"));
  const PlayerState friendly(-1, visit);
  EXPECT_EQ(friendly.getInstanceItems().size(), player->getInstanceItems().size());
  game().clientVersion = 5690;
  EXPECT_EQ(player->toVisitJson().ToString(), player->toJson().ToString());
}

TEST_F(PlayerTest, PlayTimeGoesOnInACopy) {
  pass(90 * millisPerSecond);
  EXPECT_EQ(player->testerToJson().getInt("activeTime"), 90);
  const auto copy = player->deepCopy();
  EXPECT_EQ(copy->activeTime, 0);
  pass(10 * millisPerSecond);
  EXPECT_EQ(copy->testerToJson().getInt("activeTime"), 100);
}

TEST_F(PlayerTest, QuestIdsOfClientAndServerNeverMeet) {
  player->questIdCounter = -1;
  player->serverQuestIdCounter = 0;
  player->info.staticDataVersion = 8627;
  EXPECT_EQ(player->generateQuestId(), -2);
  player->info.staticDataVersion = 8628;
  EXPECT_EQ(player->generateQuestId(), -3);
  EXPECT_EQ(player->generateQuestId(), -5);
  EXPECT_EQ(player->generateServerQuestId(), -2);
}

// --- what stands on the islands

TEST_F(PlayerTest, StorageRemembersWhereThingsStood) {
  player->addIslandPopulated(otherIsland, game().getTime());
  const WorldEntityPtr monster = place(monsterKind, otherIsland, 9, 9);
  player->placeInStorage(monster);
  EXPECT_TRUE(monster->inLimbo());
  EXPECT_EQ(player->getStorageMonsters(otherIsland).size(), 1u);
  EXPECT_EQ(player->getStorageMonsters(0).size(), 1u);
  EXPECT_TRUE(player->getStorageMonsters(homeIsland).empty());
  EXPECT_THROW(player->placeInStorage(monster), ArgumentError);

  const JsonObject storage = player->inventoryToJson().getJsonObject("storage");
  EXPECT_EQ(storage.getJsonArray("storage").size(), 0);
  EXPECT_EQ(storage.getJsonArray("storage2").getJsonObject(0).getInt("island"), otherIsland);

  player->removeFromStorage(monster, otherIsland, 0, 9, 9, true);
  EXPECT_TRUE(player->getStorageItems().empty());
  EXPECT_EQ(player->findGridItem(otherIsland, 0, 9, 9), monster);
  EXPECT_EQ(player->findGridItem(otherIsland, 0, 10, 9), nullptr);
}

TEST_F(PlayerTest, AMonsterThatGoesTakesItsOrderAlong) {
  const std::shared_ptr<Monster> monster = getPlayerMonsters(*player, homeIsland).at(0);
  ASSERT_TRUE(player->orderMap.contains(monster->instanceId));
  player->destroyInstanceItem(monster);
  EXPECT_FALSE(player->orderMap.contains(monster->instanceId));
  EXPECT_EQ(player->findItemInstance(monster->instanceId), nullptr);
}

TEST_F(PlayerTest, FindsParticularStructures) {
  player->addIslandPopulated(otherIsland, game().getTime());
  EXPECT_EQ(player->findTeleporter(), nullptr);
  const WorldEntityPtr first = place(teleporter, otherIsland), second = place(teleporter, homeIsland);
  EXPECT_EQ(player->findTeleporter(), second);
  EXPECT_TRUE(player->findHatchery());

  std::int32_t riftId;
  place(rift, homeIsland);
  place(rift, limboIsland);
  EXPECT_FALSE(player->findRift(homeIsland, riftId));
  EXPECT_FALSE(player->findRift(77, riftId));  // not what lies in limbo
  EXPECT_EQ(riftId, -1);
  const WorldEntityPtr standing = place(rift, otherIsland);
  EXPECT_EQ(player->findRifts(), std::vector{standing->instanceId});
}

TEST_F(PlayerTest, AnIslandKeepsWhatNobodyKnowsAnyMore) {
  JsonObject island = player->getIslandByID(homeIsland)->toJson();
  std::string text = island.ToString();
  const std::string castleId = R"("databasae_id":300)", retired = R"("databasae_id":99999)";
  text.replace(text.find(castleId), castleId.size(), retired);
  EXPECT_NE(Island(-1, readJson(text)).toJson().ToString().find(retired), text.npos);
}

TEST_F(PlayerTest, MonstersFindWhatTheyLike) {
  auto& kind = const_cast<MonsterStatic&>(*catalogue().monster(monsterKind));
  const auto before = kind.monsterLikes;
  kind.monsterLikes = {EntityStaticDbRef(400), EntityStaticDbRef(monsterKind)};
  const WorldEntityPtr another = place(monsterKind, homeIsland, 9, 9);
  const JsonObject saved = player->getIslandByID(homeIsland)->toJson();
  for (const auto& [version, likes] : {std::pair{14343, 0}, {14344, 2}}) {
    game().staticDataVersion = version;
    const auto monster =
        std::dynamic_pointer_cast<Monster>(Island(-1, saved).findInstanceItem(another->instanceId));
    EXPECT_EQ(monster->uniqueLikes(), likes) << version;  // the decoration and the other monster, not itself
    EXPECT_EQ(monster->likedItemCount(monsterKind), likes / 2);
  }
  kind.monsterLikes = before;
}

// --- items

TEST_F(PlayerTest, QuestsHearOfItemsBeforeTheyAreCounted) {
  QuestStatic wish;
  wish.goals.eventName = QuestEventName::IN_INVENTORY;
  wish.goals.eventOperator = QuestGoal::OperatorType::OpEqual;
  wish.goals.value = coins;
  const QuestPtr quest = Quest::Create(wish);
  player->activeQuests.push_back(quest);
  std::int64_t countThen = -1;
  const Tracked listener;
  QuestManager::Instance().QuestUpdate.subscribe(
      &listener, [&](const QuestPtr&, const QuestGoal*) { countThen = player->inventory.count(coins); });
  const std::int64_t before = player->inventory.count(coins);
  player->addItem(inventory, coins, 100);
  EXPECT_EQ(countThen, before);
  EXPECT_EQ(player->inventory.count(coins), before + 100);
}

TEST_F(PlayerTest, CountsMayFallBelowNothing) {
  const std::int64_t before = player->inventory.count(coins);
  player->removeItem(inventory, {coins, before + 2});
  EXPECT_EQ(player->inventory.count(coins), -2);
  player->refundItem(inventory, {coins, 5000000000});
  EXPECT_EQ(player->inventory.count(coins), 4999999998);
  player->addItem(escrow, InventoryEntity(coins, 4294967297));  // its lower 32 bits
  EXPECT_EQ(player->inventoryEscrow.count(coins), 1);
}

TEST_F(PlayerTest, AStreakBreaksAfterADayWithout) {
  player->spinnerData.lastDailySpin = ServerTime(start);
  const ServerTime next(start + millisPerDay), last(start + 2 * millisPerDay);
  player->spinnerData.consecutiveDays = 3;
  EXPECT_EQ(player->getConsecutiveDays(last), 3);
  EXPECT_EQ(player->getConsecutiveDays(ServerTime(last.getLong() + 1)), 0);
  player->spinnerData.consecutiveDays = 5;
  EXPECT_EQ(player->getConsecutiveDays(ServerTime(next.getLong() - 1)), 5);
  EXPECT_EQ(player->getConsecutiveDays(next), 0);
}

TEST_F(PlayerTest, TheCastleDecidesHowManyFavouritesThereAre) {
  for (int i = 0; i < 5; ++i) place(monsterKind, homeIsland, i, 9);
  EXPECT_TRUE(player->selectRandomFavoriteMonsters({}).empty());
  player->findEntity(homeIsland, castle)->setLevel(4);
  const auto copy = player->deepCopy();
  const std::vector<std::int32_t> picked = player->selectRandomFavoriteMonsters({});
  EXPECT_EQ(picked.size(), 2u);
  EXPECT_EQ(copy->selectRandomFavoriteMonsters({}), picked);
  player->favoriteMonster(player->findItemInstance(picked[0]).get(), true);
  EXPECT_EQ(player->getFavoriteMonsters().size(), 1u);
  EXPECT_EQ(player->selectRandomFavoriteMonsters({}).size(), 1u);
  EXPECT_EQ(player->selectRandomFavoriteMonsters({picked[0]}).size(), 2u);
}

}  // namespace
}  // namespace quav
