#pragma once

#include <string>
#include <vector>

#include "base/event.h"
#include "model/ports/port.h"

namespace quav {

// Who plays: the account, and the secret by which the game server believes it.
struct LoginInformation {
  std::string userGameId, token;
  bool isComplete() const { return !userGameId.empty() && !token.empty(); }
};

// What the login overlay shows beside an account.
struct UserGameData {
  struct GameData {
    std::string name, value;
    bool canDisplay = false;
  };
  std::string userGameId;
  std::vector<GameData> gameData;
};

// The login overlay, where players sign in.
class LoginPort : public Port<LoginPort> {
 public:
  virtual LoginInformation login() const { return {}; }  // incomplete while nobody is signed in
  // Also while nobody has ever signed in.
  virtual bool IsChild() const { return true; }
  virtual void silentLogin() {}  // without asking the player, if that is possible
  virtual void logout() {}
  virtual void ClearSaveData() {}  // forgets the saved login
  virtual void SetUserGameData(const UserGameData& /*data*/) {}

  Event<const LoginInformation&, bool> OnLoginSuccess;  // and whether it is another user than before
  Event<> OnLoginError;
  Event<> OnLogout;  // also when the player signs out of the device's own account
};

}  // namespace quav
