#include <algorithm>
#include <cmath>

#include "app/game_fixture.h"
#include "client/local/local_data.h"
#include "client/server/connection_status.h"
#include "client/server/server_session.h"
#include "client/sign_in/vyk_auth.h"
#include "engine/audio/audio.h"
#include "engine/platform/login_overlay.h"
#include "engine/platform/platform.h"
#include "engine/platform/temporary_folder.h"
#include "foundation/singletons/reset_helper.h"
#include "island/camera_scroller.h"
#include "localization/vyk_localization.h"
#include "media/midi/midi_manager.h"
#include "menus/context/contextbar_functions.h"

namespace quav {
namespace {

// --- without an island

class OptionsTest : public MenuFixture {
 public:
  void open(std::string_view menu) {
    openMenu(menu);
    run(0.5);
  }
  // Each menu of the options, as the player sees it.
  void shootAll(const std::string& suffix) {
    for (const char* menu : {"menu_options", "menu_language", "menu_notification_prefs", "menu_support",
                             "menu_support_letter", "menu_faq", "menu_account_info", "menu_rategame",
                             "menu_rategame_positive", "menu_rategame_negative", "menu_popup_logging_out",
                             "menu_popup_connection_issues", "menu_popup_already_logged"}) {
      open(menu);
      shoot("options_" + std::string(menu) + suffix);
      ui->PopAll();
      run(0.5);
    }
  }
};

TEST_F(OptionsTest, AllLookAsTheyShould) {
  shootAll("");
  EXPECT_EQ(ui->ActiveMenus(), 0);
}

TEST_F(OptionsTest, AskedForARatingThePlayerRatesOrTellsWhatIsWrong) {
  play(R"(expect no "menu_rategame")");
  ui->QueueMenu("menu_rategame");
  play(R"(
click "menu_rategame/No"
click "menu_rategame_negative/Write"
expect "menu_support_letter/Letter")");
  ui->PopAll();
  run(0.5);
  ui->QueueMenu("menu_rategame");
  play(R"(
click "menu_rategame/Yes"
click "menu_rategame_positive/Rate"
wait no "menu_rategame_positive")");
  EXPECT_EQ(game().local->playerOptions.rateGame.revision, game().clientVersion);
  play(R"(expect "menu_login_notification/Text" "This game has no page*")");
}

TEST_F(OptionsTest, OnlyWhoTypesTheSupportIdDeletesTheAccount) {
  GameServerState::disableServer = true;
  open("menu_support");
  play(R"(
click "menu_support/Delete account"
click "menu_popup_login_confirmation/No"
wait no "menu_popup_login_confirmation"
click "menu_support/Delete account"
click "menu_popup_login_confirmation/Yes"
expect disabled "menu_popup_confirm_id/Yes btn"
click "menu_popup_confirm_id/User confirm input"
text 0
expect disabled "menu_popup_confirm_id/Yes btn"
text 0
expect enabled "menu_popup_confirm_id/Yes btn")");
  shoot("options_confirm_id");
  play(R"(
text 0
expect disabled "menu_popup_confirm_id/Yes btn"
click "menu_popup_confirm_id/No"
wait no "menu_popup_confirm_id")");
  EXPECT_FALSE(player().accountDeleted);
  play(R"(
click "menu_support/Delete account"
click "menu_popup_login_confirmation/Yes"
click "menu_popup_confirm_id/User confirm input"
text 00
click "menu_popup_confirm_id/Yes btn"
expect "menu_popup_logging_out")");
  EXPECT_TRUE(player().accountDeleted);
  // Nobody answers here.
  play(R"(
wait no "menu_popup_logging_out"
expect "menu_login_notification/Text" "*as soon as*")");
}

// Without a server nobody has signed in.
TEST_F(OptionsTest, WhoLooksAtTheirAccountIsShownWhatTheSignInHasToSay) {
  const auto& requests = engine.platform().desk().requests();
  for (const bool isOnline : {false, true}) {
    GameServerState::disableServer = !isOnline;
    open("menu_options");
    play(R"(
click "menu_options/Account"
wait "menu_account_info"
click "menu_account_info/Close"
wait no "menu_account_info")");
    EXPECT_EQ(std::ranges::count(requests, "login.showAccount"), isOnline);
  }
}

TEST_F(OptionsTest, AnAccountIsBoundToAnAddressAndTheLetterComesAgain) {
  LoginOverlay& overlay = engine.platform().loginOverlay();
  GameServerState::disableServer = false;
  for (const bool isBindable : {false, true}) {
    VykAuth::Instance()->isBindable = isBindable;
    open("menu_options");
    play(isBindable ? R"(expect "Bind button")" : R"(expect no "Bind button")");
    ui->PopAll();
    run(0.5);
  }
  open("email_bind");
  play(R"(
click "email_bind/Address"
text ada@
expect disabled "Send button"
text example.org
click "Send button"
expect "menu_login_notification/Text" "Nothing has changed*"
click "menu_login_notification/OK"
wait no "menu_login_notification")");
  EXPECT_EQ(overlay.suggestedEmail(), "ada@example.org");
  shoot("options_email_bind");
  for (int i = 0; i < 2; ++i) overlay.answers.next({"OnBind", "u7,ada@example.org,email"});
  play(R"(
click "Send button"
expect "menu_popup_email_resend/Text" "*ada@example.org*")");
  run(0.5);
  shoot("options_email_sent");
  play(R"(
click "menu_popup_email_resend/Resend"
wait 1
click "menu_popup_email_resend/OK"
wait no "email_bind")");
  open("email_bind");
  overlay.answers.next({"OnBind", "u7,Ada,gp"});
  play(R"(
click "Other way"
expect "menu_login_notification/Text" "Done!*"
wait no "email_bind")");
  EXPECT_EQ(overlay.suggestedEmail(), "");
}

// Two requests go unanswered after each try; after the third try the game begins again.
TEST_F(OptionsTest, WithoutAnAnswerThePlayerIsAskedAndAtLastTheGameBeginsAgain) {
  ConnectionStatus& connection = *game().connectionStatus;
  const auto fail = [&](int times) {
    for (int i = 0; i < times; ++i) connection.packetSent(game().internalNowCalanderTime());
    run(0.5);
  };
  fail(2);
  play(R"(expect no "menu_popup_connection_issues")");
  fail(4);
  EXPECT_TRUE(game().session->backendPaused());
  for (int i = 0; i < 3; ++i) {
    play(R"(click "menu_popup_connection_issues/Retry button")");
    EXPECT_FALSE(game().session->backendPaused());
    fail(1);
    play(R"(expect disabled "menu_popup_connection_issues/Retry button")");
    if (i == 0) shoot("options_reconnecting");
    fail(1);
  }
  play(R"(
wait no "menu_popup_connection_issues"
expect "menu_login_notification")");
  EXPECT_FALSE(game().session->backendPaused());
}

// An island that never comes keeps nobody waiting for ever.
TEST_F(OptionsTest, WhoWaitsForAnIslandForTooLongBeginsAgain) {
  open("menu_loading_island");
  run(58);
  EXPECT_FALSE(ResetHelper::IsResetting());
  play(R"(expect "menu_loading_island")");
  const auto begun = [this] { return engine.scene().find("Main game") != nullptr; };
  for (int i = 0; i < 50 && !begun(); ++i) run(0.1);
  EXPECT_TRUE(begun());
}

// --- on the island

class IslandOptionsTest : public IslandFixture {
 public:
  // The loudest sample of the next seconds.
  float loudness(double seconds) {
    float loudest = 0;
    engine.audio().record([&](std::span<const float> samples) {
      for (const float sample : samples) loudest = std::max(loudest, std::abs(sample));
    });
    run(seconds);
    engine.audio().record({});
    return loudest;
  }
  // The context bar is open at first, and closes with whatever hides it.
  void openOptions() {
    if (!std::exchange(isFirst_, false)) play(R"(click "Expand button")");
    play(R"(
click "ContextButton_Options"
expect "menu_options"
wait 0.5)");
  }

 private:
  bool isFirst_ = true;
};

TEST_F(IslandOptionsTest, SwitchesAndDoorsDoWhatTheySay) {
  run(2);
  EXPECT_GT(loudness(4), 0.01f);
  openOptions();
  shoot("options_island");
  play(R"(
click "menu_options/Mute sounds"
drag "Music/Knob" by -300 0
click "menu_options/Confirm clearing")");
  run(0.5);
  EXPECT_EQ(loudness(4), 0);
  const PlayerOptions& options = game().local->playerOptions;
  EXPECT_TRUE(options.muteAmbience);
  EXPECT_FALSE(options.removeObstacleConfirmation);
  play(R"(click "menu_options/Music")");  // in its middle
  EXPECT_GT(loudness(4), 0.01f);

  // The view is tried out, and only kept when it is confirmed.
  const auto degrees = [&] {
    return CameraScroller::main(engine.scene())->object().require<Camera>().fieldOfView;
  };
  for (const bool isKept : {false, true}) {
    if (isKept) openOptions();
    play(R"(
click "menu_options/View"
wait 1.5
drag "menu_adjust_fov/Knob" by 80 0)");
    EXPECT_LT(degrees(), 10);
    if (isKept) shoot("options_view");
    play(isKept ? R"(click "ContextButton_ConfirmView")" : R"(click "ContextButton_CancelView")");
    play(R"(wait no "menu_adjust_fov"
wait 1.5)");
    EXPECT_EQ(degrees() < 10, isKept);
    EXPECT_EQ(options.fieldOfView < 10, isKept);
  }

  openOptions();
  play(R"(
click "menu_options/Privacy"
expect "menu_popup_notification/Text" "Your island is kept on this device.*"
wait 0.4)");
  shoot("options_privacy");
  play(R"(
click "menu_popup_notification/OK"
wait no "menu_popup_notification"
click "menu_options/Credits"
wait 10)");
  shoot("options_credits");
  play(R"(wait no "menu_credits" for 40)");

  openOptions();
  clickTwice("Account", "Account", 0.02);
  play(R"(
wait "menu_account_info"
key back
wait no "menu_account_info"
wait 1
expect no "menu_account_info")");

  openOptions();
  play(R"(
click "menu_options/Language"
click "menu_language/Deutsch"
wait "Loading screen" for 10)");
  EXPECT_EQ(VykLocalization::CurrentLanguage(), "de");
}

// --- from one run to the next

struct KeptGame : IslandFixture {
  explicit KeptGame(const std::filesystem::path& data) : IslandFixture("", data) { VykAuth::install(); }
  void TestBody() override {}
  const PlayerOptions& options() const { return game().local->playerOptions; }
};

TEST(KeptOptions, OutliveTheGameAndGoWithTheAccount) {
  const TemporaryFolder temporary;
  const std::filesystem::path& folder = temporary.path;
  {
    KeptGame first(folder);
    first.play(R"(
click "ContextButton_Options"
click "menu_options/Mute sounds"
drag "Music/Knob" by -300 0
click "menu_options/Language"
click "menu_language/Deutsch"
wait "Loading screen")");
  }
  {
    KeptGame second(folder);
    EXPECT_TRUE(second.options().muteAmbience);
    EXPECT_TRUE(MidiManager::IsMuted());
    speakChosenLanguage();
    EXPECT_EQ(deviceLanguage(), DeviceLanguage::German);

    second.play(R"(
expect "menu_popup_mail/Text" "*mail*"
click "menu_popup_mail/OK"
wait no "menu_popup_mail")");
  }
  {
    KeptGame second(folder);
    // As long as there are gifts in the letter.
    second.play(R"(
click "menu_popup_mail/OK"
wait no "menu_popup_mail")");

    // A letter that cannot be sent is left where the player finds it.
    openMenu("menu_support");
    second.play(R"(
click "menu_support/Write"
click "menu_support_letter/Letter"
text Hello
click "menu_support_letter/Send button"
expect "menu_popup_notification/Text" "*support*"
click "menu_popup_notification/OK"
wait no "menu_popup_notification")");
    EXPECT_TRUE(std::filesystem::exists(folder / "support/letter.txt"));
    second.play(R"(
click "menu_support/Delete account"
click "menu_popup_confirmation/Yes"
click "menu_popup_confirm_id/User confirm input"
text 00
click "menu_popup_confirm_id/Yes btn"
wait "Loading screen"
wait no "Loading screen" for 60)");
    EXPECT_FALSE(std::filesystem::exists(folder / "support"));
    EXPECT_FALSE(second.options().muteAmbience) << "this is another player";
  }
  KeptGame third(folder);
  EXPECT_FALSE(third.options().muteAmbience);
  EXPECT_TRUE(MidiManager::IsMuted()) << "the device still has no music";
}

}  // namespace
}  // namespace quav
