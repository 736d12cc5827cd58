#include "model/catalogue/islands/island_static.h"
#include "model/game/played_game.h"
#include "model/player/repair/save_repair.h"
#include "model/rules/entities.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/mail/token_box.h"
#include "model/rules/quests/quest_manager.h"
#include "model/rules/quests/quest_validation.h"

namespace quav {
namespace {

constexpr std::int32_t workshop = 320;

struct SavedGameTest : testing::Test, PlayedGame {
  static std::int32_t aMonster() { return getPlayerMonsters(player(), homeIsland).at(0)->instanceId; }
  static std::string text(const PlayerState& whom) { return whom.toJson().ToString(); }
  // How the player stands after the game was closed and opened.
  static std::string afterRestart() {
    load(save());
    return text(player());
  }
};

// A minute of play in which everything happens that draws from a generator.
void playForAWhile(PlayedGame& game) {
  game.play<GainCommand>(coins, 500);
  game.pass(1500);
  game.play<BuildCommand>(monsterKind, 12, 6);
  game.play<BuildCommand>(castle, 6, 9);
  game.play<BuildCommand>(decoration, 1, 14);
  game.pass(20'000);
  for (const MonsterPtr& monster : getPlayerMonsters(game.player(), homeIsland)) {
    game.play<FeedCommand>(monster->instanceId);
    game.pass(300);
  }
  game.play<GainCommand>(xp, 400);
  game.play<GainCommand>(mango, 3);
  game.play<StoreCommand>(getPlayerMonsters(game.player(), homeIsland).back()->instanceId);
}

TEST_F(SavedGameTest, ANewPlayerComesBackTheSame) {
  EXPECT_TRUE(player().hasGrid(homeIsland, 0) && player().hasGrid(homeIsland, 6));
  EXPECT_FALSE(player().hasGrid(homeIsland, 2));  // opens at a higher level
  EXPECT_TRUE(player().getQuest(1));
  EXPECT_TRUE(player().findItemInstance(1));
  std::vector<std::int32_t> orderIds;
  for (const MonsterPtr& monster : getPlayerMonsters(player(), homeIsland)) {
    const auto order = player().orderMap.find(monster->instanceId);
    ASSERT_NE(order, player().orderMap.end());
    orderIds.push_back(order->second->getDatabaseID());
  }
  // The player has no version yet while these are made, and so they count as those of an old save.
  for (std::size_t i = 0; i < orderIds.size(); ++i) EXPECT_EQ(orderIds[i], -2 - static_cast<std::int32_t>(i));

  const std::string before = text(player());
  EXPECT_EQ(difference(afterRestart(), before), "");
  EXPECT_EQ(difference(afterRestart(), before), "");
}

TEST_F(SavedGameTest, OldClientsOpenAllGrounds) {
  game().clientVersion = 5500;
  startAnew();
  EXPECT_TRUE(player().hasGrid(homeIsland, 2));
}

TEST_F(SavedGameTest, WhatThePlayerGainsComesBackAfterEachRestart) {
  const auto survives = [&](const char* what) {
    const std::string before = text(player());
    EXPECT_EQ(difference(afterRestart(), before), "") << what;
  };
  play<GainCommand>(xp, 100'000);
  EXPECT_GT(player().info.level, 3);
  survives("levels");

  const std::int32_t monster = aMonster();
  const QuestPtr before = player().orderMap.at(monster);
  play<FeedCommand>(monster);
  EXPECT_NE(player().orderMap.at(monster)->getDatabaseID(), before->getDatabaseID());
  survives("orders");

  play<StoreCommand>(monster);
  survives("storage");

  // What the server adds becomes part of the snapshot.
  PlayerState& snapshot = *game().lastSaveSnapshot;
  QuestManagerBase& quests = game().getQuestManager();
  const QuestPtr first = snapshot.getQuest(1);
  quests.collectQuest(snapshot, first);
  for (const QuestStatic* next : first->data->next) quests.addQuest(snapshot, Quest::Create(*next), false);
  Mail mail;
  mail.id = "m1";
  mail.subject = "Hello";
  mail.entities["gift"].dbId = mango;
  mail.entities["gift"].amount = 3;
  snapshot.mailbox->addMail(mail);
  snapshot.tokenBox->addToken({game().getTime(), 482, 1});
  afterRestart();
  EXPECT_TRUE(quests.isQuestCollected(player(), 1) && player().getQuest(2));
  EXPECT_EQ(player().mailbox->numMail(), 1);
  EXPECT_TRUE(player().tokenBox->containsTokenWithID(start));
  survives("quests, mail and tokens");
}

TEST_F(SavedGameTest, EqualGamesEndEqual) {
  playForAWhile(*this);
  const std::string first = save(), firstPlayer = text(player());
  startAnew();  // the clock is part of the seed
  EXPECT_NE(save(), first);

  clock.calendar = start;
  game().setClock(clock);
  game().startNextSession("", 0);
  startAnew();
  playForAWhile(*this);
  EXPECT_EQ(difference(save(), first), "");
  EXPECT_EQ(difference(text(player()), firstPlayer), "");
}

TEST_F(SavedGameTest, AReplayEndsAsTheGameDid) {
  for (int batch = 0; batch < 3; ++batch) {
    play<GainCommand>(xp, 400);
    playForAWhile(*this);
    if (batch == 0) play<SettleCommand>(otherIsland);
    EXPECT_NE(text(*game().lastSaveSnapshot), text(player()));
    pass(5000);
    send();
    confirm();
    EXPECT_EQ(difference(text(*game().lastSaveSnapshot), text(player())), "");
    EXPECT_TRUE(GameServerState::isForFrontEnd);
  }
}

TEST_F(SavedGameTest, ARestartInMidFlightLosesNothing) {
  const std::int64_t before = count(coins);
  const auto wish = QuestStatic::Create();  // that the player hears of
  wish->databaseId = -99;
  wish->goals = QuestGoal(QuestEventName::IN_INVENTORY, QuestGoal::OperatorType::OpEqual, mango, {});
  game().lastSaveSnapshot->activeQuests.push_back(Quest::Create(std::shared_ptr<const QuestStatic>(wish)));
  afterRestart();
  int heard = 0;
  const Tracked listener;
  QuestManager::Instance().QuestUpdate.subscribe(&listener,
                                                 [&](const QuestPtr&, const QuestGoal*) { ++heard; });

  play<GainCommand>(coins, 10);
  play<GainCommand>(mango, 1);
  EXPECT_EQ(heard, 1);
  send();
  play<GainCommand>(coins, 7);
  const std::string running = text(player());
  EXPECT_EQ(difference(afterRestart(), running), "");
  EXPECT_EQ(heard, 1);  // not told again
  EXPECT_EQ(count(coins), before + 17);
  EXPECT_EQ(game().lastSaveSnapshot->inventory.count(coins), before);
  confirm();
  EXPECT_EQ(game().lastSaveSnapshot->inventory.count(coins), before + 10);
  EXPECT_EQ(heard, 1);
  EXPECT_EQ(difference(afterRestart(), running), "");
}

TEST_F(SavedGameTest, AReplayLeavesOutOnlyWhatFails) {
  const std::int64_t before = game().lastSaveSnapshot->inventory.count(coins);
  const JsonObject batch = readJson(R"({"commands": [{"command": 9901, "when": 1, "item": 4, "count": 5},
      {"command": 9904, "when": 1, "entity": 99999}, {"command": 4711}, {"command": 9901},
      {"command": 9901, "when": 1, "item": 4, "count": 5}]})");
  EXPECT_FALSE(game().replayOntoSnapshot({batch}));
  EXPECT_EQ(game().lastSaveSnapshot->inventory.count(coins), before + 10);
  EXPECT_TRUE(GameServerState::isForFrontEnd);
  EXPECT_EQ(game().activePlayer, game().uiPlayer);
}

TEST_F(SavedGameTest, OneLostCommandHidesNoOthersAfterARestart) {
  const std::int64_t before = count(coins);
  play<GainCommand>(coins, 5);
  const auto broken = game().command<StoreCommand>(99999);
  broken->when = game().getTime();
  game().currentQueue->Add(broken);
  play<GainCommand>(coins, 5);
  afterRestart();
  EXPECT_EQ(count(coins), before + 10);
  EXPECT_EQ(game().currentQueue->commandCount(), 3);
  EXPECT_TRUE(GameServerState::isForFrontEnd);
}

TEST_F(SavedGameTest, AnOldSaveIsRepairedForGood) {
  // Both the player and the snapshot have lost their orders, and say that they are old.
  for (const auto& whom : {game().activePlayer, game().lastSaveSnapshot}) {
    whom->orderMap.clear();
    whom->findEntity(homeIsland, castle)->setLevel(7);
    whom->info.staticDataVersion = 9000;
  }
  const auto repair = [&](std::int32_t target) {
    for (const auto& whom : {game().activePlayer, game().lastSaveSnapshot}) {
      updateStaticDataVersion(whom, game().getTime(), game().getClientVersion(), target);
      whom->info.staticDataVersion = target;
    }
  };
  const auto check = [&](std::int32_t castleLevel) {
    for (const auto& whom : {game().activePlayer, game().lastSaveSnapshot}) {
      const auto monsters = getPlayerMonsters(*whom, homeIsland);
      EXPECT_FALSE(monsters.empty());
      for (const MonsterPtr& monster : monsters) EXPECT_TRUE(whom->orderMap.contains(monster->instanceId));
      EXPECT_EQ(whom->findEntity(homeIsland, castle)->getLevel(), castleLevel);
    }
  };
  repair(9300);
  check(7);
  afterRestart();
  check(7);
  repair(11592);
  repair(game().getStaticDataVersion());
  check(10);
  afterRestart();
  check(10);
}

// Once for each, wherever it is; and what the player is busy with already has heard of it.
TEST_F(SavedGameTest, ANewAchievementKnowsWhatThePlayerHas) {
  constexpr std::int32_t choir = 1001, gardener = 1003;
  const auto lose = [](std::int32_t id) {
    std::erase(player().activeAchievements, player().getAchievement(id));
  };
  const auto sung = [] { return player().getAchievement(choir)->log->get(0).count; };
  player().placeInStorage(player().findItemInstance(aMonster()));
  lose(choir);
  EXPECT_TRUE(validateAchievements(game().activePlayer));
  EXPECT_EQ(sung(), 2);
  lose(gardener);
  EXPECT_TRUE(validateAchievements(game().activePlayer));
  EXPECT_EQ(sung(), 2);
}

TEST_F(SavedGameTest, RetiredContentStaysInTheSave) {
  const WorldEntityPtr home = player().findEntity(homeIsland, workshop);
  const std::string before = text(*game().lastSaveSnapshot);
  const auto quest = game().getStaticData()->quests.GetList().at(0);
  ASSERT_TRUE(player().getQuest(quest->getDatabaseID()));
  const std::string saved = save();

  game().getStaticData()->removeItem(workshop);
  game().getStaticData()->quests.Remove(quest);
  load(saved);
  EXPECT_EQ(difference(text(*game().lastSaveSnapshot), before), "");
  EXPECT_EQ(player().getQuest(quest->getDatabaseID()), nullptr);
  playForAWhile(*this);
  const std::string running = text(player());
  EXPECT_EQ(difference(afterRestart(), running), "");
  EXPECT_TRUE(player().findItemInstance(home->instanceId));
}

TEST_F(SavedGameTest, ARetiredIslandStaysInTheSave) {
  play<SettleCommand>(otherIsland);
  send();
  confirm();
  const std::string saved = save();
  const auto before = readJson(saved).getJsonObject("playerData").getJsonObject("islands").ToString();
  const auto definition = *std::ranges::find(game().getStaticData()->islands.GetList(), otherIsland,
                                             [](const auto& island) { return island->getDatabaseID(); });
  game().getStaticData()->removeIsland(definition);
  load(saved);
  EXPECT_FALSE(player().hasIsland(otherIsland));
  const auto islands = [&] { return player().islandsToJson().ToString(); };
  EXPECT_EQ(difference(islands(), before), "");
  game().getStaticData()->addIsland(definition);
  afterRestart();
  EXPECT_TRUE(player().hasIsland(otherIsland));
}

}  // namespace
}  // namespace quav
