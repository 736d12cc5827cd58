#include "client/sign_in/vyk_auth.h"

#include "client/accounts/account_info.h"
#include "client/accounts/gc_manager.h"
#include "client/accounts/old_auth_requests.h"
#include "client/accounts/old_vyk_auth.h"
#include "client/server/connection_status.h"
#include "client/sign_in/connection_status_relay.h"
#include "client/sign_in/gp_manager.h"
#include "engine/platform/game_services.h"
#include "engine/platform/login_overlay.h"
#include "engine/platform/platform.h"
#include "engine/ui/event_camera.h"
#include "foundation/files/secure_storage.h"
#include "foundation/files/vfs.h"
#include "foundation/foundation_test.h"
#include "model/ports/metrics_port.h"

namespace quav {
namespace {

class SignInTest : public FoundationTest {
 public:
  VykAuth& auth() { return *VykAuth::Instance(); }
  LoginOverlay& overlay() { return engine->platform().loginOverlay(); }
  ~SignInTest() override { LoginPort::install(nullptr); }
};

TEST_F(SignInTest, AnAnonymousAccountStaysOnThisDevice) {
  VykAuth::install();
  auth().login();
  EXPECT_FALSE(auth().IsLoggedIn());
  frames(3);
  ASSERT_TRUE(auth().IsLoggedIn());
  EXPECT_EQ(auth().Type, LoginType::anon);
  const LoginInformation first = LoginPort::current().login();
  EXPECT_FALSE(LoginPort::current().IsChild());
  auth().Plugin->SetUserGameDatas({{"7", {{"Level", "3", true}}}, {"8", {}}});
  EXPECT_EQ(overlay().users(), R"({"users":[{"userGameId":"7", "gameData":[{"name":"Level", "value":"3", )"
                               R"("canDisplay":true}]}, {"userGameId":"8", "gameData":[]}]})");

  restart();
  EXPECT_TRUE(auth().hasSaveData());
  auth().silentLogin();
  frames(3);
  EXPECT_EQ(auth().UserGameId, first.userGameId);
  EXPECT_EQ(auth().Token, first.token);

  overlay().answers.next({"OnError", "4,offline"});
  auth().login();
  frames(3);
  EXPECT_FALSE(auth().IsLoggedIn());
}

TEST_F(SignInTest, WhatLiesBehindTheOverlayGetsItsSwitchesBack) {
  EventCamera& camera = engine->scene().create("eye").add<EventCamera>();
  camera.useKeyboard = false;
  overlay().answers.next({"OnLoginCancel"}, {.delay = 5});
  auth().login();
  auth().login();
  auth().silentLogin();
  EXPECT_FALSE(camera.useMouse || camera.useTouch || camera.useKeyboard || camera.useController);
  frames(60);
  EXPECT_TRUE(camera.useMouse && camera.useTouch && camera.useController);
  EXPECT_FALSE(camera.useKeyboard);
}

TEST_F(SignInTest, OnlyWholeMessagesAreEvents) {
  AuthClientPlugin& plugin = *auth().Plugin;
  std::vector<std::string> heard;
  Tracked listener;
  plugin.OnLoginSuccess.subscribe(&listener, [&](const AuthClientLoginData& login) {
    heard.push_back(fmt::format("{} {} {} {} {}{}{}", login.token, login.userGameId, login.username,
                                login.type, login.isBindable, login.userChanged, login.isNewAccount));
  });
  plugin.OnLoginError.subscribe(&listener,
                                [&](AuthClientPlugin::AuthClientError error, const std::string& text) {
                                  heard.push_back(fmt::format("{} {}", static_cast<int>(error), text));
                                });
  for (const auto& [message, text] : {std::pair("OnLogin", "hunter2,7,Ada,gp,True,false,FALSE"),
                                      {"OnLogin", "hunter2,7,Ada,gp,True,false"},
                                      {"OnLogin", "hunter2,7,Ada,gp,True,false,perhaps"},
                                      {"OnError", "4,offline,more"},
                                      {"OnError", "99,"},
                                      {"OnError", "x,y"}}) {
    plugin.object().send(message, std::string(text));
  }
  EXPECT_EQ(heard, (std::vector<std::string>{"hunter2 7 Ada gp truefalsefalse", "4 offline", "0 "}));
  for (const std::string& line : log) EXPECT_EQ(line.find("hunter2"), line.npos) << line;
}

TEST_F(SignInTest, SecretsOfOldAccountsAreInTheSecureStoreAlone) {
  OldVykAuth empty;
  empty.initialize("fresh");
  EXPECT_EQ(empty.convertDataToAuthClientFormat(),
            R"({"logins":[], "accounts":[], "lastLoginId":0, "autoLogin":false, "lastEmail":"", )"
            R"("lastEmailPassword":""})");

  VFS::SaveStringToFile("accounts", "", "account", R"({"loginMethods": [
    {"id": 0, "type": "EMAIL", "username": "ada", "password": "hunter2"}],
    "userGameIds": [{"userGameId": "u7", "token": "hunter3", "loginIds": [0]}], "selectedLoginMethod": 0,
    "lastUsedEmail": 5})");
  OldVykAuth().initialize("dev1");
  const std::string file = VFS::LoadStringFromFile("accounts", "", "account").value();
  EXPECT_EQ(file.find("hunter"), file.npos) << file;
  OldVykAuth again;
  again.initialize("dev1");
  EXPECT_EQ(again.loginMethods.at(0).password, "hunter2");
  EXPECT_EQ(again.userGameIds.at(0).token, "hunter3");
  EXPECT_EQ(again.getUserGameInfo(*again.getSelectedLoginMethod())->userGameId, "u7");
  again.setSelectedLoginMethod(nullptr);
  EXPECT_EQ(again.getSelectedLoginMethod(), nullptr);
  again.setSelectedLoginMethod(&again.loginMethods.at(0));
  EXPECT_EQ(again.lastUsedEmail, "ada");

  // The secure store refuses for a while: what it holds must still be there afterwards.
  const auto secrets = SecureStorage::getProperties("dev1_account").value();
  std::filesystem::path secret;
  for (const auto& entry : std::filesystem::directory_iterator(folder / "data/secure")) {
    const auto bytes = readFile(entry.path());
    const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    if (text.find("hunter") != text.npos) secret = entry.path();
  }
  const auto kept = readFile(secret);
  writeFile(secret, bytesOf("rubbish"));
  OldVykAuth().initialize("dev1");
  EXPECT_EQ(readFile(secret), bytesOf("rubbish"));
  writeFile(secret, kept);
  // A damaged file beside it takes nothing either.
  VFS::SaveStringToFile("accounts", "", "account", R"({"loginMethods": [], "userGameIds": 5})");
  OldVykAuth().initialize("dev1");
  EXPECT_EQ(SecureStorage::getProperties("dev1_account").value().at("account"), secrets.at("account"));
}

TEST_F(SignInTest, AccountsOfStillOlderVersionsAreTakenOver) {
  VFS::SaveStringToFile("save", "playerState", accountInfoFile, R"({"currentUserGameId": "u8", "accounts": [
    {"user_game_id": "u7", "token": "t7", "logins": [{"username": "ada", "type": "anon"}]},
    {"user_game_id": "u8", "last_login": {"type": "email"}, "logins": [
      {"username": "ada", "type": "anon"}, {"username": "a@b.c", "type": "email"}]}]})");
  OldVykAuth adopted;
  adopted.initialize("older");
  ASSERT_EQ(adopted.loginMethods.size(), 3u);
  EXPECT_EQ(adopted.getSelectedLoginMethod()->username, "a@b.c");
  EXPECT_EQ(adopted.userGameIds.at(0).token, "t7");

  EXPECT_EQ(adopted.getSelectedUserGameID(), "u8");
  EXPECT_EQ(adopted.getUserGameIds(), (std::vector<std::string>{"u7", "u8"}));
  const LoginMethod method = adopted.GetLoginMethod(LoginTypeEnum::EMAIL, "a@b.c").value();
  EXPECT_EQ(adopted.getLoginMethodInfo(method), adopted.getEmailLogin("a@b.c"));
  EXPECT_EQ(adopted.getUserGameInfo(method)->userGameId, "u8");
  EXPECT_EQ(adopted.getUserGameIds(method).size(), 1u);
  EXPECT_EQ(adopted.getLoginMethodInfos("u8").at(1).username, "a@b.c");
  EXPECT_TRUE(adopted.getLoginMethodInfos("u9").empty());
  EXPECT_EQ(adopted.GetLoginMethod(*adopted.getAnonymousLogin())->playerId, "ada");
  EXPECT_FALSE(adopted.GetLoginMethod(LoginTypeEnum::UNKNOWN));
  EXPECT_FALSE(adopted.hasLoginMethod(LoginTypeEnum::AMAZON));
  EXPECT_TRUE(adopted.needDeviceInfoUpdate("ada", LoginTypeEnum::ANONYMOUS));
  adopted.userGameIds.at(0).deviceInfo = OldVykAuth::getCurrentDeviceInfo();
  EXPECT_FALSE(adopted.needDeviceInfoUpdate("ada", LoginTypeEnum::ANONYMOUS));
}

TEST_F(SignInTest, TheFormerServiceIsAskedAndUnderstood) {
  using Auth = OldAuthRequests;
  EXPECT_EQ(Auth::GenerateURLWithParams("https://a/b", false, {{"k y", "1&2"}, {"z", ""}}),
            "https://a/b?k%20y=1%262&z=");
  const std::string whole = Auth::GenerateURLWithParams("a", true, {{"lang", "xx"}, {"more", "1"}});
  EXPECT_TRUE(whole.starts_with("a?device_id=")) << whole;
  EXPECT_TRUE(whole.ends_with("&lang=xx&gpg_version=2&more=1")) << whole;

  const struct {
    HttpAnswer answer;
    int error;  // 0 for a good answer
    const char* message;
  } cases[]{{{.status = 200, .body = R"({"ok": true})"}, 0, ""},
            {{.status = 200, .body = R"({"ok": false, "error": 9, "message": "no"})"}, 9, "no"},
            {{.status = 200, .body = R"({"error": 28})"}, 999, ""},
            {{.status = 200, .body = R"({"ok": "true", "error": "x", "message": 5})"}, 999, ""},
            {{.status = 200, .body = "[]"}, 999, "Unknown error"},
            {{.status = 200}, 500, ""},
            {{.status = 403, .body = R"({"ok": true})"}, 500, ""},
            {{}, 500, ""}};
  for (const auto& [answer, error, message] : cases) {
    Auth::AuthResponse told;
    const auto data = Auth::handleError(Auth::RequestType::TOKEN, answer, [&](const auto& it) { told = it; });
    EXPECT_EQ(data.has_value(), error == 0) << answer.body;
    EXPECT_EQ(static_cast<int>(told.error), error) << answer.body;
    EXPECT_EQ(told.errorMessage, message) << answer.body;
  }

  EXPECT_EQ(Auth::ConcatSignature("G:1", "b", 258, "AP8="),
            bytesOf(std::string_view("G:1b\0\0\0\0\0\0\1\2\0\xFF", 14)));
  EXPECT_EQ(Auth::GetGameCenterPassword("b", {"A+8=", "/w==", "https://k", 1}),
            R"({"bid":"b", "salt":"A%2B8%3D", "sig":"%2Fw%3D%3D", "ts":"AAAAAAAAAAE=", )"
            R"("pkurl":"https%3A%2F%2Fk"})");
}

TEST_F(SignInTest, AccountsThatGotLostAreReported) {
  struct Recorded : MetricsPort {
    void LogEvent(const std::string& name, const std::map<std::string, std::string>& data) override {
      losses.push_back(name);
      for (const auto& [key, value] : data) losses.back() += " " + value;
    }
    std::vector<std::string> losses;
  };
  const auto metrics = std::make_shared<Recorded>();
  MetricsPort::install(metrics);
  OldVykAuth().initialize("fresh");
  const std::string noList = "file_load_fail playerState:accountInfo.txt";
  EXPECT_EQ(metrics->losses, std::vector{noList});
  VFS::DeleteFile("accounts:account");
  for (const char* set : {"lost_account", accountInfoSet})
    SecureStorage::setProperties(set, {{"other", "x"}});
  OldVykAuth lost;
  lost.SendMetricEvent = [&](const auto& name, const auto& data) { metrics->LogEvent(name, data); };
  lost.initialize("lost");
  EXPECT_EQ(metrics->losses,
            (std::vector<std::string>{noList, "file_load_fail account", "account_info_fail lost_account new",
                                      noList, "account_info_fail accountInfo old"}));
  MetricsPort::install(nullptr);
}

TEST_F(SignInTest, WhoHasSignedInToTheDevicesGamesIsSignedInAgain) {
  GameServices& services = engine->platform().gameServices();
  services.signIns.next({false, "not now"});
  GPManager::Instance()->touch();
  frames(20);
  EXPECT_EQ(VFS::LoadStringFromFile("save", "gpg", "save.json"), std::nullopt) << "not in the first seconds";
  frames(15);
  EXPECT_FALSE(GPManager::Instance()->IsAuthenticated());
  const auto saved = VFS::LoadStringFromFile("save", "gpg", "save.json");
  EXPECT_EQ(saved, R"({"initialized":true, "gpgId":""})");

  restart();
  GPManager::Instance()->touch();
  frames(40);
  EXPECT_FALSE(GPManager::Instance()->IsAuthenticated()) << "the player did not want to";
  GPManager::Instance()->ReportAchievement("first", 1);
  GPManager::Instance()->authenticate();
  frames(3);
  EXPECT_TRUE(GPManager::Instance()->IsAuthenticated());
  GPManager::Instance()->ReportAchievement("second", 0.99);
  GPManager::Instance()->ReportAchievement("third", 1);
  EXPECT_EQ(engine->platform().gameServices().achievements(),
            (std::map<std::string, double>{{"third", 100}}));

  restart();
  GPManager::Instance()->touch();
  frames(40);
  EXPECT_TRUE(GPManager::Instance()->IsAuthenticated());
}

TEST_F(SignInTest, OnlyWhoIsSignedInToTheDevicesGamesHasANameAndACode) {
  GPManager& games = *GPManager::Instance();
  const auto known = [&] { return games.playerName() + games.playerIdentifier() + games.getAuthToken(); };
  engine->platform().gameServices().serverCodes.next(" 4711");
  games.requestAuthCredentials();
  frames(3);
  EXPECT_TRUE(games.hasAuthCredentials());
  EXPECT_EQ(known(), "");
  games.attemptSilentAuthentication();
  EXPECT_FALSE(games.hasReceivedResponse());
  frames(3);
  EXPECT_TRUE(games.hasReceivedResponse());
  EXPECT_EQ(known(), "Playerlocal 4711");
}

TEST_F(SignInTest, TheOtherPlatformsPlayerIsNewOnce) {
  Tracked listener;
  int changes = 0;
  GCManager::AuthChange().subscribe(&listener, [&] { ++changes; });
  for (int i = 0; i < 2; ++i) GCManager::playerLoggedOut();
  GCManager::setRecievedGameCenterAuthResponse(true);
  EXPECT_EQ(changes, 1);
  for (int i = 0; i < 2; ++i) engine->scene().create("games").add<GCManager>();
  frames(1);
  EXPECT_EQ(engine->scene().all<GCManager>().size(), 1u);
}

TEST_F(SignInTest, TheLinkIsGoodUntilNobodyAnswers) {
  using Status = ConnectionStatusRelay::Status;
  const struct {
    std::int32_t retryCount, loginAttempts;
    bool isAnswered;
    Status expected;
  } cases[]{{0, 1, false, Status::GOOD},  {1, 1, false, Status::WARNING}, {4, 9, false, Status::WARNING},
            {5, 0, false, Status::ERROR}, {-1, 1, true, Status::GOOD},    {-1, 2, true, Status::ERROR}};
  for (const auto& [retryCount, loginAttempts, isAnswered, expected] : cases) {
    ConnectionStatus connection;
    connection.lastSend = ServerTime(2'000'000);
    connection.lastResponse = ServerTime(isAnswered ? 3'000'000 : 1'000'000);
    connection.retryCount = retryCount;
    connection.loginAttempts = loginAttempts;
    EXPECT_EQ(ConnectionStatusRelay::statusOf(connection, ServerTime(4'000'000)), expected) << retryCount;
  }
}

}  // namespace
}  // namespace quav
