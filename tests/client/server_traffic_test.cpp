#include "client/automatic_commands.h"
#include "client/served_game.h"
#include "client/server/server_response.h"
#include "commands/crafting/collecting.h"
#include "commands/entities/buying_entities.h"
#include "commands/entities/collecting.h"
#include "commands/entities/selling.h"
#include "commands/entities/settings.h"
#include "commands/friends/friends.h"
#include "commands/friends/visiting.h"
#include "commands/quests/collecting.h"
#include "commands/quests/daily.h"
#include "commands/quests/progress.h"
#include "engine/assets/files.h"
#include "model/catalogue/offer.h"
#include "model/player/coupon_list.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/ports/interface_port.h"
#include "model/ports/metrics_port.h"
#include "model/rules/entities.h"
#include "model/rules/mail/token_box.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/replies/server_replies.h"

namespace quav {
namespace {

struct ServerTrafficTest : ServedTest, ServedGame {
  template <class Command>
  static bool brings(const ServerRequest& request) {
    if (request.name() != "submitCommand") return false;
    const auto commands = request.data().getJsonArray("commands").objects();
    return std::ranges::any_of(commands, [](const JsonObject& command) {
      return command.getInt("command") == Command::commandCode;
    });
  }
};

// --- from the start to the first session

TEST_F(ServerTrafficTest, AsksForTheContentAndThenForASession) {
  EXPECT_FALSE(game().ready());
  settle();
  ASSERT_EQ(server.requests().size(), 1u);
  const ServerRequest first = server.requests()[0];
  EXPECT_TRUE(first.path.ends_with("/quav2auth")) << first.path;
  EXPECT_EQ(first.method, "POST");
  EXPECT_EQ(first.bearer, "secret");
  EXPECT_EQ(first.auth().getInt("request"), 8);
  EXPECT_EQ(first.auth().getInt("kick"), -1);
  ASSERT_TRUE(game().dlcAvailability);
  EXPECT_EQ(game().dlcAvailability->versionId, 17831);

  settle();
  ASSERT_EQ(server.requests().size(), 2u);
  EXPECT_EQ(server.requests()[1].auth().getInt("request"), 10);
  EXPECT_EQ(server.requests()[1].auth().getInt("kick"), 0);
  EXPECT_TRUE(game().ready());
  EXPECT_EQ(player().info.userId, "user1");
}

TEST_F(ServerTrafficTest, AnAdministratorAsksForAnotherSession) {
  startPlaying();
  game().session->close();
  wait(10);
  game().session->close();
  clock.advance(10'000);
  game().session->makeAuthSession(true);
  settle();
  const JsonObject request = server.requests().back().auth();
  EXPECT_EQ(request.getInt("request"), 100);
  EXPECT_EQ(request.getString("user"), "user1");
  EXPECT_FALSE(request.containsKey("previous_session"));
}

TEST_F(ServerTrafficTest, WithoutAnAccountNothingIsEverSent) {
  login->who = {};
  restart();
  for (int i = 0; i < 10; ++i) frame(10'000);
  EXPECT_TRUE(server.requests().empty());
  EXPECT_FALSE(game().ready());
}

// A network that wants to show its own page first says yes to everything, and opens no session.
TEST_F(ServerTrafficTest, AStartThatGetsNowhereIsTold) {
  for (const std::string answer : {"<html>", "[]"}) {
    for (const bool knowsContent : {false, true}) {
      restart();
      notices->texts.clear();
      server.respond([=, this](const ServerRequest& request) {
        const bool isAboutContent = request.auth().getInt("request") == AuthRequest::CHECK_DLC;
        return knowsContent && isAboutContent ? usual(request) : ServerAnswer{answer};
      });
      wait(knowsContent ? 11 : 10);
      EXPECT_TRUE(notices->texts.empty()) << answer;
      wait(6);
      EXPECT_EQ(notices->texts, std::vector<std::string>{"SERVER_UNABLE_TO_PROCESS_AUTH"}) << answer;
    }
  }
  server.respond([this](const ServerRequest& request) { return usual(request); });
  wait(12);
  EXPECT_TRUE(game().ready());
}

// --- when commands leave

TEST_F(ServerTrafficTest, CommandsWaitForOthersButNotForLong) {
  startPlaying();
  const auto sentAfter = [&](int commands, int seconds) {
    for (int i = 0; i < commands; ++i) play<GainCommand>(coins, 1);
    const std::size_t before = server.batches().size();
    wait(seconds);
    return server.batches().size() - before;
  };
  EXPECT_EQ(sentAfter(5, 20), 0u);
  EXPECT_EQ(sentAfter(1, 15), 0u);
  EXPECT_EQ(sentAfter(0, 1), 1u);
  const JsonObject batch = server.batches().back().data();
  EXPECT_EQ(batch.getString("session"), "s1");
  EXPECT_EQ(batch.getInt("sessIndex"), 1);
  EXPECT_EQ(batch.getInt("seq"), 1);
  EXPECT_EQ(batch.getJsonArray("commands").size(), 6);
  EXPECT_FALSE(batch.getJsonArray("commands").getJsonObject(0).containsKey("offer"));

  EXPECT_EQ(sentAfter(1, 60), 0u);
  EXPECT_EQ(sentAfter(0, 1), 1u);
  EXPECT_EQ(server.batches().back().data().getInt("seq"), 2);
  EXPECT_EQ(sentAfter(26, 0), 0u);
  settle();
  EXPECT_EQ(server.batches().size(), 3u);
  game().sender->internalForceCommandsNow();  // the server may have news
  settle();
  EXPECT_EQ(server.batches().back().data().getJsonArray("commands").size(), 0);

  // After a restart they have waited long enough: the player may have paid for what only the server can give.
  play<GainCommand>(coins, 1);
  restart();
  startPlaying();
  wait(2);
  EXPECT_EQ(server.batches().back().data().getJsonArray("commands").size(), 1);
}

TEST_F(ServerTrafficTest, AClockThatWasWrongHoldsNoCommandBack) {
  startPlaying();
  play<GainCommand>(coins, 1);
  handleServerResponse(game(), R"([{"type":104,"clock":1000000000000}])");
  wait(62);
  EXPECT_EQ(game().outstandingCommands(), 0);
}

TEST_F(ServerTrafficTest, AnUnansweredBatchComesAgainAndAgain) {
  startPlaying();
  server.respond([](const ServerRequest&) { return ServerAnswer{"down", 500}; });
  play<GainCommand>(coins, 1);
  game().sender->internalForceCommandsNow();
  settle();
  std::vector<int> waits;
  for (int seconds = 0; waits.size() < 11 && seconds < 60; ++seconds) {
    const std::size_t before = server.batches().size();
    wait(1);
    if (server.batches().size() == before) continue;
    waits.push_back(seconds + 1);
    seconds = -1;
  }
  EXPECT_EQ(waits, (std::vector{5, 5, 5, 15, 15, 15, 15, 15, 15, 15, 30}));
  for (const ServerRequest& batch : server.batches()) EXPECT_EQ(batch.data().getInt("seq"), 1);
  EXPECT_EQ(game().connectionStatus->timeToWait(), 30);

  // Some servers want no POST.
  server.respond([](const ServerRequest&) { return ServerAnswer{"", 405}; });
  wait(30);
  server.respond([](const ServerRequest&) { return ServerAnswer{"[]"}; });
  wait(30);
  EXPECT_EQ(server.requests().back().method, "GET");
  EXPECT_EQ(server.requests().back().body, "");
  wait(5);
  EXPECT_EQ(server.requests().back().method, "POST");
}

TEST_F(ServerTrafficTest, ARedirectTakesTheTokenNowhere) {
  startPlaying();
  ScriptedServer stranger;
  server.respond([&](const ServerRequest&) { return ServerAnswer{"", 307, stranger.address()}; });
  play<GainCommand>(coins, 1);
  game().sender->internalForceCommandsNow();
  wait(10);
  EXPECT_TRUE(stranger.requests().empty());
}

// Such an answer is one, but what was asked is still open.
TEST_F(ServerTrafficTest, AnEmptyAnswerIsNoReasonToAskInEveryFrame) {
  startPlaying();
  server.respond([](const ServerRequest&) { return ServerAnswer{"[]"}; });
  const auto expectPause = [this] {
    settle();
    const std::size_t before = server.requests().size();
    wait(4);
    EXPECT_EQ(server.requests().size(), before);
    wait(1);
    EXPECT_EQ(server.requests().size(), before + 1);
  };
  play<GainCommand>(coins, 1);
  game().sender->internalForceCommandsNow();
  expectPause();
  game().playerSync->forcePlayerSync();
  expectPause();
  restart();
  expectPause();  // for the content
}

// --- what the server says to them

TEST_F(ServerTrafficTest, WhatIsAcceptedBecomesPartOfTheSnapshot) {
  startPlaying();
  play<GainCommand>(xp, 600);
  play<BuildCommand>(monsterKind, 12, 6);
  frame(700);
  play<GainCommand>(mango, 2);
  EXPECT_EQ(game().outstandingCommands(), 6);  // with the goals of two new levels, and what the monster likes
  wait(62);
  EXPECT_EQ(game().outstandingCommands(), 0);
  EXPECT_EQ(game().lastSaveSnapshot->info.loadedSequenceIndex, 2);
  EXPECT_EQ(difference(text(game().lastSaveSnapshot), text(game().activePlayer)), "");
}

// The server runs what the player has done meanwhile after its answer.
TEST_F(ServerTrafficTest, GoalsThatComeLateCountWhatWasDoneMeanwhile) {
  startPlaying();
  const auto definition = QuestStatic::Create();
  definition->databaseId = -5;
  ResponseRequestQuests answer;
  answer.quests.push_back(Quest::Create(std::shared_ptr<const QuestStatic>(definition)));
  server.respond([goals = answer.toJson().ToString()](const ServerRequest& request) {
    return ServerAnswer{accepted(request, brings<GameRequestQuests>(request) ? goals : "")};
  });
  play<GameRequestQuests>(true);
  frame();
  play<GainCommand>(xp, 600);  // whose levels bring goals, too
  play<ReachCommand>(-5);
  settle();
  ASSERT_TRUE(player().getQuest(-5));
  EXPECT_TRUE(player().getQuest(-5)->IsDone());
  play<GameRequestQuests>(true);
  frame();
  play<GameQuestCollect>(-5);
  settle();
  EXPECT_FALSE(player().getQuest(-5)) << "though it has come once more";
  wait(62);
  EXPECT_EQ(game().outstandingCommands(), 0);
  EXPECT_EQ(difference(text(game().lastSaveSnapshot), text(game().activePlayer)), "");
}

// The offer may have ended since, or held for one time only.
TEST_F(ServerTrafficTest, WhatIsBoughtKeepsItsPriceWhenTheServerTakesTheOfferBack) {
  startPlaying();
  const auto half = std::make_shared<Offer>();
  half->databaseId = 900;
  half->goldMultiplier = 200;
  half->commands = {GameEntityBuy::commandCode};
  game().couponList->addCoupon(half);
  game().saves->setDirtySnapshot();
  const auto buy = [&] {
    const auto monster = game().command<GameEntityBuy>(monsterKind, homeIsland, 1, 12, 6, false);
    monster->setOffer(*half);
    game().commandExecute(monster);
    return count(coins);
  };
  server.respond([](const ServerRequest& request) {
    return ServerAnswer{
        accepted(request, R"({"command":335,"when":1,"coupons_id":1,"expired_coupon_id":900})")};
  });
  play<GameEntitySell>(getPlayerMonsters(player(), homeIsland)[0]->instanceId);  // worth less in a sale
  const std::int64_t afterFirst = buy();
  game().sender->internalForceCommandsNow();
  frame();
  const std::int64_t afterSecond = buy();  // before the answer
  settle();
  EXPECT_EQ(game().lastSaveSnapshot->inventory.count(coins), afterFirst);
  EXPECT_EQ(count(coins), afterSecond);
  restart();
  EXPECT_EQ(count(coins), afterSecond);
}

TEST_F(ServerTrafficTest, AnAnswerThatComesTwiceCountsOnce) {
  startPlaying();
  const std::int64_t before = count(coins);
  server.respond([](const ServerRequest& request) {
    const std::string gift = R"({"command":9901,"when":1,"item":4,"count":5})";
    const std::string one = accepted(request, gift);
    return ServerAnswer{one.substr(0, one.size() - 1) + "," + one.substr(1)};
  });
  for (int batch = 0; batch < 2; ++batch) {
    play<GainCommand>(coins, 1);
    game().sender->internalForceCommandsNow();
    settle();
  }
  EXPECT_EQ(count(coins), before + 12);
  EXPECT_EQ(game().lastSaveSnapshot->inventory.count(coins), before + 12);
}

// Somebody on the way may keep answers, and give one in place of another.
TEST_F(ServerTrafficTest, AnAnswerCountsOnlyForItsOwnBatch) {
  static const std::string gift = R"({"command":9901,"when":1,"item":4,"count":5})";
  startPlaying();
  const std::int64_t before = count(coins);
  server.respond([](const ServerRequest& request) { return ServerAnswer{accepted(request, gift)}; });
  game().sender->internalForceCommandsNow();
  settle();
  const std::string ofFormerSession = accepted(server.batches().back(), gift);
  server.respond([this](const ServerRequest& request) { return usual(request); });
  game().session->close();
  startPlaying();
  play<GainCommand>(coins, 1);
  const std::string toNumber0 =
      fmt::format(R"([{{"type":101,"commands":{{"session":"s2","commands":[{}]}}}}])", gift);
  for (const std::string& other : {ofFormerSession, toNumber0}) {
    server.respond([=](const ServerRequest&) { return ServerAnswer{other}; });
    game().sender->internalForceCommandsNow();
    wait(6);
    EXPECT_EQ(game().outstandingCommands(), 1) << other;
  }
  // Nor does one that comes to another question.
  server.respond([this](const ServerRequest& request) {
    if (!request.isAuth()) return ServerAnswer{"", 500};
    const std::string batch = accepted(server.batches().back(), gift);
    return ServerAnswer{"[" + batch.substr(1, batch.size() - 2) + "," + usual(request).body.substr(1)};
  });
  restart();
  startPlaying();
  EXPECT_EQ(game().outstandingCommands(), 1);

  // Some servers do not say which batch they mean.
  server.respond([this](const ServerRequest& request) {
    return request.isAuth() ? usual(request) : ServerAnswer{R"([{"type":101}])"};
  });
  wait(6);
  EXPECT_EQ(game().outstandingCommands(), 0);
  EXPECT_EQ(count(coins), before + 6);
  EXPECT_EQ(game().lastSaveSnapshot->inventory.count(coins), before + 6);
}

// The next session asks for an answer that was lost as number 0, and gets it as it was or a new one.
TEST_F(ServerTrafficTest, ServersNameTheBatchThatTheyAnswerAsTheyLike) {
  for (const std::string answer : {
           R"([{{"type":101,"index":{1}}}])",
           R"([{{"type":101,"commands":{{"commands":[]}}}}])",
           R"([{{"type":101,"commands":{{"session":"{0}","commands":[]}}}}])",
           R"([{{"type":101,"commands":{{"session":"{0}","sessIndex":1,"seq":{1},"commands":[]}}}}])",
           R"([{{"type":101,"index":{1},"commands":{{"session":"{0}","commands":[]}}}}])",
       }) {
    for (const bool isKept : {false, true}) {
      std::string last;
      bool isLost = false;
      server.respond([&, answer, isKept](const ServerRequest& request) {
        if (request.isAuth()) {
          std::string text = usual(request).body;
          const std::string none = R"("prev_sequence":0)";
          const std::size_t at = isLost ? text.find(none) : text.npos;
          if (at != text.npos) text.replace(at, none.size(), R"("prev_sequence":9)");
          return ServerAnswer{text};
        }
        const JsonObject batch = request.data();
        const std::int32_t number = batch.getInt("seq");
        if (number != 0 || !isKept)
          last = fmt::format(fmt::runtime(answer), batch.getString("session").value_or(""), number);
        return isLost && number != 0 ? ServerAnswer{"", 500} : ServerAnswer{last};
      });
      restart();
      startPlaying();
      for (const bool isNextLost : {false, false, true}) {
        isLost = isNextLost;
        play<GainCommand>(coins, 1);
        game().sender->internalForceCommandsNow();
        wait(1);
        EXPECT_EQ(game().outstandingCommands(), isLost ? 1 : 0) << answer;
      }
      game().session->close();
      wait(20);
      EXPECT_EQ(server.batches().back().data().getInt("seq"), 0);
      EXPECT_EQ(game().outstandingCommands(), 0) << answer << isKept;
      isLost = false;
    }
  }
}

TEST_F(ServerTrafficTest, AnAcceptedBatchCanBringANewPlayer) {
  startPlaying();
  server.respond([this](const ServerRequest& request) {
    return ServerAnswer{accepted(request, fmt::format(R"({{"command":2004,"when":1,"player_state":{}}},)"
                                                      R"({{"command":9901,"when":1,"item":4,"count":5}})",
                                                      serverPlayer))};
  });
  const std::int64_t before = count(coins);
  play<GainCommand>(coins, 100);
  game().sender->internalForceCommandsNow();
  settle();
  EXPECT_FALSE(game().isVisiting());
  EXPECT_TRUE(notices->texts.empty());
  EXPECT_EQ(count(coins), before + 5);
  EXPECT_EQ(game().lastSaveSnapshot->inventory.count(coins), before + 5);
  EXPECT_EQ(game().lastSaveSnapshot->info.loadedSequenceIndex, 1);
  play<GainCommand>(coins, 1);
  game().sender->internalForceCommandsNow();
  settle();
  EXPECT_EQ(server.batches().back().data().getInt("seq"), 2);
}

TEST_F(ServerTrafficTest, ARejectedBatchIsReplacedByTheServersPlayer) {
  startPlaying();
  const std::int64_t before = count(coins);
  std::atomic<bool> isSyncAnswered = false;
  server.respond([&](const ServerRequest& request) {
    if (request.name() == "submitCommand") return ServerAnswer{R"([{"type":102,"msg":"no"}])"};
    return isSyncAnswered ? usual(request) : ServerAnswer{"", 500};
  });
  play<GainCommand>(coins, 10);
  game().sender->internalForceCommandsNow();
  settle();
  play<GainCommand>(coins, 1);
  EXPECT_EQ(count(coins), before + 11);
  EXPECT_FALSE(game().ready());
  settle();
  EXPECT_EQ(server.requests().back().name(), "playerSync");
  EXPECT_EQ(count(coins), before + 11);
  isSyncAnswered = true;
  wait(6);
  EXPECT_EQ(count(coins), before);
  EXPECT_TRUE(game().ready());
  EXPECT_EQ(notices->texts, std::vector<std::string>{"NOTIFICATION_SET_BACK"});
}

// The account was played elsewhere meanwhile.
TEST_F(ServerTrafficTest, OnlyWhoLosesSomethingIsTold) {
  startPlaying();
  const auto signInAgain = [this] {
    sessions = 0;  // the server sends its player
    game().session->close();
    settle();
  };
  player().info.level = 8;  // brings land by itself
  frame();
  player().findHatchery()->craftingQueue.slotCount = 1;
  player().info.level = 9;  // and this the places that the hatchery lacks
  frame();
  EXPECT_GT(game().outstandingCommands(), 0);
  game().tryCommand(game().command<GameGetFriends>());  // a question is what finds that out
  const std::int32_t boat = player().findEntity(homeIsland, airship)->instanceId;
  EXPECT_EQ(game().tryCommand(game().command<GameCraftQueueCollect>(boat, 0)), ValidationCode::SUCCESS);
  play<GameEntityRename>(player().findEntity(homeIsland, pipfrond)->instanceId, std::optional<std::string>());
  signInAgain();
  EXPECT_TRUE(notices->texts.empty());
  play<GainCommand>(coins, 1);
  signInAgain();
  EXPECT_EQ(notices->texts, std::vector<std::string>{"NOTIFICATION_SET_BACK"});
}

// It has been emptied or set back to an old copy of its data, or another one stands there.
TEST_F(ServerTrafficTest, AGameThatTheServerHasForgottenIsKeptAside) {
  startPlaying();
  const auto newsOfAnother = [this](const char* user, std::int64_t lastBatch) {
    play<GainCommand>(coins, 1);
    game().sender->internalForceCommandsNow();
    settle();
    EXPECT_EQ(game().outstandingCommands(), 0);
    const auto other = game().lastSaveSnapshot->deepCopy();
    other->info.userId = user;
    other->info.lastBatch = ServerTime(lastBatch);
    other->inventory.internalSetItem({coins, 0});
    serverPlayer = other->toJson().ToString();
    sessions = 0;  // the server sends its player
    game().session->close();
    settle();
    EXPECT_EQ(count(coins), 0);
    return std::exchange(notices->texts, {});
  };
  const std::vector<std::string> isKept{"NOTIFICATION_FORGOTTEN"};
  const std::int64_t before = count(coins);
  EXPECT_EQ(newsOfAnother("user1", 1), isKept);
  EXPECT_EQ(newsOfAnother("user1", 0), isKept);
  for (const char* user : {"user2", "user1", "user2"}) EXPECT_EQ(newsOfAnother(user, 1), isKept);
  const auto folder = path / "saves/playerState", aside = folder / "set aside";
  std::filesystem::copy(aside / "player1/copy 5", path / "first", std::filesystem::copy_options::recursive);
  EXPECT_EQ(newsOfAnother("user1", 1), isKept);
  const std::filesystem::directory_iterator kept(aside / "player1"), end;
  EXPECT_EQ(std::distance(kept, end), 5);

  std::filesystem::remove_all(aside);
  writeFile(aside, {});  // nothing can be kept there
  EXPECT_EQ(newsOfAnother("user3", 1), std::vector<std::string>{"NOTIFICATION_FORGOTTEN_WITHOUT_COPY"});

  GameServerState::Initialize();
  std::filesystem::remove_all(folder / "player1");
  std::filesystem::rename(path / "first", folder / "player1");
  restart();
  EXPECT_EQ(count(coins), before + 1);
}

// It may have another catalogue. Each refusal takes along what the player has done meanwhile.
TEST_F(ServerTrafficTest, WhatTheServerDoesNotKnowToBeLikedIsNotSentForEver) {
  startPlaying();
  constexpr std::int32_t palm = 400, ribbons = 402, goldenPalm = 410;
  const auto other = game().lastSaveSnapshot->deepCopy();
  Monster& singer = *getPlayerMonsters(*other, homeIsland)[0];
  ASSERT_GT(singer.likedItemCount(palm), 0);
  singer.removeLikedItem(palm);
  singer.addLikedItem(ribbons);
  serverPlayer = other->toJson().ToString();
  std::atomic<int> refusals = 0;
  server.respond([&](const ServerRequest& request) {
    const bool isRefused = brings<GameEntityUpdateLikedItem>(request);
    refusals += isRefused;
    return isRefused ? ServerAnswer{R"([{"type":102}, {"type":102}])"} : usual(request);  // said twice
  });
  sessions = 0;  // the server sends its player
  game().session->close();
  wait(300);
  EXPECT_EQ(refusals, 2);

  // Nor is what the player brings home later refused because somebody likes it.
  play<BuildCommand>(goldenPalm, 12, 6);
  ASSERT_TRUE(getPlayerMonsters(player(), homeIsland)[0]->likes(goldenPalm));
  wait(300);
  EXPECT_EQ(refusals, 2);
  EXPECT_EQ(countEntities(player(), *findDefinition<EntityStatic>(goldenPalm), homeIsland), 1);
}

TEST_F(ServerTrafficTest, WhatIsNotConfirmedCanBeGivenUp) {
  startPlaying();
  const std::int64_t before = count(coins);
  play<GainCommand>(coins, 5);
  game().playerSync->internalRevertToSavedSnapshot();
  EXPECT_EQ(count(coins), before);
  restart();
  EXPECT_EQ(count(coins), before);
  EXPECT_EQ(game().outstandingCommands(), 0);
}

TEST_F(ServerTrafficTest, WhoeverIsBusyGetsTheServersPlayerAllTheSame) {
  startPlaying();
  server.respond([this](const ServerRequest& request) {
    return request.name() == "playerSync" ? ServerAnswer{R"([{"type":10,"msg":""}])"} : usual(request);
  });
  game().playerSync->forcePlayerSync();
  settle();  // the server has forgotten the session
  server.respond([this](const ServerRequest& request) { return usual(request); });
  for (int second = 0; second < 8; ++second) {
    play<GainCommand>(coins, 1);
    game().sender->internalForceCommandsNow();
    wait(1);
  }
  EXPECT_FALSE(game().playerSync->needPlayerSync);
}

// A friend's island stays on the screen meanwhile.
TEST_F(ServerTrafficTest, TheServersPlayerMayHaveDoneABatchWhoseAnswerWasLost) {
  startPlaying();
  server.respond([this](const ServerRequest& request) {
    return request.name() == "submitCommand" ? ServerAnswer{"", 500} : usual(request);
  });
  play<GainCommand>(coins, 1);
  game().sender->internalForceCommandsNow();
  settle();
  const auto done = player().deepCopy();
  done->info.loadedSessionIndex = done->info.loadedSequenceIndex = 1;
  serverPlayer = text(done);
  const auto host = player().deepCopy();
  game().uiPlayer = host;
  game().playerSync->forcePlayerSync();
  settle();
  EXPECT_EQ(game().uiPlayer, host);
  EXPECT_TRUE(notices->texts.empty());
  server.respond([this](const ServerRequest& request) { return usual(request); });
  game().sender->internalForceCommandsNow();
  wait(6);
  EXPECT_EQ(server.batches().back().data().getInt("seq"), 2);
}

TEST_F(ServerTrafficTest, ALoginThatCannotBeReadOpensNothing) {
  server.respond([this](const ServerRequest& request) {
    const bool isLogin = request.isAuth() && request.auth().getInt("request") == AuthRequest::AUTH_LOGIN;
    return isLogin ? ServerAnswer{R"([{"type":16,"id":"s","index":7,"sync_data":{"islands":5}}])"}
                   : usual(request);
  });
  for (int i = 0; i < 5; ++i) settle();
  EXPECT_FALSE(game().session->isOpen());
  EXPECT_EQ(server.requests().size(), 2u);  // the next one waits
}

// An error that looks like a player must not cost the one who is there, or every later start.
TEST_F(ServerTrafficTest, APlayerWithoutAHomeIsNone) {
  startPlaying();
  const std::int64_t before = count(coins);
  const std::string good = std::exchange(serverPlayer, "{}");
  game().playerSync->forcePlayerSync();
  settle();
  EXPECT_EQ(count(coins), before);
  EXPECT_TRUE(game().playerSync->needPlayerSync);
  serverPlayer = good;
  wait(6);
  EXPECT_TRUE(game().ready());
}

TEST_F(ServerTrafficTest, AnswersMayComeBeforeThereIsAPlayer) {
  GameServerState::Initialize();
  for (const std::string answer : {R"({"type":106,"mail":""})", R"({"type":101,"commands":{"commands":[]}})",
                                   R"({"type":102})", R"({"type":16,"id":"s1","index":1})"}) {
    handleServerResponse(game(), "[" + answer + "]");
    EXPECT_FALSE(game().activePlayer) << answer;
  }
}

TEST_F(ServerTrafficTest, AnAnswerForAGameThatHasEndedIsReported) {
  struct Recorded : MetricsPort {
    void LogEvent(const std::string& name, const std::map<std::string, std::string>& data) override {
      if (data.contains("game_reset")) late.push_back(name);
    }
    std::vector<std::string> late;
  };
  const auto metrics = std::make_shared<Recorded>();
  MetricsPort::install(metrics);
  startPlaying();
  play<GainCommand>(coins, 1);
  game().sender->internalForceCommandsNow();
  frame();
  GameServerState::Initialize();
  for (int i = 0; i < 5000 && metrics->late.empty(); ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    engine.frame(0.001);
  }
  EXPECT_EQ(metrics->late, std::vector<std::string>{"game_request_fail"});
  MetricsPort::install(nullptr);
}

TEST_F(ServerTrafficTest, BrokenAnswersHoldNothingUp) {
  startPlaying();
  const std::int64_t before = count(coins);
  int batches = 0;
  for (const std::string answer : {"<html>", "[{\"type\":101", "[7]", "[{\"type\":101,\"commands\":5}]",
                                   "[{\"type\":16}]", "{}", "[null]"}) {
    server.respond([=](const ServerRequest&) { return ServerAnswer{answer}; });
    play<GainCommand>(coins, 1);
    game().sender->internalForceCommandsNow();
    wait(31);
    EXPECT_GT(server.batches().size(), static_cast<std::size_t>(batches)) << answer;
    batches = static_cast<int>(server.batches().size());
    EXPECT_TRUE(game().lastSavedQueue) << answer;
  }
  server.respond([this](const ServerRequest& request) { return usual(request); });
  wait(100);
  EXPECT_EQ(game().outstandingCommands(), 0);
  EXPECT_EQ(game().lastSaveSnapshot->inventory.count(coins), before + 7);
}

TEST_F(ServerTrafficTest, AfterAResetTheRestOfAnAnswerMeetsNobody) {
  startPlaying();
  server.respond([this](const ServerRequest&) {
    return ServerAnswer{
        fmt::format(R"([{{"type":2,"errorId":8,"errorMsg":""}},{{"type":100,"state":{}}}])", serverPlayer)};
  });
  const auto snapshot = game().lastSaveSnapshot;
  game().sender->internalForceCommandsNow();
  while (!GameServerState::isGameResetting()) frame();
  EXPECT_EQ(game().lastSaveSnapshot, snapshot);
}

// Somebody who wants to play here is asked once.
TEST_F(ServerTrafficTest, PlayingHereSignsTheOtherDeviceOut) {
  struct Screen : InterfacePort {
    bool askToKickOtherDevice(const std::function<void(bool kick)>& answered) override {
      answer = answered;
      return true;
    }
    std::function<void(bool)> answer;
  };
  const auto screen = std::make_shared<Screen>();
  InterfacePort::install(screen);
  startPlaying();
  server.respond(
      [](const ServerRequest&) { return ServerAnswer{R"([{"type":2,"errorId":16,"errorMsg":""}])"}; });
  game().sender->internalForceCommandsNow();
  settle();
  ASSERT_TRUE(screen->answer);
  const std::size_t asked = server.requests().size();
  wait(20);
  EXPECT_EQ(server.requests().size(), asked) << "nothing is sent while the question is open";

  server.respond([this](const ServerRequest& request) { return usual(request); });
  auto other = game().session->pauseBackend();
  std::exchange(screen->answer, nullptr)(true);
  wait(6);
  EXPECT_EQ(server.requests().size(), asked) << "somebody else still waits for the player";
  other.reset();
  wait(6);
  const ServerRequest login = server.requests().at(asked);
  EXPECT_EQ(login.auth().getInt("request"), AuthRequest::AUTH_LOGIN);
  EXPECT_EQ(login.auth().getInt("kick"), -1);
  EXPECT_TRUE(game().ready());
  InterfacePort::install(nullptr);
}

// Nobody waits any more for the island that they wanted to see before the program ended.
TEST_F(ServerTrafficTest, AVisitEndsWithTheProgram) {
  startPlaying();
  server.respond([](const ServerRequest&) { return ServerAnswer{"", 500}; });
  play<GameVisitFriend>("friend", homeIsland);
  settle();
  server.respond([this](const ServerRequest& request) {
    const bool isBatch = request.name() == "submitCommand";
    return isBatch ? ServerAnswer{accepted(request,
                                           R"({"command":407,"when":1,"island":1,"friend_visit_result":1})")}
                   : usual(request);
  });
  restart();
  startPlaying();
  wait(6);
  EXPECT_EQ(game().outstandingCommands(), 0);
  EXPECT_TRUE(notices->texts.empty());
}

// --- what happens without the player

TEST_F(ServerTrafficTest, NewLandAndTokensWaitForTheEndOfAVisit) {
  constexpr std::int32_t land = 2;
  int news = 0;
  startPlaying();
  game().TokenDataUpdated.subscribe(notices.get(), [&] { ++news; });
  game().uiPlayer = player().deepCopy();
  player().info.level = 8;
  player().tokenBox->addToken({game().getTime(), coins, 1});
  frame();
  EXPECT_FALSE(player().hasGrid(homeIsland, land));
  EXPECT_EQ(news, 0);
  game().setPlayer(player().deepCopy());  // as after another start: it has that level from the beginning
  frame();
  frame();
  EXPECT_TRUE(player().hasGrid(homeIsland, land));
  EXPECT_EQ(news, 1);
}

// --- what the server asks for

TEST_F(ServerTrafficTest, ServerLaunchesRunAsTheirModeSays) {
  const struct {
    int mode, gained;
  } cases[] = {{0, 3}, {1, 1}, {2, 3}};
  startPlaying();
  for (const auto& [mode, gained] : cases) {
    const std::int64_t before = count(coins);
    server.respond([mode](const ServerRequest& request) {
      const std::string gain = R"({"command":9901,"when":0,"item":4,"count":1})";
      // The second one may not run, and fails when it does.
      const std::string feed = R"({"command":9903,"when":0,"entity":99999})";
      return ServerAnswer{
          accepted(request, fmt::format(R"({{"command":1125,"when":1,"commandMode":{},"commandBatch":)"
                                        R"({{"commands":[{},{},{{"command":4711}},{},{}]}}}})",
                                        mode, gain, feed, gain, gain))};
    });
    game().sender->internalForceCommandsNow();
    settle();
    server.respond([this](const ServerRequest& request) { return usual(request); });
    game().uiPlayer = player().deepCopy();
    frame();
    EXPECT_EQ(count(coins), before) << "on a visit they wait";
    game().uiPlayer = game().activePlayer;
    frame();
    frame();
    EXPECT_EQ(count(coins), before + gained) << "mode " << mode;
    EXPECT_EQ(game().currentQueue->commandCount(), gained);
    game().sender->internalForceCommandsNow();
    settle();
  }
}

// Whenever the player is made anew, with all that the server has not heard of yet.
TEST_F(ServerTrafficTest, AGoalThatTheServerLaunchesCountsOnce) {
  startPlaying();
  const auto definition = QuestStatic::Create();
  definition->databaseId = -5;
  definition->goals = QuestGoal(QuestEventName::VIEW_CREDITS, QuestGoal::OperatorType::OpAny, 0,
                                {QuestGoal::CounterType::Count, 2});
  ResponseRequestQuests goals;
  goals.quests.push_back(Quest::Create(std::shared_ptr<const QuestStatic>(definition)));
  server.respond([launched = goals.toJson().ToString()](const ServerRequest& request) {
    return ServerAnswer{accepted(
        request,
        fmt::format(R"({{"command":1125,"when":1,"commandMode":2,"commandBatch":{{"commands":[{}]}}}})",
                    launched))};
  });
  game().sender->internalForceCommandsNow();
  settle();
  frame();
  play<GameFreeQuestEvent>(QuestEventName::VIEW_CREDITS);
  EXPECT_THROW(play<StoreCommand>(99999), Error);
  frame();
  ASSERT_TRUE(player().getQuest(-5));
  EXPECT_FALSE(player().getQuest(-5)->IsDone());
}

}  // namespace
}  // namespace quav
