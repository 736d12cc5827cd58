#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "base/event.h"
#include "foundation/singletons/singleton_behaviour.h"
#include "model/ports/login_port.h"

namespace quav {

class LoginOverlay;

// Who has signed in.
struct AuthClientLoginData {
  std::string userGameId, token, username, type;
  bool isBindable = false, userChanged = false, isNewAccount = false;
};

struct LastLoginData {
  std::string userGameId;
  std::int32_t consentAge = 0;  // that the player has given
};

// The game's side of the login overlay: starts what the player sees there, and makes events of what comes of
// it. Nothing works before Initialize.
class AuthClientPlugin : public SingletonBehaviour<AuthClientPlugin> {
 public:
  static void describe(TypeBuilder<AuthClientPlugin>& type);

  enum class AuthClientError {
    AC_ERROR_NONE,
    AC_ERROR_LOADING,
    AC_ERROR_CONTACTING_AUTH,
    AC_ERROR_NO_GAME_CONFIG,
    AC_ERROR_OFFLINE,
    AC_ERROR_SILENT_LOGIN_FAILED,
    AC_ERROR_INVALID_ACTION,
  };

  void Initialize(const std::string& legacyAccounts);

  // Whether a circle turns over the game until the overlay has something to show; and whether it does so for
  // a silent login, of which the player usually notices nothing.
  bool LoadingScreenEnabled = true, SilentLoginLoadingScreenEnabled = false;
  // Each says whether it has begun.
  bool Login();
  bool SilentLogin();
  bool ShowOverlay();
  bool Bind();
  void SuggestEmail(const std::string& address);  // before; none leaves the choice to the player
  bool GetSupport();                              // with what has been attached
  bool Logout();

  bool IsLoggedOut() const;
  bool HasSaveData() const;
  std::optional<LastLoginData> LastLogin() const;
  bool IsChild() const;  // also while nobody has signed in
  bool BeginAnew();      // in place of an account that cannot be read
  void ClearSaveData();
  void ClearCloudSaveData();
  void SetUserGameData(const UserGameData& data) { SetUserGameDatas({data}); }
  void SetUserGameDatas(const std::vector<UserGameData>& all);  // in place of those before
  void SetFaqUrl(const std::string& address);
  void ClearCSRFiles();
  void AddCSRFile(const std::string& path, std::string_view content);

  Event<const AuthClientLoginData&> OnLoginSuccess;
  Event<> OnLoginCancelled;
  Event<const std::string&, const std::string&, const std::string&> OnBindSuccess;  // account, name, type
  Event<> OnBindCancelled;
  Event<AuthClientError, const std::string&> OnLoginError;
  Event<const std::string&, const std::string&> OnNativeUserLogout;  // name, type
  Event<> OnCloudUserChanged;
  Event<> OnFinished;
  Event<> OnLogout;

 private:
  LoginOverlay* overlay() const;  // none, and a line in the log, before Initialize
  bool begin(void (LoginOverlay::*flow)());
  bool beginVisibly(void (LoginOverlay::*flow)());

  // What the overlay tells: fields between commas.
  void tellLogin(std::string text);
  void tellBind(std::string text);
  void tellError(std::string text);
  void tellNativeLogout(std::string text);
  void tellLoginCancel(std::string) { OnLoginCancelled(); }
  void tellBindCancel(std::string) { OnBindCancelled(); }
  void tellCloudUserChange(std::string) { OnCloudUserChanged(); }
  void tellOverlayLogout(std::string) { OnLogout(); }
  void tellOverlayFinished(std::string);
  void tellShowComplete(std::string) { HideLoadingScreen(); }

  void ShowLoadingScreen();
  void HideLoadingScreen();

  bool initialized_ = false;
  Ref<SceneObject> loadingScreen_;
};

constexpr auto enumNames(AuthClientPlugin::AuthClientError) {
  return std::array{"AC_ERROR_NONE",           "AC_ERROR_LOADING", "AC_ERROR_CONTACTING_AUTH",
                    "AC_ERROR_NO_GAME_CONFIG", "AC_ERROR_OFFLINE", "AC_ERROR_SILENT_LOGIN_FAILED",
                    "AC_ERROR_INVALID_ACTION"};
}

// Turns on and on while the player waits.
class LoadingCircle : public Component {
 public:
  static void describe(TypeBuilder<LoadingCircle>& type);
  void OnFrame() override;

 private:
  float rotateSpeed_ = 200;  // degrees a second
};

}  // namespace quav
