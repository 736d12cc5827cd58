#include "tools/practice_server/practice_server.h"

#include <signal.h>
#include <sys/mman.h>
#include <sys/wait.h>

#include <fstream>
#include <random>
#include <regex>

#include "client/served_game.h"
#include "commands/quests/collecting.h"
#include "commands/quests/daily.h"
#include "commands/quests/progress.h"
#include "model/player/island.h"
#include "model/rules/replies/auth_request.h"
#include "model/rules/roles.h"
#include "tools/practice_server/practice_web.h"
#include "tools/practice_server/random_commands.h"

namespace quav {
namespace {

// A player without the time of play, which starts anew with each program.
std::string textOf(const std::shared_ptr<PlayerState>& player) {
  player->activeTime = 0;
  player->sessionStart = GameServerState::Instance().internalNow();
  static const std::regex readBack(R"re("favorite_lockout":\{\}, )re");
  return std::regex_replace(player->toJson().ToString(), readBack, "");
}

// One time for several programs.
class SharedClock final : public Clock {
 public:
  SharedClock()
      : millis_(static_cast<std::atomic<std::int64_t>*>(
            mmap(nullptr, sizeof(std::int64_t), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0))) {
    *millis_ = ContentGame::start;
  }
  std::int64_t calendarMillis() const override { return *millis_; }
  std::int64_t bootMillis() const override { return *millis_ - ContentGame::start; }
  void advance(std::int64_t millis) const { *millis_ += millis; }

 private:
  std::atomic<std::int64_t>* millis_;
};

// A practice server in a program of its own, which knows the commands of the tests.
class ServerProgram {
 public:
  explicit ServerProgram(const Clock& clock) {
    int ends[2];
    if (pipe(ends) != 0) throw Error("no pipe");
    child_ = fork();
    if (child_ == 0) serve(clock, ends[1]);
    close(ends[1]);
    char text[100];
    const ssize_t size = read(ends[0], text, sizeof text);
    close(ends[0]);
    address_.assign(text, static_cast<std::size_t>(std::max<ssize_t>(size, 0)));
  }
  ~ServerProgram() {
    kill(child_, SIGKILL);
    waitpid(child_, nullptr, 0);
    std::filesystem::remove_all(folder_);
  }
  const std::string& address() const { return address_; }

 private:
  [[noreturn]] void serve(const Clock& clock, int ready) const {
    GameServerState::disableServer = true;
    PlayedGame game;
    game.game().setClock(clock);
    PracticeServer server(folder_);
    const Tracked listener;
    Log::onLog().subscribe(&listener, [](const LogRecord& record) {
      if (record.kind != LogKind::log)
        std::ofstream(TestFolder::path / "refused", std::ios::app) << record.text << '\n';
    });
    Log::setPrinted(false);
    const PracticeWeb web(game.engine, server, 0);
    if (write(ready, web.address().data(), web.address().size()) < 0) std::abort();
    for (;;) {
      game.engine.frame(0.001);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }

  // Not in the client's: a client that starts clears its own folder of what was never finished.
  const std::filesystem::path folder_ = TestFolder::path.native() + "_server";
  pid_t child_ = 0;
  std::string address_;
};

// Somebody who plays without thinking, on a device that is switched off at any moment.
struct RandomPlayer : ServedGame {
  RandomPlayer(const SharedClock& time, const std::string& address, unsigned seed)
      : time(time), random(seed) {
    this->address = address;
    restart();
    game().setClock(time);
  }
  int pick(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }

  void pass(std::int64_t millis) {
    time.advance(millis);
    settle();
  }
  void agree() {
    for (int i = 0; i < 200 && (!game().ready() || game().outstandingCommands() > 0); ++i) {
      game().sender->internalForceCommandsNow();
      pass(5000);
    }
    EXPECT_TRUE(game().ready());
  }
  void sync() {
    game().playerSync->forcePlayerSync();
    while (game().playerSync->needPlayerSync) pass(5000);
  }
  // Between the player whom the screens show and the server's.
  std::string differenceFromServer() {
    agree();
    const std::string client = textOf(game().activePlayer);
    sync();
    return quav::difference(textOf(game().lastSaveSnapshot), client);
  }
  void ask(const std::string& path) {
    const HttpCall call = engine.http().send(address + path);
    while (!call.isAnswered()) engine.frame(0.001);
  }

  // Where the snapshot with all that came after it is not the player whom the screens show.
  std::string mismatch() {
    return difference(textOf(game().expectedPlayer()->deepCopy()), textOf(game().activePlayer->deepCopy()));
  }

  // As their menu does it. Now and then one is reached, and collected before the server has answered.
  void workOnDailyGoals() {
    const auto goals = game().getQuestManager().getDailyQuests(player());
    for (const QuestPtr& goal : goals) {
      const std::int32_t id = goal->getDatabaseID();
      if (pick(3) == 0) {
        play<ReachCommand>(id);
        game().sender->internalForceCommandsNow();
        frame();
      }
      for (const bool isLate : {true, false}) {
        const auto code = isLate ? game().tryCommand(game().command<GameQuestExpire>(id))
                                 : game().tryCommand(game().command<GameQuestCollect>(id));
        if (code == ValidationCode::SUCCESS) game().tryCommand(game().command<GameRequestQuests>(false));
      }
    }
    game().tryCommand(game().command<GameRequestQuests>(false));
  }

  // Whatever a command gives or takes of this goes into a book. Nothing else may change it.
  static std::int32_t booked() { return SpinnerStepID(); }

  void act() {
    static constexpr std::array kinds{monsterKind, castle, 99999};
    switch (pick(12)) {
      case 0:
      case 1:
      case 2: {
        const int gain = 1 + pick(9);
        play<GainCommand>(booked(), gain);
        break;
      }
      case 3:
        play<GainCommand>(pick(2) ? xp : mango, pick(60));
        break;
      case 4:
        game().tryCommand(game().command<BuildCommand>(kinds[pick(3)], pick(40), pick(40)));
        break;
      case 5:
        game().tryCommand(game().command<FeedCommand>(pick(40)));
        break;
      case 6:
        game().tryCommand(game().command<StoreCommand>(pick(40)));  // throws when there is no such monster
        break;
      case 7:
        pass(pick(pick(2) ? 20'000 : 10'000'000));
        break;
      case 8:
        workOnDailyGoals();
        break;
      default: {
        RandomCommands commands(random);
        for (int i = 0; i < 100 && game().tryCommand(commands.next()) != ValidationCode::SUCCESS; ++i) {
        }
        break;
      }
    }
  }

  const SharedClock& time;
  std::mt19937 random;
};

struct PracticeServerTest : ServedTest {
  // Plays on a new program; what it finds wrong stands in the answer.
  template <class Play>
  std::string inProgram(Play play) {
    const std::filesystem::path report = TestFolder::path / "report";
    std::filesystem::create_directories(TestFolder::path);
    std::ofstream(report) << "";
    const pid_t child = fork();
    if (child == 0) {
      std::string found;
      try {
        found = play();
      } catch (const std::exception& failure) {
        found = failure.what();
      }
      std::ofstream(report) << found;
      raise(SIGKILL);
    }
    waitpid(child, nullptr, 0);
    std::ifstream file(report);
    return {std::istreambuf_iterator<char>(file), {}};
  }

  static std::string refused() {
    std::ifstream file(TestFolder::path / "refused");
    return {std::istreambuf_iterator<char>(file), {}};
  }
  std::int64_t booked() const {
    std::ifstream book(TestFolder::path / "book");
    std::int64_t sum = 0;
    for (int gain; book >> gain;) sum += gain;
    return sum;
  }

  void playFor(int rounds, const std::vector<const char*>& mischief) {
    const SharedClock time;
    const ServerProgram server(time);
    for (int round = 0; round < rounds; ++round) {
      const std::string failure = inProgram([&]() -> std::string {
        RandomPlayer player(time, server.address(), static_cast<unsigned>(round));
        std::ofstream book(TestFolder::path / "book", std::ios::app);
        if (round == 0) player.agree();
        if (round == 0) player.play<GainCommand>(xp, 5000);  // enough for goals of the day
        if (const std::string found = player.mismatch(); !found.empty()) return found;
        for (int i = 0, count = 50 + player.pick(150); i < count; ++i) {
          const std::int64_t before = player.count(player.booked());
          try {
            player.act();
          } catch (const Error&) {  // a command that may run, but cannot
            player.frame();
          }
          book << player.count(player.booked()) - before << std::endl;
          if (!mischief.empty() && player.pick(20) == 0) {
            player.ask(std::string("practice/") + mischief[player.pick(std::ssize(mischief))]);
          }
          if (player.pick(10) == 0) player.game().sender->internalForceCommandsNow();
          player.frame();
        }
        return "";
      });
      ASSERT_EQ(failure, "") << "round " << round;
    }
    const std::string difference = inProgram([&]() -> std::string {
      RandomPlayer player(time, server.address(), 0);
      player.workOnDailyGoals();
      player.agree();
      const auto before = player.game().activePlayer;
      const std::string client = textOf(before);
      const auto goals = player.game().getQuestManager().getDailyQuests(*before);
      std::ofstream(TestFolder::path / "owned")
          << player.count(player.booked()) << ' ' << std::ranges::count_if(goals, [&](const QuestPtr& goal) {
               return !goal->timer.hasExpired(player.game().getTime());
             });
      const std::string snapshot = textOf(player.game().lastSaveSnapshot);
      if (const std::string found = quav::difference(snapshot, client); !found.empty())
        return "snapshot: " + found;
      player.ask("practice/forget");  // some mischief may still wait for a request anyway
      player.sync();
      // The sync took a session of its own.
      const PlayerInfo& synced = player.game().lastSaveSnapshot->info;
      before->info.loadedSessionIndex = synced.loadedSessionIndex;
      before->info.loadedSequenceIndex = synced.loadedSequenceIndex;
      return quav::difference(textOf(player.game().lastSaveSnapshot), textOf(before));
    });
    EXPECT_EQ(difference, "");
  }
};

// A monster that is read back looks around for what it likes, and earns more near that. Here one is new when
// the program ends, before another frame, and then new land comes with something for an older one.
TEST_F(PracticeServerTest, KnowsWhatMonstersLikeOfWhatIsNew) {
  const SharedClock time;
  const ServerProgram server(time);
  std::string difference = inProgram([&]() -> std::string {
    RandomPlayer player(time, server.address(), 0);
    player.agree();
    for (std::int32_t x = 0; x < 20; ++x) {
      const auto place = player.game().command<BuildCommand>(monsterKind, std::int32_t{x}, 6);
      if (player.game().tryCommand(place) == ValidationCode::SUCCESS) return "";
    }
    return "there is no room";
  });
  EXPECT_EQ(difference, "");
  for (const int hours : {0, 3}) {
    difference = inProgram([&]() -> std::string {
      RandomPlayer player(time, server.address(), 0);
      player.agree();
      if (hours == 0) player.play<GainCommand>(xp, 5000);
      player.pass(hours * 3'600'000);
      for (const WorldEntityPtr& entity : player.player().getInstanceItems()) {
        player.game().tryCommand(player.game().command<GameEntityCollect>(entity->instanceId));
      }
      return player.differenceFromServer();
    });
    EXPECT_EQ(difference, "");
  }
}

// An update may repair something, for which client and server draw alike.
TEST_F(PracticeServerTest, ComesUpToDateWithItsClient) {
  const SharedClock time;
  const ServerProgram server(time);
  for (const int version : {17831, 17832}) {
    const std::string difference = inProgram([&]() -> std::string {
      RandomPlayer player(time, server.address(), 0);
      player.agree();
      if (version == 17831) player.play<SettleCommand>(otherIsland);  // whose castle has no order yet
      player.agree();
      player.restart(version);
      player.game().setClock(time);
      player.play<FeedCommand>(player.player().findEntity(homeIsland, monsterKind)->instanceId);
      return player.differenceFromServer();
    });
    EXPECT_EQ(difference, "") << version;
  }
}

// A batch waits on one device while another one sends the next.
TEST_F(PracticeServerTest, TakesNoBatchForThatOfAnotherDevice) {
  const SharedClock time;
  const ServerProgram server(time);
  const std::filesystem::path saves = TestFolder::path / "saves", tablet = TestFolder::path / "tablet";
  std::string difference = inProgram([&]() -> std::string {
    RandomPlayer player(time, server.address(), 0);
    player.agree();
    overrideServerAddress("http://127.0.0.1:1/");
    player.play<GainCommand>(mango, 1);
    player.game().sender->internalForceCommandsNow();
    player.pass(0);
    return player.game().lastSavedQueue ? "" : "nothing waits";
  });
  EXPECT_EQ(difference, "");
  std::filesystem::rename(saves, tablet);
  difference = inProgram([&]() -> std::string {
    RandomPlayer player(time, server.address(), 0);
    player.startPlaying();
    player.play<GainCommand>(mango, 20);
    player.game().sender->internalForceCommandsNow();
    player.pass(0);
    return player.game().outstandingCommands() == 0 ? "" : "it takes more than one";
  });
  EXPECT_EQ(difference, "");
  std::filesystem::remove_all(saves);
  std::filesystem::rename(tablet, saves);
  difference = inProgram([&]() -> std::string {
    RandomPlayer player(time, server.address(), 0);
    return player.differenceFromServer();
  });
  EXPECT_EQ(difference, "");
}

// A tablet asks for its player while somebody plays on a phone. It must not take the phone's session for its
// own, or the phone's last batch would pass for the one that the tablet still has to send.
TEST_F(PracticeServerTest, HearsBothOfTwoDevicesAtOnce) {
  const SharedClock time;
  const ServerProgram server(time);
  const std::string difference = inProgram([&]() -> std::string {
    RandomPlayer player(time, server.address(), 0);
    player.agree();
    const auto phone = [&](const char* path, const std::string& data) {
      HttpRequest request = HttpRequest::form(server.address() + path, {{"data", data}});
      request.headers.emplace_back("Bearer", "secret");
      const HttpCall call = player.engine.http().send(request);
      while (!call.isAnswered()) player.engine.frame(0.001);
      return call.answer().body;
    };
    AuthRequest login;
    login.requestId = AuthRequest::AUTH_LOGIN;
    const std::string answer = phone("quav2auth", login.toJson().ToString());
    std::smatch id;
    std::regex_search(answer, id, std::regex(R"re("id":\s*"(\w+)")re"));
    player.sync();
    phone("quav2rh",
          fmt::format(R"([{{"request":"submitCommand","data":{{"session":"{}","seq":1,"commands":[]}}}}])",
                      id[1].str()));
    player.play<GainCommand>(mango, 20);
    return player.differenceFromServer();
  });
  EXPECT_EQ(difference, "");
}

// Its folder was cleared, or it is another one.
TEST_F(PracticeServerTest, TakesAStrangerWhoseBatchStillWaits) {
  const SharedClock time;
  for (const char* which : {"the first server", "another server"}) {
    const ServerProgram server(time);
    const std::string failure = inProgram([&]() -> std::string {
      RandomPlayer player(time, server.address(), 0);
      player.agree();
      if (!player.game().ready()) return "the server has ended";
      overrideServerAddress("http://127.0.0.1:1/");
      player.play<GainCommand>(mango, 1);
      player.game().sender->internalForceCommandsNow();
      player.pass(0);
      return player.game().lastSavedQueue ? "" : "nothing waits";
    });
    EXPECT_EQ(failure, "") << which;
  }
}

TEST_F(PracticeServerTest, EndsWhileSomebodyWaitsForAnAnswer) {
  PlayedGame game;
  PracticeServer server(TestFolder::path);
  std::optional<PracticeWeb> web(std::in_place, game.engine, server, 0);
  const HttpCall call =
      game.engine.http().send(HttpRequest::form(web->address() + "quav2auth", {{"data", "{}"}}));
  std::this_thread::sleep_for(std::chrono::milliseconds(100));
  web.reset();
  while (!call.isAnswered()) game.engine.frame(0.001);
  EXPECT_EQ(call.answer().body, "");
}

TEST_F(PracticeServerTest, LosesNothingAndPaysNothingTwice) {
  playFor(8, {"cut", "twice", "coupons"});
  std::int64_t owned = 0, goals = 0;
  std::ifstream(TestFolder::path / "owned") >> owned >> goals;
  EXPECT_EQ(owned, booked());
  EXPECT_GT(goals, 0) << "those of a day have run out when they come";
  EXPECT_EQ(refused(), "") << "the client allowed what the server does not";
}

TEST_F(PracticeServerTest, AgreesWithItsClientWhateverHappens) {
  playFor(8, {"cut", "twice", "coupons", "reject", "forget", "catalogue", "mail"});
}

}  // namespace
}  // namespace quav
