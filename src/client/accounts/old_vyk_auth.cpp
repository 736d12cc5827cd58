#include "client/accounts/old_vyk_auth.h"

#include <algorithm>
#include <iterator>

#include "base/containers.h"
#include "base/log.h"
#include "client/accounts/account_info.h"
#include "client/saves/player_files.h"
#include "engine/engine.h"
#include "engine/platform/device.h"
#include "engine/platform/platform.h"
#include "foundation/files/secure_storage.h"
#include "foundation/files/vfs.h"
#include "foundation/util/utils.h"
#include "json/json_serializer.h"
#include "model/ports/metrics_port.h"

namespace quav {
namespace {

constexpr const char* accountsAlias = "accounts";
constexpr const char* accountsFile = "account";  // and what the secure store calls it

void mountAccounts() {
  if (VFS::GetFileSystem(accountsAlias)) return;
  const auto files = std::make_shared<FileSystem>();
  for (const bool older : {true, false})
    files->addDriver(RawFileSystemDriver(Utils::GetSavePath("", false, older)));
  VFS::AddFileSystem(accountsAlias, files);
}

// The one piece of a secure set; none when there is no such set.
std::optional<std::string> secureText(const std::string& set, const std::string& name) {
  const auto properties = SecureStorage::getProperties(set);
  const std::string* found = properties ? properties->find(name) : nullptr;
  return found ? std::optional(*found) : std::nullopt;
}

// There are accounts, but not where they should be.
bool isLost(const std::string& set, const std::string& name) {
  return SecureStorage::hasProperties(set) && !secureText(set, name);
}

// None for what is no store of accounts.
std::optional<JsonObject> storeIn(const std::optional<std::string>& text) {
  const auto json = StringToJsonObject(text);
  try {
    OldVykAuth store;
    if (json) readRecord(store, 0, *json);
    return json;
  } catch (const Error& error) {
    Log::error("The accounts of older versions cannot be read: {}", error.what());
    return {};
  }
}

// The list that still older versions kept; none without one.
std::optional<AccountInfo> LoadAccountInfo() {
  MetricsPort& metrics = MetricsPort::current();
  // Nobody plays yet, so the saves have no file system of their own.
  const auto text = VFS::LoadStringFromFile("save", playerStateAlias, accountInfoFile);
  if (!text) {
    metrics.LogEvent("file_load_fail",
                     {{"filename", VFS::CreateFilePath(playerStateAlias, "", accountInfoFile)}});
  }
  auto json = StringToJsonObject(text);
  if (!json) {
    if (isLost(accountInfoSet, accountInfoSet))
      metrics.LogEvent("account_info_fail", {{"key", accountInfoSet}, {"type", "old"}});
    json = StringToJsonObject(secureText(accountInfoSet, accountInfoSet));
  }
  return json ? std::optional<AccountInfo>(*json) : std::nullopt;
}

template <class List, class Fits>
auto firstOf(const List& list, const Fits& fits) {
  const auto found = std::ranges::find_if(list, fits);
  return found == list.end() ? nullptr : &*found;
}

}  // namespace

std::optional<JsonObject> StringToJsonObject(const std::optional<std::string>& text) {
  const Value json = text ? JsonSerializer::Decode(*text) : Value();
  return json.isTable() ? std::optional(JsonObject(json)) : std::nullopt;
}

void OldVykAuth::LoginMethodInfo::jsonKeys(JsonKeys& json) {
  json.key("id", id);
  std::string typeName = nameOf(type);
  json.key("type", typeName, "UNKNOWN");
  if (json.reading()) type = Utils::GetEnumFromString<LoginTypeEnum>(typeName);
  json.key("username", username);
  json.keyUnlessEmpty("password", password);
}
void OldVykAuth::DeviceInfo::jsonKeys(JsonKeys& json) {
  json.key("deviceId", deviceId);
  json.key("advertisingId", advertisingId);
  json.key("osVersion", osVersion);
}
void OldVykAuth::UserGameInfo::jsonKeys(JsonKeys& json) {
  json.key("userGameId", userGameId);
  json.keyUnlessEmpty("token", token);
  json.key("loginIds", loginIds, {});
  if (json.reading() ? json.reading()->containsKey("deviceInfo") : deviceInfo.has_value())
    json.key("deviceInfo", deviceInfo);
}
void OldVykAuth::jsonKeys(JsonKeys& json) {
  json.key("loginMethods", loginMethods, {});
  json.key("userGameIds", userGameIds, {});
  json.key("selectedLoginMethod", selectedLoginMethod);
  // It only saves some typing, so whatever else stands there costs nobody a login.
  if (json.writing() || json.reading()->get("lastUsedEmail").isText())
    json.key("lastUsedEmail", lastUsedEmail);
}

void OldVykAuth::UserGameInfo::addLoginId(std::int32_t id) {
  if (!contains(loginIds, id)) loginIds.push_back(id);
}

void OldVykAuth::initialize(const std::string& accountPrefix) {
  secureName_ = accountPrefix.empty() ? accountsFile : accountPrefix + "_" + accountsFile;
  selectedLoginMethod = -1;
  mountAccounts();
  loadCredentials();
  saveCrentials();
}

// --- who plays

const OldVykAuth::LoginMethodInfo* OldVykAuth::getSelectedLoginMethod() const {
  if (selectedLoginMethod < 0) return nullptr;
  return firstOf(loginMethods, [this](const auto& login) { return login.id == selectedLoginMethod; });
}

std::string OldVykAuth::getSelectedUserGameID() const {
  const LoginMethodInfo* login = getSelectedLoginMethod();
  const UserGameInfo* user = login ? getUserGameInfo(*login) : nullptr;
  return user ? user->userGameId : "";
}

void OldVykAuth::setSelectedLoginMethod(const LoginMethodInfo* login) {
  const LoginMethodInfo* known = !login ? nullptr : firstOf(loginMethods, [=](const auto& one) {
    return one.id == login->id && one.username == login->username && one.type == login->type;
  });
  selectedLoginMethod = known ? static_cast<std::int32_t>(known - loginMethods.data()) : -1;
  if (known && known->type == LoginTypeEnum::EMAIL) lastUsedEmail = known->username;
  saveCrentials();
}

void OldVykAuth::setLastUsedEmail(const std::string& email) {
  lastUsedEmail = email;
  saveCrentials();
}

// --- logins

const OldVykAuth::LoginMethodInfo* OldVykAuth::findLogin(const std::string& username,
                                                         LoginTypeEnum type) const {
  return firstOf(loginMethods,
                 [&](const auto& login) { return login.username == username && login.type == type; });
}

const OldVykAuth::LoginMethodInfo* OldVykAuth::getLoginMethodInfo(const LoginMethod& method) const {
  return findLogin(method.playerId, method.loginType);
}

std::vector<OldVykAuth::LoginMethodInfo> OldVykAuth::loginsOf(const UserGameInfo& user) const {
  std::vector<LoginMethodInfo> logins;
  for (const std::int32_t id : user.loginIds) {
    if (id >= 0 && id < std::ssize(loginMethods))
      logins.push_back(loginMethods[static_cast<std::size_t>(id)]);
  }
  return logins;
}
std::vector<OldVykAuth::LoginMethodInfo> OldVykAuth::getLoginMethodInfos(
    const std::string& userGameId) const {
  const UserGameInfo* user = getUserGameInfo(userGameId);
  return user ? loginsOf(*user) : std::vector<LoginMethodInfo>();
}

const OldVykAuth::LoginMethodInfo* OldVykAuth::getAnonymousLogin() const {
  return firstOf(loginMethods, [](const auto& login) { return login.type == LoginTypeEnum::ANONYMOUS; });
}
const OldVykAuth::LoginMethodInfo* OldVykAuth::getEmailLogin(const std::string& email) const {
  return findLogin(email, LoginTypeEnum::EMAIL);
}
bool OldVykAuth::hasLoginMethod(LoginTypeEnum type) const {
  return contains(loginMethods, type, &LoginMethodInfo::type);
}

std::optional<LoginMethod> OldVykAuth::GetLoginMethod(LoginTypeEnum type, const std::string& username,
                                                      const std::string& password) const {
  switch (type) {
    case LoginTypeEnum::UNKNOWN:
      break;
    case LoginTypeEnum::ANONYMOUS: {
      const LoginMethodInfo* known = getAnonymousLogin();
      return known ? AnonymousLoginMethod(known->username, known->password) : AnonymousLoginMethod("", "");
    }
    case LoginTypeEnum::GAME_CENTER:
      return GameCenterLoginMethod();
    case LoginTypeEnum::GOOGLE_PLAY:
      return GooglePlayLoginMethod();
    case LoginTypeEnum::AMAZON:
      return AmazonLoginMethod();
    case LoginTypeEnum::EMAIL:
      return EmailLoginMethod(username, password);
  }
  return {};
}
std::optional<LoginMethod> OldVykAuth::GetLoginMethod(const LoginMethodInfo& login) const {
  return GetLoginMethod(login.type, login.username, login.password);
}

// --- accounts

std::vector<std::string> OldVykAuth::getUserGameIds() const {
  std::vector<std::string> ids;
  for (const UserGameInfo& user : userGameIds) ids.push_back(user.userGameId);
  return ids;
}

std::vector<OldVykAuth::UserGameInfo> OldVykAuth::getUserGameIds(const LoginMethod& method) const {
  std::vector<UserGameInfo> users;
  const LoginMethodInfo* login = getLoginMethodInfo(method);
  if (!login) return users;
  std::ranges::copy_if(userGameIds, std::back_inserter(users),
                       [=](const UserGameInfo& user) { return contains(user.loginIds, login->id); });
  return users;
}

const OldVykAuth::UserGameInfo* OldVykAuth::getUserGameInfo(const std::string& userGameId) const {
  return firstOf(userGameIds, [&](const UserGameInfo& user) { return user.userGameId == userGameId; });
}
const OldVykAuth::UserGameInfo* OldVykAuth::getUserGameInfo(const LoginMethod& method) const {
  const LoginMethodInfo* login = getLoginMethodInfo(method);
  return login ? getUserGameInfo(*login) : nullptr;
}
const OldVykAuth::UserGameInfo* OldVykAuth::getUserGameInfo(const LoginMethodInfo& login) const {
  return firstOf(userGameIds, [&](const UserGameInfo& user) {
    return std::ranges::any_of(loginsOf(user), [&](const LoginMethodInfo& one) {
      return one.username == login.username && one.type == login.type;
    });
  });
}

// --- the device

OldVykAuth::DeviceInfo OldVykAuth::getCurrentDeviceInfo() {
  const Device& device = Engine::current().platform().device();
  return {device.id, device.advertisingId, device.release};
}

bool OldVykAuth::needDeviceInfoUpdate(const std::string& username, LoginTypeEnum type) const {
  const LoginMethodInfo* login = findLogin(username, type);
  const UserGameInfo* user = login ? getUserGameInfo(*login) : nullptr;
  return !user || user->deviceInfo != getCurrentDeviceInfo();
}

// --- who is signed in

bool OldVykAuth::isLoggedIn(const UserGameInfo& user) const {
  return lastLoggedIn && lastLoggedIn->user.userGameId == user.userGameId;
}
bool OldVykAuth::isLoggedIn(const LoginMethodInfo& login) const {
  return lastLoggedIn && lastLoggedIn->login.type == login.type &&
         lastLoggedIn->login.username == login.username;
}

// --- where it is kept

void OldVykAuth::loadCredentials() {
  loginMethods.clear();
  userGameIds.clear();
  const auto plain = storeIn(VFS::LoadStringFromFile(accountsAlias, "", accountsFile));
  const auto secure = storeIn(secureText(secureName_, accountsFile));
  if (!plain && SendMetricEvent) {
    SendMetricEvent("file_load_fail", {{"filename", accountsFile}});
    if (isLost(secureName_, accountsFile))
      SendMetricEvent("account_info_fail", {{"key", secureName_}, {"type", "new"}});
  }
  try {
    if (!plain && !secure) return adoptOlderAccounts();
    readRecord(*this, 0, plain ? *plain : *secure);
    if (!plain || !secure) return;
    OldVykAuth secrets;
    readRecord(secrets, 0, *secure);
    for (LoginMethodInfo& login : loginMethods) {
      const auto same = std::ranges::find(secrets.loginMethods, login.id, &LoginMethodInfo::id);
      if (login.password.empty() && same != secrets.loginMethods.end()) login.password = same->password;
    }
    for (UserGameInfo& user : userGameIds) {
      const UserGameInfo* same = secrets.getUserGameInfo(user.userGameId);
      if (user.token.empty() && same) user.token = same->token;
    }
  } catch (const Error& error) {
    Log::error("The accounts of older versions cannot be read: {}", error.what());
  }
}

void OldVykAuth::adoptOlderAccounts() {
  const std::optional<AccountInfo> older = LoadAccountInfo();
  if (!older || !older->accountList) return;
  const AuthAccountPtr& current = older->currentAccount;
  for (const AuthAccountPtr& account : *older->accountList) {
    UserGameInfo& user = userGameIds.emplace_back();
    user.userGameId = account->userGameId;
    user.token = account->token;
    for (const auto& [username, password, code] : account->loginList.value_or(std::vector<VykAuthLogin>())) {
      const auto id = static_cast<std::int32_t>(loginMethods.size());
      const LoginTypeEnum type = ConvertToLoginTypeEnum(code);
      loginMethods.push_back({id, type, username, password});
      user.addLoginId(id);
      const bool isLast = current && current->lastLogin && account->userGameId == current->userGameId &&
                          type == ConvertToLoginTypeEnum(current->lastLogin->type);
      if (isLast) selectedLoginMethod = id;
    }
  }
}

void OldVykAuth::saveCrentials() const {
  // Written now, it would lose the secrets that the next run may be able to read.
  if (SecureStorage::hasProperties(secureName_) && !SecureStorage::getProperties(secureName_)) return;
  OldVykAuth open = *this;
  const std::string complete = recordBuilder(open).build().ToString();
  if (!SecureStorage::setProperties(secureName_, {{accountsFile, complete}}))
    return;  // the file may have them
  for (LoginMethodInfo& login : open.loginMethods) login.password.clear();
  for (UserGameInfo& user : open.userGameIds) user.token.clear();
  VFS::SaveStringToFile(accountsAlias, "", accountsFile, recordBuilder(open).build().ToString());
}

std::string OldVykAuth::convertDataToAuthClientFormat() const {
  JsonArrayBuilder logins, accounts;
  for (const LoginMethodInfo& login : loginMethods) {
    logins.add(JsonObjectBuilder()
                   .add("id", login.id)
                   .add("username", login.username)
                   .add("password", login.password)
                   .add("type", ConvertLoginTypeEnumToLoginType(login.type)));
  }
  for (const UserGameInfo& user : userGameIds) {
    JsonObjectBuilder account;
    account.add("acountId", "UNKNOWN")
        .add("userGameIds", JsonArrayBuilder().add(user.userGameId))
        .add("loginIds", asJson(user.loginIds));
    if (user.deviceInfo) account.add("deviceInfo", asJson(*user.deviceInfo));
    accounts.add(account);
  }
  return JsonObjectBuilder()
      .add("logins", logins)
      .add("accounts", accounts)
      .add("lastLoginId", std::max(selectedLoginMethod, 0))
      .add("autoLogin", selectedLoginMethod != -1)
      .add("lastEmail", lastUsedEmail)
      .add("lastEmailPassword", "")
      .build()
      .ToString();
}

}  // namespace quav
