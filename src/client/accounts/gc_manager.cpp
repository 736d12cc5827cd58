#include "client/accounts/gc_manager.h"

#include <utility>

#include "base/log.h"
#include "engine/platform/device.h"
#include "engine/platform/platform.h"
#include "engine/scene/scene_object.h"
#include "foundation/singletons/per_engine.h"

namespace quav {
namespace {

struct GameCenterState {
  std::string lastPlayerId;
  Event<> authChange;
  Ref<GCManager> instance;
};
PerEngine<GameCenterState>& state() {
  static auto& state = *new PerEngine<GameCenterState>;
  return state;
}

}  // namespace

std::string GCManager::playerIdentifier() { return "FAKE_GC_" + playerAlias(); }
std::string GCManager::playerAlias() { return Engine::current().platform().device().name; }

Event<>& GCManager::AuthChange() { return state()->authChange; }

bool GCManager::updatePlayer() {
  const std::string player = playerIdentifier();
  if (std::exchange(state()->lastPlayerId, player) == player) return false;
  AuthChange()();
  return true;
}

void GCManager::setRecievedGameCenterAuthResponse(bool recieved) {
  if (!recieved) return;
  Log::info("setRecievedGameCenterAuthResponse set true last {} new {}", state()->lastPlayerId,
            playerIdentifier());
  updatePlayer();
}

void GCManager::playerAuthenticated() { Log::info("GCManager.playerAuthenticated"); }

void GCManager::playerLoggedOut() {
  Log::info("GCManager.playerLoggedOut");
  if (updatePlayer()) setRecievedGameCenterAuthResponse(true);
}

void GCManager::GameCenterReportAchievement(const std::string& id, double progress) {
  Log::info("Sending Achievement Report for Achievement {}, with progress {}", id, progress);
  Log::info("GCManager.GameCenterReportAchievement");
}

void GCManager::OnCreated() {
  Ref<GCManager>& instance = state()->instance;
  if (instance) return object().destroy();
  instance = Ref(this);
  object().setKept(true);
}

}  // namespace quav
