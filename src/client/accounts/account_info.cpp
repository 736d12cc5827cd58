#include "client/accounts/account_info.h"

#include <algorithm>

#include "base/containers.h"
#include "base/log.h"
#include "json/json_array.h"
#include "json/json_builders.h"

namespace quav {
namespace {

std::string text(const JsonObject& json, const char* key) { return json.getString(key).value_or(""); }

void addUnlessEmpty(JsonObjectBuilder& json, const char* key, const std::string& text) {
  if (!text.empty()) json.add(key, text);
}

}  // namespace

// --- a login

VykAuthLogin::VykAuthLogin(const JsonObject& json)
    : username(text(json, "username")), password(text(json, "password")), type(text(json, "type")) {}

JsonObject VykAuthLogin::toJson() const {
  JsonObjectBuilder json;
  addUnlessEmpty(json, "username", username);
  addUnlessEmpty(json, "type", type);
  return json.build();
}

// --- an account

AuthAccount::AuthAccount(const JsonObject& json)
    : userGameId(text(json, "user_game_id")), token(text(json, "token")) {
  if (json.containsKey("last_login")) lastLogin.emplace(json.getJsonObject("last_login"));
  if (!json.containsKey("logins")) return;
  loginList.emplace();
  for (const JsonObject& login : json.getJsonArray("logins").objects()) loginList->emplace_back(login);
}

JsonObject AuthAccount::toJson(bool saveToken) const {
  JsonObjectBuilder json;
  addUnlessEmpty(json, "user_game_id", userGameId);
  if (lastLogin) json.add("last_login", lastLogin->toJson());
  if (saveToken) addUnlessEmpty(json, "token", token);
  if (!loginList) return json.build();
  JsonArrayBuilder logins;
  for (const VykAuthLogin& login : *loginList) logins.add(login.toJson());
  return json.add("logins", logins).build();
}

const VykAuthLogin* AuthAccount::getLogin(std::string_view username, std::string_view type) const {
  if (!loginList) return nullptr;
  const auto found = std::ranges::find_if(*loginList, [&](const VykAuthLogin& login) {
    return login.username == username && login.type == type;
  });
  return found == loginList->end() ? nullptr : &*found;
}

bool AuthAccount::loginExists(const VykAuthLogin& login) const {
  return loginList && contains(*loginList, login);
}

void AuthAccount::addLogin(const VykAuthLogin& login) {
  if (loginExists(login)) return;
  if (!loginList) loginList.emplace();
  loginList->push_back(login);
}

// --- all of them

AccountInfo::AccountInfo(const JsonObject& json) {
  if (!json.containsKey("accounts")) return;
  accountList.emplace();
  for (const JsonObject& account : json.getJsonArray("accounts").objects())
    accountList->push_back(std::make_shared<AuthAccount>(account));
  if (const std::string current = text(json, "currentUserGameId"); !current.empty())
    currentAccount = findAccountByUserGameId(current);
}

JsonObject AccountInfo::toJson(bool saveToken) const {
  JsonObjectBuilder json;
  if (currentAccount) json.add("currentUserGameId", currentAccount->userGameId);
  if (!accountList) return json.build();
  JsonArrayBuilder accounts;
  for (const AuthAccountPtr& account : *accountList) accounts.add(account->toJson(saveToken));
  return json.add("accounts", accounts).build();
}

template <class Fits>
AuthAccountPtr AccountInfo::first(const Fits& fits) const {
  if (!accountList) return nullptr;
  const auto found = std::ranges::find_if(*accountList, fits);
  return found == accountList->end() ? nullptr : *found;
}

AuthAccountPtr AccountInfo::findAccountByUserGameId(std::string_view id) const {
  return first([=](const AuthAccountPtr& account) { return account->userGameId == id; });
}
AuthAccountPtr AccountInfo::findAccountWithLogin(const VykAuthLogin& login) const {
  return first([&](const AuthAccountPtr& account) { return account->loginExists(login); });
}
AuthAccountPtr AccountInfo::findAccountWithLogin(std::string_view username, std::string_view type) const {
  return first([=](const AuthAccountPtr& account) { return account->loginExists(username, type); });
}
AuthAccountPtr AccountInfo::getUnboundAccount() const {
  return first([](const AuthAccountPtr& account) {
    return account->loginList && account->loginList->size() == 1 && account->lastLogin &&
           account->lastLogin->type == "anon";
  });
}

std::vector<std::string> AccountInfo::getUsernames(std::string_view type) const {
  std::vector<std::string> names;
  if (!accountList) return names;
  for (const AuthAccountPtr& account : *accountList) {
    if (!account->loginList) {
      Log::info("getUsernames() loginList is null");
      return names;
    }
    for (const VykAuthLogin& login : *account->loginList) {
      if (login.type.empty()) {
        Log::info("getUsernames() login type is null");
        return names;
      }
      if (login.type == type) names.push_back(login.username);
    }
  }
  return names;
}

std::vector<std::string> AccountInfo::getGameIds() const {
  std::vector<std::string> ids;
  if (!accountList) return ids;
  for (const AuthAccountPtr& account : *accountList) ids.push_back(account->userGameId);
  return ids;
}

bool AccountInfo::isCurrentAccount(const VykAuthLogin& login) const {
  return currentAccount && currentAccount->loginExists(login);
}

void AccountInfo::addAccount(const AuthAccountPtr& account) {
  const auto isTaken = [this](const VykAuthLogin& login) { return findAccountWithLogin(login) != nullptr; };
  if (account->loginList && std::ranges::any_of(*account->loginList, isTaken)) return;
  if (!accountList) accountList.emplace();
  accountList->push_back(account);
}

void AccountInfo::deleteAccount(AuthAccountPtr account) {
  if (!account || !accountList) return;
  std::erase(*accountList, account);
  if (currentAccount && currentAccount->userGameId == account->userGameId) currentAccount.reset();
}

void AccountInfo::clear() {
  if (accountList) accountList->clear();
  currentAccount.reset();
}

}  // namespace quav
