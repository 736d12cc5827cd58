#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/sign_in/auth_client_plugin.h"
#include "engine/scene/routine.h"

namespace quav {

class EventCamera;

constexpr int authGameId = 9;  // of this game, at the auth service

enum class LoginType { none, fb, email, gc, anon, gp, admin, amazon, quav_anon };
constexpr auto enumNames(LoginType) {
  return std::array{"none", "fb", "email", "gc", "anon", "gp", "admin", "amazon", "quav_anon"};
}

// The one door to signing in. While the player has to do with the login overlay, nothing behind it can be
// touched.
class VykAuth : public SingletonBehaviour<VykAuth> {
 public:
  static void describe(TypeBuilder<VykAuth>& type) { type.base<Component>(); }
  static void install();  // as the game's LoginPort

  // --- what the player does there; what comes of it is told by the plugin
  void login();
  void silentLogin();  // with the saved login, without anything to see
  void logout();
  void show();                               // the account
  void bind(const std::string& email = {});  // another way to log in; by e-mail, if the player has named one
  void getSupport(const std::string& letter);

  // --- what came of it last
  bool hasSaveData() const { return Plugin->HasSaveData(); }
  bool isLoggedOut() const { return Plugin->IsLoggedOut(); }
  bool IsLoggedIn() const { return !UserGameId.empty() && !Token.empty(); }
  std::string UserGameId, Token;
  LoginType Type = LoginType::none;
  bool isBindable = false;  // another way to log in can be added

  Ref<AuthClientPlugin> Plugin;

  void OnCreated() override;

 private:
  struct FrozenCamera {
    Ref<EventCamera> camera;
    bool useMouse, useTouch, useKeyboard, useController;
  };

  void begin(bool (AuthClientPlugin::*flow)());
  void pushCameraFix();
  Routine<> popCameraFixAsync();
  void setLogin(const AuthClientLoginData& login);
  void attachFiles(const std::string& letter);

  std::vector<FrozenCamera> trackUICameras_;
  std::shared_ptr<void> heldWorld_;
};

}  // namespace quav
