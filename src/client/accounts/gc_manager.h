#pragma once

#include <string>

#include "base/event.h"
#include "engine/scene/component.h"

namespace quav {

// The account for games of another platform. Here nobody is signed in to it, and players have made-up names.
class GCManager : public Component {
 public:
  static void describe(TypeBuilder<GCManager>& type) { type.base<Component>(); }

  static constexpr const char* BundleId = "com.vellumfen.quav2";
  static constexpr bool GameCenterEnabled() { return false; }
  static constexpr bool isAuthenticated() { return false; }
  static constexpr bool hasRecievedGameCenterAuthResponse() { return true; }
  static std::string playerIdentifier();
  static std::string playerAlias();

  // --- what that platform tells; the log hears of it
  static Event<>& AuthChange();  // the player is another one than before
  static void setRecievedGameCenterAuthResponse(bool recieved);
  static void playerAuthenticated();
  static void playerLoggedOut();
  static void GameCenterReportAchievement(const std::string& id, double progress);  // reaches nobody

  void OnCreated() override;  // there is one, which outlives its scene

 private:
  static bool updatePlayer();  // whether it is another one
};

}  // namespace quav
