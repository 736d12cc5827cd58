#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "base/log.h"
#include "client/saves/save_files.h"
#include "client/scripted_server.h"
#include "client/server/command_sender.h"
#include "client/server/connection_status.h"
#include "client/server/player_sync.h"
#include "client/server/server_addresses.h"
#include "client/server/server_session.h"
#include "model/game/played_game.h"
#include "model/ports/interface_port.h"
#include "model/ports/login_port.h"

namespace quav {

// A folder for the files of a test.
struct TestFolder {
  static inline const std::filesystem::path path =
      std::filesystem::temp_directory_path() / ("quav_client_test_" + std::to_string(getpid()));
  static void clear() { std::filesystem::remove_all(path); }
};

struct SignedIn : LoginPort {
  LoginInformation login() const override { return who; }
  void silentLogin() override { OnLoginSuccess(who, false); }
  LoginInformation who{"player1", "secret"};
};

// What the player is told, who has read it at once.
struct Notices : InterfacePort, Tracked {
  bool DisplayNotification(const std::string& text, const Dismissed&) override {
    texts.push_back(text);
    return false;
  }
  std::vector<std::string> texts;
};

// A player who is signed in, and a server that opens sessions and accepts everything. Goes on with the files
// that are there.
struct ServedGame : TestFolder, PlayedGame {
  ServedGame() : PlayedGame(EngineOptions{.data = path}) {
    Log::setPrinted(false);
    PlayerState& first = player();
    first.info.userId = "user1";
    first.info.userGameId = "player1";
    serverPlayer = first.toJson().ToString();
    LoginPort::install(login);
    InterfacePort::install(notices);
    server.respond([this](const ServerRequest& request) { return usual(request); });
    restart();
  }
  ~ServedGame() {
    LoginPort::install(nullptr);
    InterfacePort::install(nullptr);
    Log::setPrinted(true);
  }

  // The program ends here and starts again, with what it finds on the disk.
  void restart(int staticDataVersion = 17831) {
    const auto coupons = game().couponList;
    GameServerState::Initialize();
    game().setClock(clock);
    game().couponList = coupons;
    registerCommands();
    overrideServerAddress(address.empty() ? server.address() : address);
    game().Init();
    game().AllDataReady(staticDataVersion);
  }

  // --- time
  void frame(std::int64_t millis = 0) {
    clock.advance(millis);
    engine.frame(0.001);
    game().update();
  }
  // One frame, and the answer to what was sent in it.
  void settle() {
    frame();
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (game().sender->isBusy() || game().session->isAsking()) {
      ASSERT_LT(std::chrono::steady_clock::now(), deadline);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      engine.frame(0.001);
    }
  }
  void wait(int seconds) {
    for (int i = 0; i < seconds; ++i) {
      clock.advance(1000);
      settle();
    }
  }
  void startPlaying() {
    for (int i = 0; i < 20 && !game().ready(); ++i) settle();
    ASSERT_TRUE(game().ready());
  }

  // --- the player
  template <class Command, class... Fields>
  static std::shared_ptr<Command> play(const Fields&... fields) {
    const auto made = game().command<Command>(fields...);
    game().commandExecute(made);
    return made;
  }
  static std::string text(const std::shared_ptr<PlayerState>& whom) { return whom->toJson().ToString(); }

  // --- the server
  ServerAnswer usual(const ServerRequest& request) {
    if (request.isAuth()) {
      if (request.auth().getInt("request") == AuthRequest::CHECK_DLC) {
        return {R"([{"type":1002,"address":"","version":17831,"minVersion":1}])"};
      }
      return {fmt::format(
          R"([{{"type":16,"server":"","id":"s{0}","index":{0},"prev_session":0,"prev_sequence":0,)"
          R"("date_created":1,"sync_data":{1}}}])",
          ++sessions, sessions == 1 ? serverPlayer : "null")};
    }
    if (request.name() == "playerSync") {
      return {fmt::format(R"([{{"type":100,"state":{}}}])", serverPlayer)};
    }
    return {accepted(request)};
  }
  static std::string accepted(const ServerRequest& request, const std::string& commands = "") {
    const JsonObject batch = request.data();
    const std::string more = commands.empty()
                                 ? ""
                                 : fmt::format(R"(,"commands":{{"session":"{}","commands":[{}]}})",
                                               batch.getString("session").value_or(""), commands);
    return fmt::format(R"([{{"type":101,"index":{}{}}}])", batch.getInt("seq"), more);
  }

  std::shared_ptr<SignedIn> login = std::make_shared<SignedIn>();
  std::shared_ptr<Notices> notices = std::make_shared<Notices>();
  std::string address;  // of another server than the scripted one
  std::string serverPlayer;
  std::atomic<int> sessions = 0;
  ScriptedServer server;
};

// For tests that start with no files.
struct ServedTest : testing::Test {
  ServedTest() { TestFolder::clear(); }
  ~ServedTest() override { TestFolder::clear(); }
};

}  // namespace quav
