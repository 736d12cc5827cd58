#include "client/sign_in/gp_manager.h"

#include "base/log.h"
#include "engine/platform/game_services.h"
#include "engine/platform/platform.h"
#include "foundation/files/vfs.h"
#include "json/json_serializer.h"

namespace quav {
namespace {

constexpr double secondsBeforeSignIn = 3;  // the game has enough to do at first
constexpr const char *folder = "gpg", *file = "save.json";

GameServices& services() { return Engine::current().platform().gameServices(); }

}  // namespace

Event<>& GPManager::AuthSuccess() {
  static auto& event = *new Event<>;
  return event;
}
Event<>& GPManager::AuthFailed() {
  static auto& event = *new Event<>;
  return event;
}

// --- what is kept

void GPManager::SaveData::jsonKeys(JsonKeys& json) {
  json.key("initialized", initialized, false);
  json.key("gpgId", gpgId);
}

void GPManager::OnCreated() {
  const auto text = VFS::LoadStringFromFile("save", folder, file);
  if (!text) return;
  try {
    SaveData save;
    readRecord(save, 0, JsonObject(JsonSerializer::Decode(*text)));
    save_ = save;
  } catch (const Error&) {
    // As if nobody had ever tried.
  }
}

void GPManager::write() const {
  VFS::SaveStringToFile("save", folder, file, recordBuilder(save_).build().ToString());
}

// --- signing in

Routine<> GPManager::authenticateAtStart() {
  co_await seconds(secondsBeforeSignIn);
  if (!save_.gpgId.empty() || !save_.initialized) authenticate();
}

bool GPManager::IsAuthenticated() const { return !isAuthenticating_ && services().isSignedIn(); }

void GPManager::authenticate() {
  save_.initialized = true;
  write();
  attemptSilentAuthentication();
}

void GPManager::attemptSilentAuthentication() {
  if (isAuthenticating_) return;
  hasResponse_ = IsAuthenticated();
  if (hasResponse_) return;
  Log::info("GPG Authenticated: {}", IsAuthenticated());
  isAuthenticating_ = true;
  services().signIn(this,
                    [this](bool success, const std::string& message) { OnAuthenticated(success, message); });
}

void GPManager::OnAuthenticated(bool success, const std::string& message) {
  isAuthenticating_ = false;
  hasResponse_ = true;
  if (!success) {
    Log::error("GPG Failed: {}", message);
    save_.gpgId.clear();  // the file keeps it, for another try at the next start
    return AuthFailed()();
  }
  Log::info("GPG Logged in {}({})", services().userName(), services().userId());
  save_.gpgId = services().userId();
  write();
  AuthSuccess()();
}

std::string GPManager::playerIdentifier() const { return IsAuthenticated() ? services().userId() : ""; }
std::string GPManager::playerName() const { return IsAuthenticated() ? services().userName() : ""; }

void GPManager::signOut() {
  if (!IsAuthenticated()) return;
  hasResponse_ = false;
  auth_.clear();
  save_.gpgId.clear();
}

void GPManager::requestAuthCredentials() {
  if (isWaitingForCode_ || !auth_.empty()) return;
  isWaitingForCode_ = true;
  services().requestServerCode(true, this, [this](const std::string& code) {
    auth_ = code;
    isWaitingForCode_ = false;
    if (!code.empty()) return;
    AuthFailed()();
    signOut();
  });
}

// --- achievements

bool GPManager::showAchievements() { return IsAuthenticated() && services().showAchievements(); }

void GPManager::ReportAchievement(const std::string& id, double progress) {
  if (progress != 1 || !IsAuthenticated()) return;
  Log::info("Resend Google Achievement: {}", id);
  services().reportAchievement(id, 100, this,
                               [id](bool success) { Log::info("{} posted: {}", id, success); });
}

}  // namespace quav
