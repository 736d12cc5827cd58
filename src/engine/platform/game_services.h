#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/platform/service_desk.h"

namespace quav {

// The phone's own account for games, with its achievements. Here there is one local player.
class GameServices {
 public:
  struct SignIn {
    bool succeeds = true;
    std::string message{};
    std::string userId = "local", userName = "Player";
  };

  explicit GameServices(ServiceDesk& desk) : desk_(desk) {}

  // Answers are only told while the owner lives, if there is one.
  void signIn(const Tracked* owner, std::function<void(bool succeeded, const std::string& message)> answered);
  bool isSignedIn() const { return user_.succeeds; }
  const std::string& userId() const { return user_.userId; }  // empty unless signed in
  const std::string& userName() const { return user_.userName; }
  // By which a server can ask for this player; empty when it failed.
  void requestServerCode(bool refresh, const Tracked* owner,
                         std::function<void(const std::string& code)> answered);

  void reportAchievement(const std::string& id, double percent, const Tracked* owner,
                         std::function<void(bool succeeded)> answered);
  // Whether the device has a window for them: a desktop has none.
  bool showAchievements() {
    desk_.note("games.showAchievements");
    return false;
  }
  // The most ever reported.
  const std::map<std::string, double>& achievements() const { return achievements_; }

  Script<SignIn> signIns;
  Script<std::string> serverCodes;

 private:
  ServiceDesk& desk_;
  SignIn user_{false, "", "", ""};
  std::map<std::string, double> achievements_;
};

}  // namespace quav
