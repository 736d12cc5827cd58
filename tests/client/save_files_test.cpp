#include <sys/wait.h>

#include <csignal>
#include <fstream>

#include "client/accounts/account_info.h"
#include "client/served_game.h"
#include "foundation/files/secure_storage.h"

namespace quav {
namespace {

// As it is when it has been read back, for monsters look around then for what they like; without the time of
// play, which nobody minds.
std::string standing() {
  const auto player = GameServerState::Instance().activePlayer->deepCopy();
  player->activeTime = 0;
  player->sessionStart = GameServerState::Instance().internalNow();
  return ServedGame::text(player);
}

std::filesystem::path savedPlayer() { return TestFolder::path / "saves" / "playerState" / "player1"; }

// Plays in a program of its own, which is then killed without any warning. What the player saw last stands in
// a file beside the saves.
template <class Play>
void playUntilKilled(Play play) {
  const std::filesystem::path seen = TestFolder::path / "seen";
  std::filesystem::create_directories(TestFolder::path);
  const pid_t child = fork();
  if (child == 0) {
    const std::unique_ptr<ServedGame> game = std::make_unique<ServedGame>();
    play(*game);
    std::ofstream(seen) << standing();
    raise(SIGKILL);
  }
  int status = 0;
  waitpid(child, &status, 0);
  ASSERT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL);
}

std::string seenBeforeTheEnd() {
  std::ifstream file(TestFolder::path / "seen");
  return {std::istreambuf_iterator<char>(file), {}};
}

struct KilledGameTest : ServedTest {
  ~KilledGameTest() override { GameServerState::disableServer = false; }
};

TEST_F(KilledGameTest, LosesNothingThatThePlayerSaw) {
  const std::pair<const char*, std::function<void(ServedGame&)>> moments[] = {
      {"a new player", [](ServedGame&) {}},
      {"a command", [](ServedGame& game) { game.play<GainCommand>(xp, 400); }},
      {"a save that has begun",
       [](ServedGame& game) {
         game.play<GainCommand>(coins, 5);
         game.game().saves->setDirtySnapshot();
         game.frame();
         game.play<BuildCommand>(monsterKind, 12, 6);
       }},
      {"a save that is done",
       [](ServedGame& game) {
         game.game().saves->finish();
         game.play<GainCommand>(coins, 5);
       }},
      {"a save with nothing after it", [](ServedGame& game) { game.game().saves->finish(); }},
      {"a command in the program after that", [](ServedGame& game) { game.play<GainCommand>(coins, 5); }},
      {"a batch that was accepted",
       [](ServedGame& game) {
         game.play<GainCommand>(coins, 5);
         game.game().sender->internalForceCommandsNow();
         game.settle();
         game.play<GainCommand>(mango, 5);
       }},
      {"a batch that was accepted, after a while",
       [](ServedGame& game) {
         game.play<GainCommand>(coins, 5);
         game.wait(62);
         game.play<GainCommand>(mango, 5);
       }},
      {"a batch without an answer",
       [](ServedGame& game) {
         game.server.respond([](const ServerRequest&) { return ServerAnswer{"", 500}; });
         game.play<GainCommand>(coins, 5);
         game.game().sender->internalForceCommandsNow();
         game.settle();
         game.play<GainCommand>(mango, 5);
       }},
  };
  for (const bool isOffline : {false, true}) {
    GameServerState::disableServer = isOffline;
    TestFolder::clear();
    for (const auto& [what, play] : moments) {
      playUntilKilled([&](ServedGame& game) {
        game.startPlaying();
        play(game);
      });
      const ServedGame next;
      EXPECT_EQ(difference(standing(), seenBeforeTheEnd()), "") << what << (isOffline ? " offline" : "");
    }
  }
}

// Kills at no particular moment, while the game saves all the time.
TEST_F(KilledGameTest, HasEveryCommandThatCounted) {
  GameServerState::disableServer = true;
  std::int64_t before = 0;
  for (int round = 0; round < 6; ++round) {
    int counted[2];
    ASSERT_EQ(pipe(counted), 0);
    const pid_t child = fork();
    if (child == 0) {
      const ServedGame game;
      for (;;) {
        ServedGame::play<GainCommand>(coins, 1);
        if (write(counted[1], "+", 1) != 1) std::abort();
        GameServerState::Instance().saves->setDirtySnapshot();
        GameServerState::Instance().update();
      }
    }
    close(counted[1]);
    std::int64_t count = 0;
    char one;
    while (count < 40 + 13 * round && read(counted[0], &one, 1) == 1) ++count;
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    while (read(counted[0], &one, 1) == 1) ++count;
    close(counted[0]);

    const ServedGame next;
    const std::int64_t now = ServedGame::count(coins);
    if (round > 0) {
      EXPECT_GE(now, before + count);
      EXPECT_LE(now, before + count + 1);
    }
    before = now;
  }
}

TEST_F(KilledGameTest, LosesNothingToADiskThatRefusedForAWhile) {
  playUntilKilled([](ServedGame& game) {
    game.startPlaying();
    game.play<GainCommand>(coins, 5);
    game.game().saves->finish();
    const std::filesystem::path folder = savedPlayer(), aside = TestFolder::path / "aside";
    std::filesystem::rename(folder, aside);
    std::ofstream(folder) << "in the way";
    game.play<GainCommand>(coins, 7);
    game.game().saves->setDirtySnapshot();
    game.game().saves->finish();
    std::filesystem::remove(folder);
    std::filesystem::rename(aside, folder);
    game.frame();
  });
  const ServedGame next;
  EXPECT_EQ(difference(standing(), seenBeforeTheEnd()), "");
}

struct SaveFilesTest : ServedTest, ServedGame {};

TEST_F(SaveFilesTest, ADeletedAccountLeavesNothing) {
  startPlaying();
  play<GainCommand>(coins, 5);
  game().saves->finish();
  EXPECT_TRUE(std::filesystem::exists(savedPlayer() / "islands.sav"));
  const std::filesystem::path oldList = savedPlayer().parent_path() / accountInfoFile;
  std::ofstream(oldList) << "{}";
  SecureStorage::setProperties(accountInfoSet, {{accountInfoSet, "{}"}});
  server.respond(
      [](const ServerRequest&) { return ServerAnswer{R"([{"type":2,"errorId":18,"errorMsg":""}])"}; });
  game().saves->setDirtySnapshot();
  game().sender->internalForceCommandsNow();
  while (!GameServerState::isGameResetting()) frame();
  GameServerState::Initialize();
  EXPECT_FALSE(std::filesystem::exists(savedPlayer()));
  EXPECT_FALSE(std::filesystem::exists(oldList));
  EXPECT_FALSE(SecureStorage::hasProperties(accountInfoSet));
}

TEST_F(SaveFilesTest, AnAccountCanBeDeletedBeforeItsSaveIsRead) {
  startPlaying();
  game().saves->setDirtySnapshot();
  game().saves->finish();
  GameServerState::Initialize();
  game().Init();
  ASSERT_TRUE(std::filesystem::exists(savedPlayer()));
  game().saves->clearState();
  EXPECT_FALSE(std::filesystem::exists(savedPlayer()));
}

TEST_F(SaveFilesTest, WhoSignsInLateGoesOnWhereTheyWere) {
  startPlaying();
  play<GainCommand>(coins, 5);
  const std::int64_t before = count(coins);
  const LoginInformation who = std::exchange(login->who, {});
  restart();
  frame();
  login->who = who;
  login->OnLoginSuccess(who, false);
  startPlaying();
  EXPECT_EQ(count(coins), before);
  EXPECT_EQ(game().currentQueue->commandCount(), 1);

  // Somebody who only has to prove again who they are plays on.
  game().session->handleRequireAuth();
  EXPECT_EQ(game().currentQueue->commandCount(), 1);
}

TEST_F(SaveFilesTest, AnAccountNamesNoOtherFolder) {
  for (const char* id : {"../player1", "a/b", "..", "."}) {
    login->who.userGameId = id;
    restart();
    EXPECT_EQ(game().saves->playerSaveFileName(), "") << id;
    play<GainCommand>(coins, 1);
    game().saves->finish();
  }
  EXPECT_FALSE(std::filesystem::exists(path / "saves" / "player1"));
}

}  // namespace
}  // namespace quav
