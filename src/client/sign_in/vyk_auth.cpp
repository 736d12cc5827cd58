#include "client/sign_in/vyk_auth.h"

#include "client/accounts/old_vyk_auth.h"
#include "client/server/server_addresses.h"
#include "client/support/support_report.h"
#include "engine/ui/event_camera.h"
#include "foundation/files/vfs.h"
#include "foundation/settings/project_settings.h"
#include "foundation/util/utils.h"
#include "model/ports/metrics_port.h"
#include "model/ports/world_port.h"

namespace quav {
namespace {

// The game state knows sign-in by its port alone.
struct OverlayLogin : LoginPort {
  LoginInformation login() const override {
    const auto auth = VykAuth::Instance();
    return auth ? LoginInformation{auth->UserGameId, auth->Token} : LoginInformation();
  }
  bool IsChild() const override {
    const auto auth = VykAuth::Instance();
    return !auth || auth->Plugin->IsChild();
  }
  void silentLogin() override {
    if (const auto auth = VykAuth::Instance()) auth->silentLogin();
  }
  void logout() override {
    if (const auto auth = VykAuth::Instance()) auth->logout();
  }
  void ClearSaveData() override {
    if (const auto auth = VykAuth::Instance()) auth->Plugin->ClearSaveData();
  }
  void SetUserGameData(const UserGameData& data) override {
    if (const auto auth = VykAuth::Instance()) auth->Plugin->SetUserGameData(data);
  }
};

}  // namespace

void VykAuth::install() { LoginPort::install(std::make_shared<OverlayLogin>()); }

void VykAuth::OnCreated() {
  OldVykAuth legacy;
  legacy.initialize(AuthEnvironment());
  Plugin = AuthClientPlugin::Instance();
  Plugin->Initialize(legacy.convertDataToAuthClientFormat());

  Plugin->OnLoginSuccess.subscribe(this, [this](const AuthClientLoginData& login) {
    setLogin(login);
    MetricsPort::current().SetUserConsent(true);  // by the terms of the account
    LoginPort::current().OnLoginSuccess({login.userGameId, login.token}, login.userChanged);
  });
  Plugin->OnLoginCancelled.subscribe(this, [this] { setLogin({}); });
  Plugin->OnLoginError.subscribe(this, [this](AuthClientPlugin::AuthClientError, const std::string&) {
    setLogin({});
    LoginPort::current().OnLoginError();
  });
  Plugin->OnLogout.subscribe(this, [] { LoginPort::current().OnLogout(); });
  Plugin->OnNativeUserLogout.subscribe(
      this, [](const std::string&, const std::string&) { LoginPort::current().OnLogout(); });
  Plugin->OnFinished.subscribe(this, [this] { startRoutine(popCameraFixAsync()); });
  Plugin->SetFaqUrl(ProjectSettings::GlobalSettings().getSetting("VykAuth.faqUrl", ""));
}

void VykAuth::setLogin(const AuthClientLoginData& login) {
  UserGameId = login.userGameId;
  Token = login.token;
  Type = Utils::GetEnumFromString(login.type, LoginType::none);
  isBindable = login.isBindable;
}

// --- what the player does there

void VykAuth::begin(bool (AuthClientPlugin::*flow)()) {
  pushCameraFix();
  // Nobody would ever say that it is over.
  if (!(*Plugin.*flow)()) startRoutine(popCameraFixAsync());
}

void VykAuth::login() { begin(&AuthClientPlugin::Login); }
void VykAuth::silentLogin() { Plugin->SilentLogin(); }
void VykAuth::show() { begin(&AuthClientPlugin::ShowOverlay); }
void VykAuth::bind(const std::string& email) {
  Plugin->SuggestEmail(email);
  begin(&AuthClientPlugin::Bind);
}
// It asks the player nothing and tells nobody that it is over, so that nothing has to rest meanwhile.
void VykAuth::logout() { Plugin->Logout(); }
void VykAuth::getSupport(const std::string& letter) {
  Plugin->ClearCSRFiles();
  attachFiles(letter);
  begin(&AuthClientPlugin::GetSupport);
}

// --- what rests meanwhile

void VykAuth::pushCameraFix() {
  if (heldWorld_ || !trackUICameras_.empty()) return;  // what rests already keeps its first state
  for (EventCamera* camera : engine().scene().all<EventCamera>(Inactive::include)) {
    trackUICameras_.push_back(
        {camera, camera->useMouse, camera->useTouch, camera->useKeyboard, camera->useController});
    camera->useMouse = camera->useTouch = camera->useKeyboard = camera->useController = false;
  }
  heldWorld_ = WorldPort::current().holdTouches();
}

Routine<> VykAuth::popCameraFixAsync() {
  co_await nextFrame();  // the touch that closed the overlay is not meant for what lay behind
  for (const auto& [camera, useMouse, useTouch, useKeyboard, useController] : trackUICameras_) {
    if (!camera) continue;
    camera->useMouse = useMouse;
    camera->useTouch = useTouch;
    camera->useKeyboard = useKeyboard;
    camera->useController = useController;
  }
  trackUICameras_.clear();
  heldWorld_.reset();
}

// --- what goes with a request for support

void VykAuth::attachFiles(const std::string& letter) {
  Plugin->AddCSRFile("letter.txt", letter);
  CSRReport report;
  report.userGameId = UserGameId;
  attachFacts(report);
  for (const auto& [alias, path] : report.fileLocations) {
    Plugin->AddCSRFile(alias + "/" + path, VFS::LoadStringFromFile(alias, "", path).value_or(""));
  }
  for (const auto& [name, text] : report.manualFiles) Plugin->AddCSRFile("manual/" + name, text);
}

}  // namespace quav
