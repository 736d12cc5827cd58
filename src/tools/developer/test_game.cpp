#include "tools/developer/test_game.h"

#include <array>
#include <random>

#include "base/enum_names.h"
#include "base/log.h"
#include "client/accounts/old_vyk_auth.h"
#include "client/server/server_addresses.h"
#include "engine/platform/login_overlay.h"
#include "engine/platform/platform.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/button.h"

namespace quav {

void TestGame::describe(TypeBuilder<TestGame>& type) {
  type.base<Component>();
  type.fields<&TestGame::faqUrl_>();
  type.needs<&TestGame::bindButton_, &TestGame::message_, &TestGame::lastLoginUserGameIdText_>();
  type.operation("Login", &TestGame::Login);
  type.operation("SilentLogin", &TestGame::SilentLogin);
  type.operation("Show", &TestGame::Show);
  type.operation("Test", &TestGame::Test);
  type.operation("Logout", &TestGame::Logout);
  type.operation("IsLoggedOut", &TestGame::IsLoggedOut);
  type.operation("HasSaveData", &TestGame::HasSaveData);
  type.operation("Bind", &TestGame::Bind);
  type.operation("Support", &TestGame::Support);
  type.operation("ClearSaveData", &TestGame::ClearSaveData);
  type.operation("ClearCloudSaveData", &TestGame::ClearCloudSaveData);
  type.operation("SetRandomUserGameDataToLastLogin", &TestGame::SetRandomUserGameDataToLastLogin);
  type.operation("OldAccounts", &TestGame::OldAccounts);
}

void TestGame::OnStarted() {
  plugin_ = AuthClientPlugin::Instance();
  plugin_->OnLoginSuccess.subscribe(this, &TestGame::loggedIn);
  plugin_->OnFinished.subscribe(this, &TestGame::finished);
  plugin_->OnLoginCancelled.subscribe(this, [this] { tell("OnLoginCancelled"); });
  plugin_->OnBindCancelled.subscribe(this, [this] { tell("OnBindCancelled"); });
  plugin_->OnCloudUserChanged.subscribe(this, [this] { tell("OnCloudUserChange"); });
  plugin_->OnBindSuccess.subscribe(this, [this](const auto& id, const auto& name, const auto& type) {
    bindButton_->setUsable(false);
    tell(fmt::format("OnBindSuccess:  userGameId: {} username {} loginType {}", id, name, type));
  });
  plugin_->OnLoginError.subscribe(
      this, [this](AuthClientPlugin::AuthClientError code, const std::string& text) {
        tell(fmt::format("OnLoginError: errorCode: {} errorMessage: {}", nameOf(code), text));
      });
  plugin_->OnNativeUserLogout.subscribe(this, [this](const std::string& name, const std::string& type) {
    tell(fmt::format("OnNativeLogout: username: {} loginType: {}", name, type));
  });

  plugin_->Initialize("");
  if (!faqUrl_.empty()) plugin_->SetFaqUrl(faqUrl_);
  bindButton_->setUsable(false);
  UpdateLastLoginText();
}

void TestGame::tell(const std::string& text) {
  Log::info("Test Game {}", text);
  message_->setText(text);
}

bool TestGame::begin(const std::string& text, bool (AuthClientPlugin::*call)()) {
  const bool hasBegun = (plugin_.get()->*call)();
  if (hasBegun) tell(text);
  return hasBegun;
}

// --- the buttons

void TestGame::SilentLogin() {
  if (!begin("Silent Login ...", &AuthClientPlugin::SilentLogin)) tell("FAILED: Silent Login");
}

void TestGame::Test() {
  if (lotsOfLoginsTest_) return;
  lotsOfLoginsTest_ = true;
  lotsOfLoginsTestCount_ = 0;
  begin("Test lots of silent logins ...", &AuthClientPlugin::SilentLogin);
}

void TestGame::IsLoggedOut() {
  tell(fmt::format("IsLoggedOut? {}", plugin_->IsLoggedOut() ? "True" : "False"));
}
void TestGame::HasSaveData() {
  tell(fmt::format("HasSaveData? {}", plugin_->HasSaveData() ? "True" : "False"));
}

void TestGame::ClearSaveData() {
  tell("Clear Save Data");
  plugin_->ClearSaveData();
  UpdateLastLoginText();
}

void TestGame::ClearCloudSaveData() {
  tell("Clear Cloud Save Data");
  plugin_->ClearCloudSaveData();
  UpdateLastLoginText();
}

void TestGame::SetRandomUserGameDataToLastLogin() {
  if (lastLoginUserGameId_.empty()) return;
  constexpr std::array names{"Ada",  "Bram", "Chloe", "Dov",  "Elif", "Finn", "Gita",
                             "Hugo", "Ines", "Jun",   "Kofi", "Lena", "Milo"};
  static std::mt19937 random{std::random_device{}()};
  const std::string name = names[random() % names.size()], level = std::to_string(random() % 100);
  plugin_->SetUserGameData(
      {lastLoginUserGameId_,
       {{"displayName", name, true}, {"level", level, true}, {"test", R"(",\'{}[]:;)", false}}});
  tell("UserGameData: " + name + ' ' + level);
}

void TestGame::OldAccounts() {
  OldVykAuth old;
  old.initialize(AuthEnvironment());
  if (old.loginMethods.empty()) return tell("Older versions have left no accounts");
  const std::size_t count = old.loginMethods.size();
  const auto* former = old.getSelectedLoginMethod();
  const auto next = former ? static_cast<std::size_t>(former - old.loginMethods.data() + 1) % count : 0;
  old.setSelectedLoginMethod(&old.loginMethods[next]);
  const auto* login = old.getSelectedLoginMethod();
  const auto* user = login ? old.getUserGameInfo(*login) : nullptr;
  if (!user) return tell("That login leads to no account");
  plugin_->ClearSaveData();
  engine().platform().loginOverlay().adopt(old.convertDataToAuthClientFormat());
  tell(fmt::format("{} of {}: {} {} plays {}", login->id + 1, count, nameOf(login->type), login->username,
                   user->userGameId));
}

// --- what comes of it

// The token of a login is a secret: neither the screen nor the log has it.
void TestGame::loggedIn(const AuthClientLoginData& login) {
  tell("OnLoginSuccess:  userGameId: " + login.userGameId);
  Log::info("loginType {} isBindable: {}   User Changed: {}   New Account: {}", login.type, login.isBindable,
            login.userChanged, login.isNewAccount);
  bindButton_->setUsable(login.isBindable);
  plugin_->ClearCSRFiles();
  plugin_->AddCSRFile("testfile.txt", "\u00c4 text for the support");
  plugin_->AddCSRFile("testfile.bin", std::string_view("\x12\xEF\x00\x11\x34", 5));
  lastLoginUserGameId_ = login.userGameId;
  UpdateLastLoginText();
}

void TestGame::finished() {
  Log::info("Test Game OnFinished");
  if (!lotsOfLoginsTest_) return;
  constexpr int logins = 10;
  if (++lotsOfLoginsTestCount_ == logins) {
    lotsOfLoginsTest_ = false;
    message_->setText("Test Game OnFinished login test complete");
  } else {
    message_->setText(fmt::format("Test Game OnFinished login again {}", lotsOfLoginsTestCount_));
    plugin_->SilentLogin();
  }
}

void TestGame::UpdateLastLoginText() {
  const auto last = plugin_->LastLogin();
  lastLoginUserGameIdText_->setText(
      last ? fmt::format("Last login: {} consentAge: {}", last->userGameId, last->consentAge) : "");
}

}  // namespace quav
