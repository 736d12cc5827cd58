/*
 * Asks the platform's services for things, advances an engine frame by frame and compares what
 * they answer. A request does not answer on the spot: its answer reaches a Receiver or a callback
 * in a later frame, and ServicesTest::frames then hands over the lines heard so far. An outcome
 * queued with next() has to be there before the request it is meant for. Two cases put small shell
 * scripts at the front of PATH to see which arguments the started programs get.
 */
#include <chrono>
#include <cstdlib>
#include <fstream>
#include <thread>

#include "base/clock.h"
#include "engine/engine.h"
#include "engine/platform/ads.h"
#include "engine/platform/dialogs.h"
#include "engine/platform/game_services.h"
#include "engine/platform/links.h"
#include "engine/platform/login_overlay.h"
#include "engine/platform/notifications.h"
#include "engine/platform/platform.h"
#include "engine/platform/support.h"
#include "engine/platform/temporary_folder.h"
#include "engine/scene/scene.h"

namespace quav {
namespace {

using Lines = std::vector<std::string>;

// Hears what the services tell by name.
struct Receiver : Component {
  // The services find a receiver by the name of its object and a handler by the text given here,
  // so a handler has to be listed under exactly the name the service calls.
  static void describe(TypeBuilder<Receiver>& type) {
    type.base<Component>();
    type.operation("adDidLoad", &Receiver::adDidLoad);
    type.operation("adDidFailLoad", &Receiver::adDidFailLoad);
    type.operation("adDidShow", &Receiver::adDidShow);
    type.operation("adRewarded", &Receiver::adRewarded);
    type.operation("adDidDismiss", &Receiver::adDidDismiss);
    type.operation("OnLogin", &Receiver::OnLogin);
    type.operation("OnLoginCancel", &Receiver::OnLoginCancel);
    type.operation("OnError", &Receiver::OnError);
    type.operation("parseAndHandleUrl", &Receiver::parseAndHandleUrl);
  }
  void adDidLoad(std::string text) { told.push_back("load " + text); }
  void adDidFailLoad(std::string text) { told.push_back("fail " + text); }
  void adDidShow(std::string text) { told.push_back("show " + text); }
  void adRewarded(std::string text) { told.push_back("reward " + text); }
  void adDidDismiss(std::string text) { told.push_back("dismiss " + text); }
  void OnLogin(std::string text) { told.push_back("login " + text); }
  void OnLoginCancel(std::string) { told.push_back("cancel"); }
  void OnError(std::string text) { told.push_back("error " + text); }
  void parseAndHandleUrl(std::string text) { told.push_back("link " + text); }

  Lines told;
};

struct ServicesTest : testing::Test {
  // Advances half a second per frame, 1.5 seconds by default, and empties the list, so that each
  // expectation sees only the lines since the one before.
  Lines frames(int count = 3) {
    for (int i = 0; i < count; ++i) engine.frame(0.5);
    return std::exchange(receiver.told, {});
  }

  // Declared before the engine, which keeps working with its address: members are destroyed in
  // reverse order, so the clock outlives it.
  ManualClock clock;
  Engine engine{{.clock = &clock}};
  Platform& platform = engine.platform();
  Receiver& receiver = engine.scene().create("receiver").add<Receiver>();
};

struct Asker : Component {
  void OnFrame() override {
    if (asked == 0) {
      asked = engine().frameNumber();
      engine().platform().gameServices().signIn(
          this, [this](bool, const std::string&) { answered = engine().frameNumber(); });
    }
  }
  long asked = 0, answered = 0;
};

TEST_F(ServicesTest, AnswersInALaterFrameThoughTheGameIsHalted) {
  // The platform's turn in a frame comes after the components': too early for what they ask there.
  engine.setTimeScale(0);
  const Asker& asker = engine.scene().create("asker").add<Asker>();
  frames();
  // Both numbers start at 0, so a request that is never made or never answered fails here as well.
  EXPECT_EQ(asker.answered, asker.asked + 1);
}

TEST_F(ServicesTest, AnswersNobodyWhoIsGone) {
  int answers = 0;
  Dialogs& dialogs = platform.dialogs();
  auto leaving = std::make_unique<Tracked>();
  // Adds 100 instead of 1, so a call for the owner who has left would show as 102 instead of 2.
  dialogs.askText("Name?", "OK", "No", leaving.get(), [&](const auto&) { answers += 100; });
  dialogs.askText("Name?", "OK", "No", nullptr, [&](const auto& text) {
    ++answers;
    EXPECT_EQ(text, std::nullopt);
    throw Error("does not keep the next one from its answer");
  });
  // Set after the first two questions, so it answers only the one below; those before it are left
  // with no text.
  dialogs.texts.next("Ada");
  dialogs.askText("Name?", "OK", "No", nullptr, [&](const auto& text) {
    ++answers;
    EXPECT_EQ(text, "Ada");
  });
  leaving.reset();
  frames();
  EXPECT_EQ(answers, 2);
}

TEST_F(ServicesTest, ShowsAdsThatAreOffered) {
  Ads& ads = platform.ads();
  ads.setReceiver("receiver");
  ads.load("video");
  EXPECT_EQ(frames(), Lines{"fail video&Local&nothing to show"});

  // Frames last 0.5 seconds, so an ad of 1 second opens in the first frame after show() and pays
  // its reward and closes in the second.
  ads.offer("video", {.parameters = {{"reward", "5"}}, .seconds = 1});
  EXPECT_EQ(ads.parameter("video", "reward"), "5");
  ads.load("video");
  EXPECT_FALSE(ads.isLoaded("video"));
  EXPECT_EQ(frames(), Lines{"load video&Local"});
  EXPECT_TRUE(ads.isLoaded("video"));
  ads.show("video");
  EXPECT_EQ(frames(1), Lines{"show video&Local"});
  EXPECT_EQ(frames(1), (Lines{"reward video", "dismiss video&Local"}));

  ads.showings.next(Ads::End::dismissed);
  ads.show("video");
  EXPECT_EQ(frames(), (Lines{"show video&Local", "dismiss video&Local"}));
}

TEST_F(ServicesTest, RemembersWhoSignedIn) {
  LoginOverlay& login = platform.loginOverlay();
  login.setReceiver("receiver");
  login.silentLogin();
  EXPECT_EQ(frames(), Lines{"cancel"});

  login.answers.next({"OnError", "4,offline"});
  login.login();
  EXPECT_EQ(frames(), Lines{"error 4,offline"});
  EXPECT_FALSE(login.hasSavedLogin());

  // The second of the seven fields, 77, comes back from lastLogin() as userGameId; the first,
  // hunter2, must not appear there.
  login.answers.next({"OnLogin", "hunter2,77,Ada,mail,True,False,False"});
  login.login();
  EXPECT_EQ(frames(), Lines{"login hunter2,77,Ada,mail,True,False,False"});
  EXPECT_EQ(login.lastLogin(), R"({"userGameId":"77", "consentAge":18})");

  login.silentLogin();
  EXPECT_EQ(frames().size(), 1u);
  // Logging out and forgetting are two things: the saved login remains, but silentLogin() no
  // longer uses it.
  login.logout();
  EXPECT_TRUE(login.isLoggedOut());
  EXPECT_TRUE(login.hasSavedLogin());
  login.silentLogin();
  EXPECT_EQ(frames(), Lines{"cancel"}) << "who has logged out decides to come back";

  // The anonymous account stays, until it is forgotten.
  login.forgetSavedLogin();
  const auto loggedIn = [&] {
    login.login();
    return frames().at(0);
  };
  const std::string first = loggedIn(), again = loggedIn();
  EXPECT_TRUE(first.ends_with(",Player,anon,False,False,True")) << first;
  // Compares "login " and the 54 characters after it, so the fields at the end may differ between
  // two logins of the same account.
  EXPECT_EQ(again.substr(0, 60), first.substr(0, 60));
  login.forgetSavedLogin();
  EXPECT_NE(loggedIn().substr(0, 60), first.substr(0, 60));
}

TEST_F(ServicesTest, ListsNotificationsUntilTheyAreDue) {
  Notifications& notifications = platform.notifications();
  const int egg = notifications.schedule({.title = "egg", .due = 1000});
  notifications.schedule({.title = "quiet", .due = 1000, .isHiddenInGame = true});
  const int late = notifications.schedule({.title = "late", .due = 2000});
  // Being due includes the very millisecond. Both "egg" and "quiet" leave the schedule now, but
  // "quiet" is hidden in the game and so does not count as shown; only "late" still waits.
  clock.calendar = 1000;
  frames(1);
  ASSERT_EQ(notifications.shown().size(), 1u);
  EXPECT_EQ(notifications.shown()[0].id, egg);
  ASSERT_EQ(notifications.scheduled().size(), 1u);
  notifications.cancel(egg);
  notifications.cancel(late);
  EXPECT_TRUE(notifications.shown().empty() && notifications.scheduled().empty());

  notifications.permissions.next(false);
  notifications.requestPermission();
  EXPECT_EQ(notifications.permission(), Notifications::Permission::pending);
  // Withdrawn before a frame could answer it, the registration must leave no token behind.
  notifications.registerRemote();
  notifications.unregisterRemote();
  frames();
  EXPECT_EQ(notifications.permission(), Notifications::Permission::denied);
  EXPECT_EQ(notifications.remoteToken(), "");
}

TEST_F(ServicesTest, TheDesktopShowsThemWhileThePlayerIsAway) {
  const TemporaryFolder folder;
  const auto diary = folder.path / "diary";
  // Both stand for the real programs and append their arguments, each followed by "|", to one
  // diary, which thus keeps the order of the calls, too.
  for (const char* name : {"systemd-run", "systemctl"}) {
    std::ofstream(folder.path / name) << "#!/bin/sh\nprintf '%s|' \"$@\" >> '" << diary.string() << "'\n";
    std::filesystem::permissions(folder.path / name, std::filesystem::perms::owner_all);
  }
  // Copied, since setenv may invalidate what getenv returned. PATH has to be set, as a string
  // cannot be made from null.
  const std::string path = std::getenv("PATH");
  setenv("PATH", (folder.path.string() + ":" + path).c_str(), 1);
  ServiceDesk desk(engine);
  Notifications notifications(desk, clock, true);
  // 86,400,000 milliseconds are one day, hence 1970-01-02 00:00:00 UTC below. The title has to
  // arrive as a single argument with its shell characters untouched.
  notifications.schedule({.title = "$(id); it's an \"egg\"", .due = 86'400'000});
  notifications.schedule({.title = "gone", .due = 90'000'000});
  notifications.cancel(2);
  notifications.playerLeaves();
  notifications.playerReturns();
  setenv("PATH", path.c_str(), 1);
  std::string told;
  // Read without waiting, so leaving and returning must not come back before the programs they
  // start have finished.
  std::getline(std::ifstream(diary), told);
  EXPECT_EQ(told,
            "--user|--collect|--unit=quav-notification-1|--on-calendar=1970-01-02 00:00:00 UTC|"
            "--timer-property=AccuracySec=1s|notify-send|--app-name=Quav|--|$(id); it's an \"egg\"|"
            "--user|stop|quav-notification-*.timer|");
}

TEST_F(ServicesTest, ReportsAchievementsOfWhoIsSignedIn) {
  GameServices& games = platform.gameServices();
  std::vector<bool> answers;
  const auto report = [&](double percent) {
    games.reportAchievement("first egg", percent, nullptr,
                            [&](bool succeeded) { answers.push_back(succeeded); });
  };
  // Nobody is signed in yet, so this report is the one answered with false.
  report(100);
  games.signIns.next({.succeeds = false, .message = "refused"});
  games.signIn(nullptr, [](bool succeeded, const std::string& message) {
    EXPECT_FALSE(succeeded);
    EXPECT_EQ(message, "refused");
  });
  frames();
  EXPECT_FALSE(games.isSignedIn());
  EXPECT_EQ(games.userId(), "");
  games.signIn(nullptr,
               [&](bool succeeded, const std::string&) { EXPECT_TRUE(succeeded && games.isSignedIn()); });
  frames();
  report(50);
  // A lower percentage is accepted, but does not take back what was reached: 50 stays.
  report(20);
  frames();
  EXPECT_EQ(answers, (std::vector{false, true, true}));
  EXPECT_EQ(games.achievements().at("first egg"), 50);
}

TEST_F(ServicesTest, KeepsALinkUntilSomebodyTakesIt) {
  // No object has this name yet. The link must survive the frames without a receiver and then
  // arrive exactly once, not in each frame.
  platform.links().setReceiver("late");
  platform.links().arrive("vyk://game/store?id=coins");
  frames();
  auto& late = engine.scene().create("late").add<Receiver>();
  frames();
  EXPECT_EQ(late.told, Lines{"link vyk://game/store?id=coins"});
}

TEST_F(ServicesTest, OpensOnlyWebPages) {
  const TemporaryFolder folder;
  const auto program = folder.path / "xdg-open", opened = folder.path / "opened";
  // Writes to another name and renames it when done, because the loop below only waits for the
  // file to exist and must not read half of it.
  std::ofstream(program) << "#!/bin/sh\nprintf '%s|' \"$@\" > '" << opened.string() << ".new' && mv '"
                         << opened.string() << ".new' '" << opened.string() << "'\n";
  std::filesystem::permissions(program, std::filesystem::perms::owner_all);
  const std::string path = std::getenv("PATH");
  setenv("PATH", (folder.path.string() + ":" + path).c_str(), 1);

  ServiceDesk desk(engine);
  Links links(desk, true);
  for (const char* address :
       {"", "file:///etc/passwd", "--help", "/bin/sh", "vyk://game", "https://a b", "http:\n//"}) {
    EXPECT_FALSE(links.open(address)) << address;
  }
  EXPECT_TRUE(desk.requests().empty());
  const std::string address = "https://example.org/$(touch${IFS}x);'`id`&a=\"b\"?token=hunter2";
  EXPECT_TRUE(links.open(address));
  // Waits up to 1000 times 10 milliseconds, 10 seconds in all, as the program runs on its own. If
  // it never writes, the arguments stay empty and the comparison fails instead of hanging.
  for (int i = 0; i < 1000 && !std::filesystem::exists(opened); ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  setenv("PATH", path.c_str(), 1);
  std::string arguments;
  std::getline(std::ifstream(opened), arguments);
  EXPECT_EQ(arguments, address + "|");
  // The program gets the whole address, but the request that is noted must not contain the token.
  EXPECT_EQ(desk.requests().back().find("hunter2"), std::string::npos);
}

TEST_F(ServicesTest, NotesWhatWasAsked) {
  platform.support().login("77");
  platform.support().showSection("12", {{"level", "4"}});
  platform.dialogs().showToast("Hello");
  // Logging in to support adds no line here; only the two things shown do.
  EXPECT_EQ(Lines(platform.desk().requests().begin(), platform.desk().requests().end()),
            (Lines{"support.show section 12", "dialogs.showToast Hello"}));
  EXPECT_EQ(platform.support().details().at("level"), "4");
}

}  // namespace
}  // namespace quav
