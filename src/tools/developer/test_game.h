#pragma once

#include <string>

#include "client/sign_in/auth_client_plugin.h"

namespace quav {

class Button;
class Label;

// A scene that tries every call of the login overlay by hand: ./run --scene sign_in
class TestGame final : public Component {
 public:
  static void describe(TypeBuilder<TestGame>& type);
  void OnStarted() override;

 private:
  // --- the buttons
  void Login() { begin("Login ...", &AuthClientPlugin::Login); }
  void SilentLogin();
  void Show() { begin("Show ...", &AuthClientPlugin::ShowOverlay); }
  void Test();  // ten silent logins in a row
  void Logout() { begin("Logout", &AuthClientPlugin::Logout); }
  void IsLoggedOut();
  void HasSaveData();
  void Bind() { begin("Bind ...", &AuthClientPlugin::Bind); }
  void Support() { begin("Support ...", &AuthClientPlugin::GetSupport); }
  void ClearSaveData();
  void ClearCloudSaveData();
  void SetRandomUserGameDataToLastLogin();
  void OldAccounts();  // the next one that older versions have left becomes this device's

  // --- what comes of it
  void loggedIn(const AuthClientLoginData& login);
  void finished();
  void UpdateLastLoginText();

  bool begin(const std::string& text, bool (AuthClientPlugin::*call)());
  void tell(const std::string& text);

  Ref<AuthClientPlugin> plugin_;
  Ref<Button> bindButton_;
  Ref<Label> message_, lastLoginUserGameIdText_;
  std::string faqUrl_, lastLoginUserGameId_;
  bool lotsOfLoginsTest_ = false;
  int lotsOfLoginsTestCount_ = 0;
};

}  // namespace quav
