#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "client/server/server_channel.h"
#include "model/ports/login_port.h"
#include "model/rules/replies/auth_request.h"

namespace quav {

class GameServerState;
struct ResponseError;
struct ResponseLoginSuccessful;

// Who plays, and the session at the game server under which commands are counted. Nothing leaves without one.
class ServerSession {
 public:
  static constexpr const char* STATIC_USER_ID = "00";  // whoever plays without an account

  explicit ServerSession(GameServerState& game) : game_(game) {}

  // --- the account
  LoginInformation loginInformation;
  bool HasLoginInformation() const { return loginInformation.isComplete(); }
  std::string userGameID() const;  // STATIC_USER_ID before anybody has signed in
  // How players want to go on who are asked that.
  enum class UserLoginReponse {
    NONE,
    CREATE_NEW,
    BIND,
    CONTINUE_ANON,
    CONTINUE_GC,
    CONTINUE_GP,
    CONTINUE_AMAZON
  };
  UserLoginReponse userLoginResponse = UserLoginReponse::NONE;
  bool waitForUserLoginInput = false;
  void setUserLoginResponse(UserLoginReponse response) {
    userLoginResponse = response;
    waitForUserLoginInput = false;
  }

  // --- the session
  bool isOpen() const { return isOpen_; }
  bool isAsking() const { return channel_.isBusy(); }  // for a session, or for something that needs none
  // Whether commands may be sent. If not, it asks for the session that they wait for.
  bool checkAuthSession();
  void makeAuthSession(bool isAdministrator = false);
  void close() { isOpen_ = false; }

  // --- other questions
  void askServerAboutDLC();
  void LoadPreset(const std::string& presetName);  // a player that developers have prepared

  // --- answers
  void handleLoginSuccessful(const ResponseLoginSuccessful& response);
  void handleRequireAuth();
  void handleError(const ResponseError& error);

  // Something waits for the player to read it. While anybody holds this, the game asks the server for
  // nothing.
  using Pause = std::shared_ptr<void>;
  Pause pauseBackend();
  bool backendPaused() const { return !pause_.expired(); }

  // The versions under which the saved commands were made, when they differ from today's.
  struct Versions {
    std::int32_t client = 0, staticData = 0;
    std::string clientHash;
    bool operator==(const Versions&) const = default;
  };
  Versions currentVersions() const;
  std::optional<Versions> loadedVersions;

 private:
  AuthRequest createAuthRequest(std::int32_t requestId) const;
  void sendActualAuthRequest(const AuthRequest& request, const HttpHeaders& moreFields = {});
  void onAuthResponse(const HttpAnswer& answer);
  void adoptSession(const ResponseLoginSuccessful& response);
  // Shows a text or the text of a key, and pauses until the player has dismissed it.
  void pauseFor(const std::string& text, std::function<void()> dismissed = {});

  GameServerState& game_;
  ServerChannel channel_{"auth_request_fail"};
  std::weak_ptr<void> pause_;
  Pause untilTheEnd_;  // this version is of no use any more
  bool isOpen_ = false;
  std::int32_t asked_ = 0;      // the number of the last question, until there is a session
  std::int32_t kickValue_ = 0;  // -1 signs the account out on its other device
  int failures_ = 0;            // in a row
};

}  // namespace quav
