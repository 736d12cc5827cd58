#include "client/accounts/old_vyk_auth.h"

#include <algorithm>
#include <array>
#include <utility>

#include "base/containers.h"
#include "base/log.h"
#include "client/accounts/account_info.h"
#include "client/saves/player_files.h"
#include "foundation/files/secure_storage.h"
#include "foundation/files/vfs.h"
#include "foundation/util/utils.h"
#include "json/json_serializer.h"
#include "model/ports/metrics_port.h"

namespace quav {
namespace {

constexpr const char* accountsAlias = "accounts";
constexpr const char* accountsFile = "account";  // and what the secure store calls it

// How logins of a type are named in files, and everywhere else.
constexpr std::array<std::pair<const char*, const char*>, 5> loginTypes{{{"ANONYMOUS", "anon"},
                                                                         {"GAME_CENTER", "gc"},
                                                                         {"GOOGLE_PLAY", "gp"},
                                                                         {"AMAZON", "amazon"},
                                                                         {"EMAIL", "email"}}};
std::string typeOfCode(std::string_view code) {
  const auto found = std::ranges::find(loginTypes, code, [](const auto& type) { return type.second; });
  return found == loginTypes.end() ? "UNKNOWN" : found->first;
}
std::string codeOfType(std::string_view name) {
  const auto found = std::ranges::find(loginTypes, name, [](const auto& type) { return type.first; });
  return found == loginTypes.end() ? "Unknown" : found->second;
}

void mountAccounts() {
  if (VFS::GetFileSystem(accountsAlias)) return;
  const auto files = std::make_shared<FileSystem>();
  for (const bool older : {true, false})
    files->addDriver(RawFileSystemDriver(Utils::GetSavePath("", false, older)));
  VFS::AddFileSystem(accountsAlias, files);
}

std::optional<JsonObject> objectIn(const std::optional<std::string>& text) {
  const Value json = text ? JsonSerializer::Decode(*text) : Value();
  return json.isTable() ? std::optional(JsonObject(json)) : std::nullopt;
}

// The one piece of a secure set; none when there is no such set.
std::optional<std::string> secureText(const std::string& set, const std::string& name) {
  const auto properties = SecureStorage::getProperties(set);
  const std::string* found = properties ? properties->find(name) : nullptr;
  return found ? std::optional(*found) : std::nullopt;
}

// There are accounts, but not where they should be.
void tellOfLoss(const std::string& set, const std::string& name, const char* type) {
  if (SecureStorage::hasProperties(set) && !secureText(set, name)) {
    MetricsPort::current().LogEvent("account_info_fail", {{"key", set}, {"type", type}});
  }
}

}  // namespace

void OldVykAuth::LoginMethodInfo::jsonKeys(JsonKeys& json) {
  json.key("id", id);
  json.key("type", type, "UNKNOWN");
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
  json.key("lastUsedEmail", lastUsedEmail);
}

void OldVykAuth::initialize(const std::string& accountPrefix) {
  secureName_ = accountPrefix.empty() ? accountsFile : accountPrefix + "_" + accountsFile;
  mountAccounts();
  loadCredentials();
  saveCrentials();
}

const OldVykAuth::LoginMethodInfo* OldVykAuth::getSelectedLoginMethod() const {
  const auto found = std::ranges::find(loginMethods, selectedLoginMethod, &LoginMethodInfo::id);
  return found == loginMethods.end() ? nullptr : &*found;
}

void OldVykAuth::setSelectedLoginMethod(std::int32_t id) {
  selectedLoginMethod = id;
  const LoginMethodInfo* login = getSelectedLoginMethod();
  if (!login) selectedLoginMethod = -1;
  if (login && login->type == "EMAIL") lastUsedEmail = login->username;
  saveCrentials();
}

const OldVykAuth::UserGameInfo* OldVykAuth::getUserGameInfo(const LoginMethodInfo& login) const {
  const auto found = std::ranges::find_if(
      userGameIds, [&](const UserGameInfo& user) { return contains(user.loginIds, login.id); });
  return found == userGameIds.end() ? nullptr : &*found;
}

void OldVykAuth::loadCredentials() {
  const auto plain = objectIn(VFS::LoadStringFromFile(accountsAlias, "", accountsFile));
  const auto secure = objectIn(secureText(secureName_, accountsFile));
  if (!plain) tellOfLoss(secureName_, accountsFile, "new");
  if (!plain && !secure) return adoptOlderAccounts();
  try {
    readRecord(*this, 0, plain ? *plain : *secure);
    if (!plain || !secure) return;
    OldVykAuth secrets;
    readRecord(secrets, 0, *secure);
    for (LoginMethodInfo& login : loginMethods) {
      const auto same = std::ranges::find(secrets.loginMethods, login.id, &LoginMethodInfo::id);
      if (login.password.empty() && same != secrets.loginMethods.end()) login.password = same->password;
    }
    for (UserGameInfo& user : userGameIds) {
      const auto same = std::ranges::find(secrets.userGameIds, user.userGameId, &UserGameInfo::userGameId);
      if (user.token.empty() && same != secrets.userGameIds.end()) user.token = same->token;
    }
  } catch (const Error& error) {
    Log::error("The accounts of older versions cannot be read: {}", error.what());
  }
}

// From the list that still older versions kept.
void OldVykAuth::adoptOlderAccounts() {
  // Nobody plays yet, so the saves have no file system of their own.
  const auto text = VFS::LoadStringFromFile("save", playerStateAlias, accountInfoFile);
  if (!text) {
    MetricsPort::current().LogEvent(
        "file_load_fail", {{"filename", VFS::CreateFilePath(playerStateAlias, "", accountInfoFile)}});
  }
  auto json = objectIn(text);
  if (!json) {
    tellOfLoss(accountInfoSet, accountInfoSet, "old");
    json = objectIn(secureText(accountInfoSet, accountInfoSet));
  }
  if (!json) return;
  const AccountInfo older(*json);
  const AuthAccount* current = older.currentAccount();
  for (const AuthAccount& account : older.accountList) {
    UserGameInfo& user = userGameIds.emplace_back();
    user.userGameId = account.userGameId;
    user.token = account.token;
    for (const auto& [username, password, code] : account.loginList) {
      const auto id = static_cast<std::int32_t>(loginMethods.size());
      loginMethods.push_back({id, typeOfCode(code), username, password});
      user.loginIds.push_back(id);
      const bool isLast = current && current->lastLogin && account.userGameId == current->userGameId &&
                          typeOfCode(code) == typeOfCode(current->lastLogin->type);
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
                   .add("type", codeOfType(login.type)));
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
