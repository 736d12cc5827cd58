#pragma once

#include <string>

#include "base/event.h"
#include "engine/scene/routine.h"
#include "foundation/singletons/singleton_behaviour.h"
#include "model/json_keys.h"

namespace quav {

// Signs the player in to the device's own account for games, which keeps achievements. Who was signed in once
// is signed in at every start; who did not want to is left alone.
class GPManager : public SingletonBehaviour<GPManager> {
 public:
  static void describe(TypeBuilder<GPManager>& type) { type.base<Component>(); }

  // They outlive a game reset, and so do their subscribers.
  static Event<>& AuthSuccess();
  static Event<>& AuthFailed();

  void authenticate();
  void attemptSilentAuthentication();  // without a note that somebody has tried
  bool hasReceivedResponse() const { return hasResponse_; }
  bool IsAuthenticated() const;
  std::string playerIdentifier() const;  // empty while nobody is signed in
  std::string playerName() const;        // the same
  void signOut();                        // for the game; the device's account stays signed in

  bool showAchievements();                                         // false when the device shows none
  void ReportAchievement(const std::string& id, double progress);  // only what is complete, 1

  // A code by which a server can ask for this player.
  void requestAuthCredentials();
  bool isWaitingForAuthCredentials() const { return isWaitingForCode_; }
  bool hasAuthCredentials() const { return !auth_.empty(); }
  void clearAuthCredentials() { auth_.clear(); }
  std::string getAuthToken() const { return IsAuthenticated() ? auth_ : ""; }

  void OnCreated() override;
  void OnStarted() override { startRoutine(authenticateAtStart()); }

 private:
  struct SaveData {
    void jsonKeys(JsonKeys& json);
    bool initialized = false;  // somebody has tried to sign in
    std::string gpgId;         // of the player; empty after a failure
  };
  Routine<> authenticateAtStart();
  void OnAuthenticated(bool success, const std::string& message);
  void write() const;

  SaveData save_;
  std::string auth_;  // a secret, and never logged
  bool isAuthenticating_ = false, hasResponse_ = false, isWaitingForCode_ = false;
};

}  // namespace quav
