#include <sys/resource.h>
#include <sys/wait.h>

#include <csignal>
#include <fstream>
#include <regex>

#include "base/text.h"
#include "client/accounts/account_info.h"
#include "client/local/local_data.h"
#include "client/saves/player_files.h"
#include "client/served_game.h"
#include "client/server/server_response.h"
#include "commands/breeding/breeding.h"
#include "commands/entities/buying_entities.h"
#include "commands/exploring/rift.h"
#include "commands/exploring/teleporting.h"
#include "engine/assets/files.h"
#include "engine/platform/disk_of.h"
#include "foundation/files/save_container.h"
#include "foundation/files/secure_storage.h"
#include "foundation/files/vfs.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/islands/island_data_container.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/coupon_list.h"
#include "model/rules/orders.h"
#include "model/rules/replies/server_replies.h"
#include "model/rules/schedules/schedules.h"

// What a power cut would leave of each file that has been synced.
static std::map<std::filesystem::path, std::uintmax_t> syncedSizes;
extern "C" int fdatasync(int file) {
  const auto path = std::filesystem::read_symlink("/proc/self/fd/" + std::to_string(file));
  syncedSizes[path] = std::filesystem::file_size(path);
  return 0;
}

namespace quav {
namespace {

// As it is when it has been read back, for monsters look around then for what they like; without the time of
// play, which nobody minds.
std::string standing() {
  const auto player = GameServerState::Instance().activePlayer->deepCopy();
  player->activeTime = 0;
  player->sessionStart = GameServerState::Instance().internalNow();
  return ServedGame::text(player) + (GameServerState::Instance().lastSavedQueue ? ", and a batch waits" : "");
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
      {"a monster that went through the rift while it worked faster",
       [](ServedGame& game) {
         Schedules::Instance()->Init({}, {}, readJson(R"({"rs":[{"id":"fast","event_start_times":[],
             "monsters":[],"islands":[],"time_bonus_v2":[{"modifiers":[
               {"modifier":{"integer":-5,"decimalDigit":1},"operator":2}]}]}]})"));
         game.game().saves->finish();
         game.play<BuildCommand>(rift, 12, 6);
         std::int32_t gate = 0, explorer = 0;
         for (const auto& one : game.player().getIslandItems(homeIsland)) {
           if (one->staticData.Id() == rift) gate = one->instanceId;
           if (one->staticData.Id() == pipfrond) explorer = one->instanceId;
         }
         game.play<GameRiftExplorePrep>(gate, explorer, homeIsland, -1, std::int64_t{0}, -1, std::int64_t{0},
                                        std::string("fast"));
       }},
      {"an account that has to sign in again, which takes long",
       [](ServedGame& game) {
         game.login->OnLoginSuccess.clear();
         game.game().session->handleRequireAuth();
         game.play<GainCommand>(coins, 5);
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

TEST_F(KilledGameTest, NothingComesAfterAGapThatAPowerCutHasLeft) {
  playUntilKilled([](ServedGame& game) {
    for (const int amount : {1, 20, 300, 4000}) game.play<GainCommand>(mango, amount);
  });
  const std::filesystem::path journal = savedPlayer() / "journal-0.log";
  auto bytes = readFile(journal);
  const std::string text = decodeUtf8(bytes);
  const std::size_t lost = text.find("\"count\":20}");
  ASSERT_NE(lost, text.npos);
  std::fill_n(bytes.begin() + static_cast<std::ptrdiff_t>(lost), 100, std::byte{0});
  writeFile(journal, bytes);
  const ServedGame game;
  EXPECT_LT(game.count(mango), 20);
}

// The power goes while a save is being written. The journal has begun its next file by then, which may reach
// the disk before the end of the former one does. Some disks leave zeros there.
TEST_F(KilledGameTest, AGapBetweenTwoJournalsIsOneToo) {
  GameServerState::disableServer = true;
  for (const bool hasZeros : {false, true}) {
    TestFolder::clear();
    const std::filesystem::path copy = TestFolder::path / "copy";
    playUntilKilled([&](ServedGame& game) {
      game.game().saves->finish();
      std::filesystem::copy(savedPlayer(), copy);
      game.play<GainCommand>(mango, 20);
      game.game().saves->setDirtySnapshot();
      game.game().saves->finish();
      game.play<GainCommand>(mango, 300);
    });
    for (const auto& entry : std::filesystem::directory_iterator(savedPlayer())) {
      const std::filesystem::path file = entry.path();
      if (file.extension() != ".log") {
        std::filesystem::remove(file);
        continue;
      }
      const std::size_t lost = decodeUtf8(readFile(file)).find("\"count\":20}");
      if (lost == std::string::npos) continue;
      const auto size = std::filesystem::file_size(file);
      std::filesystem::resize_file(file, lost);
      if (hasZeros) std::filesystem::resize_file(file, size);
    }
    std::filesystem::copy(
        copy, savedPlayer(),
        std::filesystem::copy_options::recursive | std::filesystem::copy_options::skip_existing);

    playUntilKilled([](ServedGame& game) { game.play<GainCommand>(mango, 4000); });
    const ServedGame next;
    EXPECT_LT(next.count(mango), 4020) << hasZeros;
    EXPECT_GE(next.count(mango), 4000) << hasZeros;
  }
}

TEST_F(KilledGameTest, APowerCutInTheFirstMomentsLosesNobody) {
  GameServerState::disableServer = true;
  for (const bool isEmpty : {true, false}) {
    TestFolder::clear();
    playUntilKilled([](ServedGame&) {});
    const std::filesystem::path journal = savedPlayer() / "journal-0.log";
    const auto size = std::filesystem::file_size(journal);
    std::filesystem::resize_file(journal, 0);
    if (!isEmpty) std::filesystem::resize_file(journal, size);  // zeros, as some disks leave them
    const ServedGame game;
    EXPECT_FALSE(game.game().saves->hasLostPlayer) << isEmpty;
  }
}

void playOnAndCutThePower(ServedGame& game) {
  for (int i = 0; i < 30; ++i) {
    game.frame();
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
  }
  for (const auto& entry : std::filesystem::directory_iterator(savedPlayer())) {
    if (entry.path().extension() == ".log")
      std::filesystem::resize_file(entry.path(), syncedSizes[entry.path()]);
  }
}

TEST_F(KilledGameTest, APowerCutTakesOnlyTheLastSecond) {
  playUntilKilled([](ServedGame& game) {
    game.startPlaying();
    game.game().saves->finish();
    game.play<GainCommand>(coins, 5);
    playOnAndCutThePower(game);
  });
  const ServedGame game;
  EXPECT_EQ(standing(), seenBeforeTheEnd());
}

// Nobody has asked the disk for the end of its journal yet.
TEST_F(KilledGameTest, APowerCutTakesNothingOfAnEarlierProgram) {
  GameServerState::disableServer = true;
  playUntilKilled([](ServedGame& game) {
    game.frame();
    game.game().saves->finish();
    game.play<GainCommand>(coins, 5);
    game.game().sender->internalForceCommandsNow();
    game.frame();
    if (game.game().outstandingCommands() > 0) std::abort();
  });
  playUntilKilled([](ServedGame& game) {
    game.play<GainCommand>(coins, 7);
    playOnAndCutThePower(game);
  });
  const ServedGame game;
  EXPECT_EQ(standing(), seenBeforeTheEnd());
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
    std::int64_t free = 0;
    VFS::OnLowSpace().subscribe(&game.engine, [&free](std::int64_t megabytes) { free = megabytes; });
    game.frame();
    if (free == 0) std::abort();  // the player would lose all that follows, or make room in vain
    std::filesystem::remove(folder);
    std::filesystem::rename(aside, folder);
    game.frame();
  });
  const ServedGame next;
  EXPECT_EQ(difference(standing(), seenBeforeTheEnd()), "");
}

// What has been given since the last save can be more than one file may hold.
TEST_F(KilledGameTest, LosesNothingToAFileThatCanGrowNoMore) {
  GameServerState::disableServer = true;
  playUntilKilled([](ServedGame& game) {
    game.game().saves->finish();
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit most{};
    getrlimit(RLIMIT_FSIZE, &most);
    most.rlim_cur = 2000;
    setrlimit(RLIMIT_FSIZE, &most);
    for (int i = 0; i < 50; ++i) game.play<GainCommand>(coins, 1);
    most.rlim_cur = most.rlim_max;
    setrlimit(RLIMIT_FSIZE, &most);
  });
  const ServedGame next;
  EXPECT_EQ(difference(standing(), seenBeforeTheEnd()), "");
}

// A save is a set of files. One that was interrupted stands in a file of its own, and needs no room on the
// disk.
TEST_F(KilledGameTest, StartsFromWhatIsLeftOfASave) {
  GameServerState::disableServer = true;
  ServedGame game;
  const auto save = [&](int gain) {
    game.play<GainCommand>(coins, gain);
    game.game().sender->internalForceCommandsNow();
    game.frame();
    game.frame();
    game.game().saves->finish();
  };
  const std::filesystem::path unfinished = savedPlayer() / "unfinished.sav";
  save(5);
  const std::int64_t before = game.count(coins);
  for (const char* damaged : {"", "SMPL", "SMPL\xff\xff\xff\x7f?", "{", "[]", "{\"state.sav\":5}"}) {
    GameServerState::Initialize();
    std::ofstream(unfinished) << damaged;
    game.restart();
    EXPECT_EQ(game.count(coins), before) << damaged;
  }

  save(7);
  GameServerState::Initialize();
  JsonObjectBuilder all;
  for (const auto& file : std::filesystem::directory_iterator(savedPlayer())) {
    const std::string name = file.path().filename();
    if (!name.ends_with(".sav")) continue;
    all.add(name, JsonReader(decodeUtf8(unpackSave(readFile(file.path()), "", ""))).readObject());
  }
  const std::string text = all.build().ToString();
  writeFile(unfinished, packSave(std::as_bytes(std::span(text))));
  std::filesystem::remove(savedPlayer() / "inventory.sav");
  {
    const DiskOf room(0);
    game.restart();
  }
  EXPECT_EQ(game.count(coins), before + 7);
  save(1);
  game.restart();
  EXPECT_EQ(game.count(coins), before + 8);
}

TEST_F(KilledGameTest, ADamagedFileCostsNothingThatCameLater) {
  playUntilKilled([](ServedGame& game) {
    game.startPlaying();
    game.game().saves->finish();
  });
  std::ofstream(savedPlayer() / "quests.sav") << "SMPL?";
  playUntilKilled([](ServedGame& game) { game.play<GainCommand>(coins, 5); });
  const ServedGame next;
  EXPECT_EQ(difference(standing(), seenBeforeTheEnd()), "");
}

struct DamagedSaveTest : KilledGameTest {
  DamagedSaveTest() {
    GameServerState::disableServer = true;
    game = std::make_unique<ServedGame>();
    for (const int gain : {3, 400, 5}) {
      game->play<GainCommand>(xp, gain);
      agree();
      game->game().saves->finish();
    }
    game->play<GainCommand>(coins, 7);
  }
  void agree() const {
    game->game().sender->internalForceCommandsNow();
    game->frame();
    game->frame();
  }
  // The program ends, something happens to its files, and it starts again.
  void startAfter(const std::function<void()>& damage) const {
    GameServerState::Initialize();
    damage();
    game->restart();
  }
  static std::filesystem::path aside() { return savedPlayer().parent_path() / "set aside" / "player1"; }

  std::unique_ptr<ServedGame> game;
};

TEST_F(DamagedSaveTest, AWrongBitCostsNothing) {
  startAfter([] {});
  const std::string before = standing();
  GameServerState::Initialize();
  const std::filesystem::path copy = TestFolder::path / "copy";
  std::filesystem::copy(savedPlayer(), copy, std::filesystem::copy_options::recursive);
  for (const auto& entry : std::filesystem::directory_iterator(copy)) {
    const std::filesystem::path name = entry.path().filename();
    if (name.extension() == ".log") continue;
    const auto bytes = readFile(entry.path());
    for (const std::size_t part : {0, 2, 5, 7}) {
      startAfter([&] {
        std::filesystem::remove_all(savedPlayer());
        std::filesystem::copy(copy, savedPlayer(), std::filesystem::copy_options::recursive);
        auto damaged = bytes;
        damaged.at(bytes.size() * part / 8) ^= std::byte{4};
        writeFile(savedPlayer() / name, damaged);
      });
      ASSERT_EQ(difference(standing(), before), "") << name << " " << part;
    }
  }
}

TEST_F(DamagedSaveTest, ADamagedLineOfTheJournalCountsForNothing) {
  game->play<GainCommand>(coins, 20);
  game->play<GainCommand>(coins, 40);
  const std::int64_t before = game->count(coins);
  const auto startAfterEdit = [&](const std::regex& from, const char* to) {
    startAfter([&] {
      for (const auto& entry : std::filesystem::directory_iterator(savedPlayer())) {
        if (entry.path().extension() != ".log") continue;
        const std::string text = std::regex_replace(decodeUtf8(readFile(entry.path())), from, to);
        writeFile(entry.path(), std::as_bytes(std::span(text)));
      }
    });
  };
  startAfterEdit(std::regex(R"(\} [0-9a-f]{8}\n)"), "}\n");  // as older versions have written it
  EXPECT_EQ(game->count(coins), before);
  game->play<GainCommand>(coins, 20);
  game->play<GainCommand>(coins, 40);
  startAfterEdit(std::regex(R"("count":20\}\} )"), R"("count":30}} )");
  EXPECT_EQ(game->count(coins), before + 40);
}

TEST_F(DamagedSaveTest, ADamagedEndOfALineCostsNothingInTheNextJournal) {
  game->play<GainCommand>(coins, 20);
  const std::int64_t before = game->count(coins);
  startAfter([] {});
  game->play<GainCommand>(coins, 40);
  startAfter([] {
    for (const auto& entry : std::filesystem::directory_iterator(savedPlayer())) {
      if (entry.path().extension() != ".log") continue;
      std::string text = decodeUtf8(readFile(entry.path()));
      const std::size_t command = text.find("\"count\":20}");
      if (command == text.npos) continue;
      text.at(text.find('\n', command)) = '\v';
      writeFile(entry.path(), std::as_bytes(std::span(text)));
    }
  });
  EXPECT_EQ(game->count(coins), before + 20);
}

TEST_F(DamagedSaveTest, AStateThatNamesAnotherJournalSkipsNone) {
  const std::int64_t before = game->count(coins);
  startAfter([] {
    const std::filesystem::path state = savedPlayer() / "state.sav";
    std::string text = decodeUtf8(unpackSave(readFile(state), "", ""));
    const std::size_t number = text.find(R"("journal":)") + std::string(R"("journal":)").size();
    ASSERT_GE(text.at(number), '0');
    text.insert(number, "9");
    writeFile(state, packSave(std::as_bytes(std::span(text))));
  });
  EXPECT_EQ(game->count(coins), before);
}

TEST_F(DamagedSaveTest, AStateWithNonsenseEndsNoStart) {
  const std::int64_t before = game->count(coins);
  const std::filesystem::path state = savedPlayer() / "state.sav";
  const auto startAfterEdit = [&](const char* from, const char* to) {
    startAfter([&] {
      const std::string text = decodeUtf8(unpackSave(readFile(state), "", ""));
      const std::string edited = std::regex_replace(text.substr(0, text.find('\n')), std::regex(from), to);
      ASSERT_NE(text.find(edited), 0u) << from;
      writeFile(state, packSave(std::as_bytes(std::span(edited))));
    });
    EXPECT_EQ(game->count(coins), before) << from;
  };
  startAfterEdit(R"re("clientVersion":\d+)re", R"("clientVersion":"new")");
  startAfterEdit(R"re("journal":\d+)re", R"("journal":"last")");
  agree();
  game->game().saves->finish();
  GameServerState::Initialize();
  for (const auto& entry : std::filesystem::directory_iterator(savedPlayer())) {
    if (entry.path().extension() == ".save") std::filesystem::remove(entry);
  }
  startAfterEdit(R"re("launches":\[\])re", R"("launches":5)");
}

// Older versions wrote the pieces alone.
TEST_F(DamagedSaveTest, APieceThatCanBeMissedIsLeftOut) {
  const std::int64_t before = game->count(xp);
  startAfter([] {
    for (const auto& entry : std::filesystem::directory_iterator(savedPlayer())) {
      if (entry.path().extension() == ".save") std::filesystem::remove(entry);
    }
    std::ofstream(savedPlayer() / "market.sav") << R"({"market":{"slots":"none"}})";
  });
  EXPECT_EQ(game->count(xp), before);
  EXPECT_FALSE(game->game().saves->hasLostPlayer);
}

TEST_F(DamagedSaveTest, WhatNobodyCanReadIsKeptAside) {
  startAfter([] {
    for (const auto& entry : std::filesystem::directory_iterator(savedPlayer())) {
      std::ofstream(entry.path()) << "SMPL?";
    }
  });
  EXPECT_EQ(game->player().info.level, 1);
  EXPECT_TRUE(game->game().saves->hasLostPlayer);
  const std::filesystem::path kept = std::filesystem::directory_iterator(aside())->path();
  EXPECT_TRUE(std::filesystem::exists(kept / "islands.sav"));
  EXPECT_EQ(kept.filename().string().size(), std::string("2025-07-01").size());
  startAfter([] {});
  EXPECT_FALSE(game->game().saves->hasLostPlayer);
  game->game().saves->clearState();
  EXPECT_FALSE(std::filesystem::exists(aside()));
}

TEST_F(DamagedSaveTest, WhatCannotBeKeptAsideIsNotWrittenOver) {
  const auto spoil = [] {
    for (const auto& entry : std::filesystem::directory_iterator(savedPlayer())) {
      std::ofstream(entry.path()) << "SMPL?";
    }
    std::ofstream(aside().parent_path()) << "in the way";
  };
  EXPECT_THROW(startAfter(spoil), Error);
  GameServerState::Initialize();
  for (const auto& entry : std::filesystem::directory_iterator(savedPlayer())) {
    EXPECT_EQ(std::filesystem::file_size(entry), 5u) << entry.path();
  }
  std::filesystem::remove(aside().parent_path());
  game->restart();
  EXPECT_TRUE(game->game().saves->hasLostPlayer);
}

TEST_F(DamagedSaveTest, AnOlderVersionSpoilsNothingForANewerOne) {
  const std::int64_t before = game->count(xp);
  game->game().clientVersion += 1000;
  game->play<GainCommand>(coins, 1);
  agree();
  startAfter([] {});
  EXPECT_EQ(game->count(xp), before);
  EXPECT_TRUE(std::filesystem::exists(std::filesystem::directory_iterator(aside())->path() / "islands.sav"));
}

TEST_F(DamagedSaveTest, TimeGoesOnAfterAClockThatWasAhead) {
  constexpr std::int64_t year = 365LL * 24 * 3600 * 1000;
  game->clock.advance(year);
  game->frame();
  const auto last = game->play<GainCommand>(coins, 1);
  game->clock.calendar -= year;
  startAfter([] {});
  game->frame();
  game->frame(5000);
  EXPECT_EQ(last->when.elapsedSeconds(game->game().getTime()), 5);

  constexpr std::int64_t away = 6 * millisPerDay;
  game->clock.advance(away);
  startAfter([] {});
  game->frame();
  EXPECT_EQ(last->when.elapsedSeconds(game->game().getTime()), 5 + away / 1000) << "time away counts";

  for (const std::int64_t change : {-50 * year, 50 * year}) {
    game->clock.calendar += change;
    startAfter([] {});
    game->frame();
  }
  EXPECT_LE(last->when.elapsedTime(game->game().getTime()), 2 * millisPerWeek) << "a clock that was behind";
}

// Content comes and goes between two starts.
struct ChangingContentTest : KilledGameTest {
  ChangingContentTest() {
    GameServerState::disableServer = true;
    game = std::make_unique<ServedGame>();
    game->play<GainCommand>(xp, 100'000);  // for which that island opens
    game->play<SettleCommand>(otherIsland);
    save();
  }
  void save() const {
    game->game().sender->internalForceCommandsNow();
    game->frame();
    game->frame();
    game->game().saves->setDirtySnapshot();
    game->game().saves->finish();
  }
  void restart(int version = 17831) const {
    GameServerState::Initialize();
    game->restart(version);
  }

  std::unique_ptr<ServedGame> game;
};

TEST_F(ChangingContentTest, AnIslandThatIsGoneForAWhileComesBack) {
  auto& islands = game->data->Islands.Items;
  const auto all = islands;
  std::erase_if(islands, [](const auto& island) { return island->getDatabaseID() == otherIsland; });
  restart();
  EXPECT_FALSE(game->player().hasIsland(otherIsland));
  save();
  islands = all;
  restart();
  EXPECT_TRUE(game->player().hasIsland(otherIsland));
}

TEST_F(ChangingContentTest, WhoIsOnTheWayToALostIslandComesHome) {
  // On the first free place.
  const auto place = [](const auto& commandAt) {
    for (int cell = 0; cell < 400; ++cell) {
      const auto command = commandAt(cell % 20, cell / 20);
      if (ServedGame::game().tryCommand(command) == ValidationCode::SUCCESS) return true;
    }
    return false;
  };
  const auto idOf = [](std::int32_t kind) {
    return ServedGame::player().findEntity(homeIsland, kind)->instanceId;
  };
  game->play<GainCommand>(coins, 1000);
  game->play<ServerCheatMonsterLevel>(10);
  ASSERT_TRUE(place([](int x, int y) { return ServedGame::game().command<BuildCommand>(teleporter, x, y); }));
  const std::int32_t ring = idOf(teleporter), traveller = idOf(pipfrond);
  game->play<GameTeleportPrep2>(ring, traveller, otherIsland);
  ASSERT_TRUE(game->player().findItemInstance(traveller)->inLimbo());
  save();

  std::erase_if(game->data->Islands.Items,
                [](const auto& island) { return island->getDatabaseID() == otherIsland; });
  restart();
  game->pass(60'000);
  EXPECT_TRUE(place([=](int x, int y) {
    return ServedGame::game().command<GameTeleportCollect2>(ring, -1, 0, x, y, false);
  }));
  EXPECT_EQ(idOf(pipfrond), traveller);
}

TEST_F(ChangingContentTest, LandThatIsGoneForAWhileComesBack) {
  IslandStatic& definition = *game->data->Islands.FindByDatabaseID(homeIsland)->IslandInfo;
  const auto all = definition.grids;
  const std::int64_t before = game->count(coins);
  const auto things = game->player().getGridItems(homeIsland, 6)->size();
  definition.grids.erase(6);
  restart();
  EXPECT_EQ(game->count(coins), before);
  EXPECT_FALSE(game->player().hasGrid(homeIsland, 6));
  save();
  definition.grids = all;
  restart();
  ASSERT_TRUE(game->player().hasGrid(homeIsland, 6));
  EXPECT_EQ(game->player().getGridItems(homeIsland, 6)->size(), things);
}

// It runs again after the update, when the palm costs more than the player has ever had.
TEST_F(ChangingContentTest, WhatWasBoughtLastCostsNobodyTheNewPrice) {
  game->play<GainCommand>(coins, 1000);
  save();
  const auto palms = [] {
    return countEntities(ServedGame::player(), *ServedGame::catalogue().getItemByID(decoration));
  };
  const auto buy = [] {
    const auto buyAt = [](int cell) {
      return ServedGame::game().tryCommand(
          ServedGame::game().command<GameEntityBuy>(decoration, homeIsland, 0, cell % 20, cell / 20, false));
    };
    for (int cell = 0; cell < 400 && buyAt(cell) != ValidationCode::SUCCESS; ++cell) {
    }
  };
  const std::int32_t before = palms();
  buy();
  ASSERT_EQ(palms(), before + 1);
  const std::int64_t left = game->count(coins);
  const auto palm =
      std::dynamic_pointer_cast<EntityStatic>(game->data->Entities.FindByDatabaseID(decoration));
  ASSERT_TRUE(palm);
  palm->cost = {std::make_shared<InventoryEntity>(coins, 50'000),
                std::make_shared<InventoryEntity>(mango, 5'000)};
  const auto update = [&](int version) {
    restart(version);
    for (int i = 0; i < 5 && game->game().outstandingCommands() > 0; ++i) game->frame();
    EXPECT_EQ(game->player().info.staticDataVersion, version) << "the program may end between the two";
    EXPECT_GE(game->count(mango), 0);
  };
  update(17832);
  EXPECT_EQ(palms(), before + 1);
  EXPECT_GE(game->count(coins), left);

  game->play<GainCommand>(coins, 80'000);
  game->play<GainCommand>(mango, 8'000);
  save();
  buy();
  ASSERT_EQ(palms(), before + 2);
  const std::int64_t paid = game->count(coins);
  update(17831);
  EXPECT_EQ(game->count(coins), paid) << "who goes back to an older version gets no present";
}

TEST_F(ChangingContentTest, AStructureThatIsGoneForAWhileKeepsItsWork) {
  constexpr std::int32_t farm = 320;
  const auto queue = [&] {
    const auto structure = game->player().findEntity(homeIsland, farm);
    return std::dynamic_pointer_cast<Structure>(structure)->craftingQueue.toJson().ToString();
  };
  const std::string before = queue();
  auto& entries = game->data->Entities.Items;
  const auto all = entries;
  std::erase_if(entries, [](const auto& entry) { return entry->getDatabaseID() == farm; });
  restart(17832);
  save();
  entries = all;
  restart(17833);
  EXPECT_EQ(difference(queue(), before), "");
}

// New land brings it places.
TEST_F(ChangingContentTest, AHatcheryThatIsGoneForAWhileGrowsAllTheSame) {
  constexpr std::int32_t hatchery = 302;
  auto& entries = game->data->Entities.Items;
  const auto all = entries;
  const auto update = [&](int version) {
    game->data->PlayerStateStaticData->hatchery = StructureStaticDbRef(hatchery);
    restart(version);
  };
  game->startAnew();
  save();
  std::erase_if(entries, [](const auto& entry) { return entry->getDatabaseID() == hatchery; });
  update(17832);
  ASSERT_FALSE(game->catalogue().structure(hatchery));
  game->play<GainCommand>(xp, 100'000);
  game->frame();
  save();
  entries = all;
  update(17833);
  EXPECT_EQ(game->player().findHatchery()->craftingQueue.slotCount, 4);
}

TEST_F(ChangingContentTest, WhatIslandsGainComesWithItsVersion) {
  constexpr std::int32_t arch = 408, itsVersion = 18000;
  auto& things = game->data->Islands.FindByDatabaseID(homeIsland)->IslandInfo->grids.at(0)->initialEntities;
  things.push_back(things[0]);
  things.back().entity = EntityStaticDbRef(arch);
  auto& castles = dynamic_cast<StructureStatic&>(*game->data->Entities.FindByDatabaseID(castle));
  const RecipeStaticDbRef upgrade = std::exchange(castles.upgradeRecipe, {});
  const auto canGrow = [] {
    return getOrder(ServedGame::player(), ServedGame::player().findEntity(homeIsland, castle)->instanceId);
  };
  const auto arches = [] {
    return std::ranges::count_if(ServedGame::player().getIslandItems(homeIsland),
                                 [](const auto& item) { return item->staticData.Id() == arch; });
  };
  game->startAnew();
  EXPECT_EQ(arches(), 0);
  EXPECT_FALSE(canGrow());
  save();
  castles.upgradeRecipe = upgrade;
  for (const int version : {itsVersion, itsVersion + 1}) {
    restart(version);
    EXPECT_EQ(arches(), 1);
    EXPECT_TRUE(canGrow());
  }
  const auto added = ServedGame::player().findEntity(homeIsland, arch);
  EXPECT_NE(std::pair(added->x, added->y), std::pair(things[0].x, things[0].y)) << "something stands there";
}

TEST_F(ChangingContentTest, WhoBeganEarlierKnowsTheFirstRecipesToo) {
  constexpr std::int32_t hatchPipfrond = 1240;
  InventoryEntityList& first = game->data->PlayerStateStaticData->StartingInventory;
  const InventoryEntityList all = first;
  std::erase_if(first, [](const auto& item) { return item->getDatabaseID() == hatchPipfrond; });
  game->startAnew();
  ASSERT_EQ(game->count(hatchPipfrond), 0);
  save();
  first = all;
  restart(18000);
  EXPECT_EQ(game->count(hatchPipfrond), 1);
}

// The server may raise the version while the game runs, and the content be the same.
TEST_F(ChangingContentTest, ALaterVersionBringsWhatAnEarlierOneHasHidden) {
  constexpr std::int32_t farm = 320;
  const auto known = [&] {
    const GameStaticState& now = *game->game().getStaticData();
    return std::tuple(now.structure(farm)->recipeBook.recipeCount(), now.island(otherIsland) != nullptr,
                      now.monster(monsterKind)->isValidIsland(homeIsland));
  };
  const auto all = known();
  const std::int32_t last = game->catalogue().structure(farm)->recipeBook.recipes.back().Id();
  game->data->Entities.FindByDatabaseID(last)->minVersion = 17835;
  game->data->Islands.FindByDatabaseID(otherIsland)->IslandInfo->minVersion = 17835;
  restart(17832);
  EXPECT_EQ(known(), std::tuple(std::get<0>(all) - 1, false, true));
  restart(17835);
  EXPECT_EQ(known(), all);
  EXPECT_TRUE(game->catalogue().monster(monsterKind)->isValidIsland(otherIsland));
}

TEST_F(ChangingContentTest, NewGoalsReachOldPlayers) {
  constexpr std::int32_t id = 9001;
  game->data->Quests.Items.push_back(QuestStatic::Create(-1, readJson(R"({
      "database_id": 9001, "properties": 1, "rewards": [], "next": [],
      "goals": {"goalType": 0, "event": 9, "op": 6, "value": "2", "count": 1}})")));
  restart(17832);
  ASSERT_TRUE(game->player().getQuest(id));
  EXPECT_TRUE(game->player().getQuest(id)->IsDone()) << "the player has reached that level already";
  EXPECT_TRUE(game->game().lastSaveSnapshot->getQuest(id));
}

TEST_F(ChangingContentTest, TheShopPointsOutWhatAnUpdateBrings) {
  constexpr std::int32_t arch = 408, itsVersion = 18000;
  const auto news = [&]() -> auto& { return game->game().local->playerOptions.newEntities; };
  EXPECT_TRUE(news().empty());
  restart(itsVersion);
  EXPECT_TRUE(contains(news(), game->catalogue().getItemByID(arch)));
  EXPECT_FALSE(contains(news(), game->catalogue().getItemByID(decoration))) << "it was there before";
}

TEST_F(ChangingContentTest, NewOffersReachWhoPlaysWithoutAServer) {
  const auto offer = std::make_shared<Offer>();
  offer->databaseId = 99;
  game->data->Coupons = std::make_shared<CouponList>(*game->data->Coupons);
  game->data->Coupons->addCoupon(offer);
  restart();
  EXPECT_TRUE(game->game().couponList->coupons.contains(99));
}

TEST_F(ChangingContentTest, NewLandComesWithItsThings) {
  for (const std::int32_t island : {homeIsland, otherIsland}) {
    IslandStatic& definition = *game->data->Islands.FindByDatabaseID(island)->IslandInfo;
    const auto grid = GridStatic::Create(-1, definition.grids.at(0)->toJson());
    grid->gridId = 9;
    grid->initialEntities = {{0, 0, game->catalogue().getItemByID(decoration)}};
    definition.addGrid(grid);
  }
  restart();
  game->frame();
  game->frame();
  for (const std::int32_t island : {homeIsland, otherIsland}) {
    const auto* things = game->player().getGridItems(island, 9);
    EXPECT_TRUE(things && things->size() == 1) << island;
  }
}

struct SaveFilesTest : ServedTest, ServedGame {};

TEST_F(SaveFilesTest, WhoSignsInNextFindsNothingOfThisPlayer) {
  startPlaying();
  login->OnLoginSuccess({"player2", "secret"}, true);
  play<GainCommand>(coins, 5);
  GameServerState::Initialize();
  EXPECT_FALSE(std::filesystem::exists(savedPlayer().parent_path() / "player2"));
}

// Somebody may play for hours on the way, and the same batch is sent all the time.
TEST_F(SaveFilesTest, AServerOutOfReachFillsNoDisk) {
  startPlaying();
  server.respond([](const ServerRequest&) { return ServerAnswer{"", 500}; });
  play<GainCommand>(coins, 5);
  game().sender->internalForceCommandsNow();
  settle();
  const auto size = [] {
    std::uintmax_t sum = 0;
    for (const auto& entry : std::filesystem::directory_iterator(savedPlayer())) {
      if (entry.path().extension() == ".log") sum += entry.file_size();
    }
    return sum;
  };
  game().saves->finish();
  const std::uintmax_t before = size();
  const std::size_t sent = server.batches().size();
  wait(30);
  EXPECT_GT(server.batches().size(), sent + 2);
  EXPECT_EQ(size(), before);
}

TEST_F(SaveFilesTest, KeepsTheOffersThatCommandsWereGivenWith) {
  startPlaying();
  game().saves->finish();
  ResponseCouponData offers;
  offers.couponList = std::make_shared<CouponList>(0, game().couponList->toJson());
  offers.couponList->couponsVersionId = 77;
  handleServerResponse(game(), "[" + offers.toJson().ToString() + "]");
  game().saves->finish();
  restart();
  EXPECT_EQ(game().couponList->couponsVersionId, 77);
}

TEST_F(SaveFilesTest, TheCatalogueCanBeKeptBesideThem) {
  startPlaying();
  game().saves->finish();
  EXPECT_EQ(game().saves->getSaveStates(), std::vector<std::string>{lastAccountFile});
  const auto catalogue = game().staticData;
  const auto monsters = [](const GameStaticState& of) {
    return JsonSerializer::Encode(of.toJson().get("monsters"));
  };
  game().saveStaticData();
  game().loadStaticData();
  EXPECT_NE(game().staticData, catalogue);
  EXPECT_EQ(monsters(*game().staticData), monsters(*catalogue));
}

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
  while (GameServerState::isGameResetting()) frame();
  EXPECT_EQ(notices->texts, std::vector<std::string>{"GAME_SERVER_ACCOUNT_DELETED"});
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
