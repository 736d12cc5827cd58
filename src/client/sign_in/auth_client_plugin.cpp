#include "client/sign_in/auth_client_plugin.h"

#include <algorithm>

#include "base/log.h"
#include "base/numbers.h"
#include "base/text.h"
#include "engine/assets/assets.h"
#include "engine/platform/login_overlay.h"
#include "engine/platform/platform.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "foundation/util/utils.h"
#include "json/json_builders.h"
#include "json/json_serializer.h"

namespace quav {
namespace {

constexpr int ageOfConsent = 14;

std::vector<std::string> fieldsOf(std::string_view text) {
  std::vector<std::string> fields;
  for (;;) {
    const std::size_t comma = text.find(',');
    fields.emplace_back(text.substr(0, comma));
    if (comma == text.npos) return fields;
    text.remove_prefix(comma + 1);
  }
}

// Throws for anything but the two words.
bool truthOf(const std::string& word) {
  const std::string lower = toLower(word);
  if (lower != "true" && lower != "false") throw FormatError("neither true nor false");
  return lower == "true";
}

// A message that does not read is dropped. What it says may be secret, and never stands in the log.
template <class Read>
void readMessage(const char* name, std::string_view text, std::size_t count, const Read& read) {
  const std::vector<std::string> fields = fieldsOf(text);
  try {
    if (fields.size() < count) throw FormatError("it is too short");
    read(fields);
  } catch (const FormatError& error) {
    Log::error("The login overlay's message {} cannot be read: {}", name, error.what());
  }
}

}  // namespace

void AuthClientPlugin::describe(TypeBuilder<AuthClientPlugin>& type) {
  type.base<Component>();
  type.fields<&AuthClientPlugin::LoadingScreenEnabled, &AuthClientPlugin::SilentLoginLoadingScreenEnabled>();
  type.operation("OnLogin", &AuthClientPlugin::tellLogin);
  type.operation("OnLoginCancel", &AuthClientPlugin::tellLoginCancel);
  type.operation("OnBind", &AuthClientPlugin::tellBind);
  type.operation("OnBindCancel", &AuthClientPlugin::tellBindCancel);
  type.operation("OnError", &AuthClientPlugin::tellError);
  type.operation("OnNativeLogout", &AuthClientPlugin::tellNativeLogout);
  type.operation("OnCloudUserChange", &AuthClientPlugin::tellCloudUserChange);
  type.operation("OnOverlayLogout", &AuthClientPlugin::tellOverlayLogout);
  type.operation("OnOverlayFinished", &AuthClientPlugin::tellOverlayFinished);
  type.operation("OnShowComplete", &AuthClientPlugin::tellShowComplete);
}

void AuthClientPlugin::Initialize(const std::string& legacyAccounts) {
  if (std::exchange(initialized_, true)) return;
  overlay()->setReceiver(object().name());
  overlay()->adopt(legacyAccounts);
}

LoginOverlay* AuthClientPlugin::overlay() const {
  if (initialized_) return &engine().platform().loginOverlay();
  Log::error("Error: Not Initialized");
  return nullptr;
}

bool AuthClientPlugin::begin(void (LoginOverlay::*flow)()) {
  LoginOverlay* overlay = this->overlay();
  if (overlay) (overlay->*flow)();
  return overlay != nullptr;
}

bool AuthClientPlugin::beginVisibly(void (LoginOverlay::*flow)()) {
  if (initialized_) ShowLoadingScreen();
  return begin(flow);
}

bool AuthClientPlugin::Login() { return beginVisibly(&LoginOverlay::login); }
bool AuthClientPlugin::SilentLogin() {
  return SilentLoginLoadingScreenEnabled ? beginVisibly(&LoginOverlay::silentLogin)
                                         : begin(&LoginOverlay::silentLogin);
}
bool AuthClientPlugin::ShowOverlay() { return beginVisibly(&LoginOverlay::showAccount); }
bool AuthClientPlugin::Bind() { return beginVisibly(&LoginOverlay::bind); }
bool AuthClientPlugin::GetSupport() { return beginVisibly(&LoginOverlay::showSupport); }
bool AuthClientPlugin::Logout() { return begin(&LoginOverlay::logout); }

bool AuthClientPlugin::IsLoggedOut() const {
  const LoginOverlay* overlay = this->overlay();
  return overlay && overlay->isLoggedOut();
}
bool AuthClientPlugin::HasSaveData() const {
  const LoginOverlay* overlay = this->overlay();
  return overlay && overlay->hasSavedLogin();
}
bool AuthClientPlugin::BeginAnew() {
  LoginOverlay* overlay = this->overlay();
  return overlay && overlay->beginAnew();
}
void AuthClientPlugin::ClearSaveData() { begin(&LoginOverlay::forgetSavedLogin); }
void AuthClientPlugin::ClearCloudSaveData() { begin(&LoginOverlay::forgetCloudLogin); }
void AuthClientPlugin::ClearCSRFiles() { begin(&LoginOverlay::clearAttached); }

std::optional<LastLoginData> AuthClientPlugin::LastLogin() const {
  const LoginOverlay* overlay = this->overlay();
  const std::string text = overlay ? overlay->lastLogin().value_or("") : "";
  const Value json = JsonSerializer::Decode(text);
  if (!json.isTable()) return {};
  const JsonObject login(json);
  return LastLoginData{login.getString("userGameId").value_or(""), login.getInt("consentAge")};
}

bool AuthClientPlugin::IsChild() const {
  const auto last = LastLogin();
  return !last || last->consentAge < ageOfConsent;
}

void AuthClientPlugin::SetUserGameDatas(const std::vector<UserGameData>& all) {
  LoginOverlay* overlay = this->overlay();
  if (!overlay) return;
  JsonArrayBuilder users;
  for (const UserGameData& user : all) {
    JsonArrayBuilder values;
    for (const auto& [name, value, canDisplay] : user.gameData) {
      values.add(JsonObjectBuilder().add("name", name).add("value", value).add("canDisplay", canDisplay));
    }
    users.add(JsonObjectBuilder().add("userGameId", user.userGameId).add("gameData", values));
  }
  overlay->setUsers(JsonObjectBuilder().add("users", users).build().ToString());
}

void AuthClientPlugin::SuggestEmail(const std::string& address) {
  if (LoginOverlay* overlay = this->overlay()) overlay->suggestEmail(address);
}

void AuthClientPlugin::SetFaqUrl(const std::string& address) {
  if (LoginOverlay* overlay = this->overlay()) overlay->setFaqAddress(address);
}

void AuthClientPlugin::AddCSRFile(const std::string& path, std::string_view content) {
  if (LoginOverlay* overlay = this->overlay()) overlay->attach(path, std::string(content));
}

// --- while the player waits

void AuthClientPlugin::ShowLoadingScreen() {
  if (loadingScreen_ || !LoadingScreenEnabled) return;
  const auto circle = engine().assets().find<Template>("menus/login_loading");
  if (!circle) return;
  loadingScreen_ = circle->copy(scene());
  loadingScreen_->setKept(true);
}

void AuthClientPlugin::HideLoadingScreen() {
  if (loadingScreen_) loadingScreen_->destroy();
}

void LoadingCircle::describe(TypeBuilder<LoadingCircle>& type) {
  type.base<Component>();
  type.fields<&LoadingCircle::rotateSpeed_>();
}

void LoadingCircle::OnFrame() {
  const float angle = glm::radians(rotateSpeed_ * static_cast<float>(engine().delta()));
  Transform& place = object().transform();
  place.setRotation(place.rotation() * glm::angleAxis(angle, Vec3(0, 0, 1)));
}

// --- what the overlay tells

void AuthClientPlugin::tellOverlayFinished(std::string) {
  HideLoadingScreen();
  OnFinished();
}

void AuthClientPlugin::tellLogin(std::string text) {
  std::optional<AuthClientLoginData> login;
  readMessage("OnLogin", text, 7, [&](const std::vector<std::string>& fields) {
    login = {fields[1],          fields[0],          fields[2],         fields[3],
             truthOf(fields[4]), truthOf(fields[5]), truthOf(fields[6])};
  });
  if (login) OnLoginSuccess(*login);
}

void AuthClientPlugin::tellBind(std::string text) {
  readMessage("OnBind", text, 3, [&](const auto& fields) { OnBindSuccess(fields[0], fields[1], fields[2]); });
}

void AuthClientPlugin::tellNativeLogout(std::string text) {
  readMessage("OnNativeLogout", text, 2,
              [&](const auto& fields) { OnNativeUserLogout(fields[0], fields[1]); });
}

void AuthClientPlugin::tellError(std::string text) {
  readMessage("OnError", text, 2, [&](const std::vector<std::string>& fields) {
    const auto code = parseNumber<std::int32_t>(fields[0]);
    const bool isKnown = code >= 0 && code <= static_cast<int>(AuthClientError::AC_ERROR_INVALID_ACTION);
    OnLoginError(isKnown ? static_cast<AuthClientError>(code) : AuthClientError::AC_ERROR_NONE, fields[1]);
  });
}

}  // namespace quav
