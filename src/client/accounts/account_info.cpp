#include "client/accounts/account_info.h"

#include <algorithm>

#include "json/json_array.h"

namespace quav {
namespace {

std::string text(const JsonObject& json, const char* key) { return json.getString(key).value_or(""); }

template <class T>
std::vector<T> listOf(const JsonObject& json, const char* key) {
  std::vector<T> list;
  if (!json.containsKey(key)) return list;
  for (const JsonObject& one : json.getJsonArray(key).objects()) list.emplace_back(one);
  return list;
}

}  // namespace

VykAuthLogin::VykAuthLogin(const JsonObject& json)
    : username(text(json, "username")), password(text(json, "password")), type(text(json, "type")) {}

AuthAccount::AuthAccount(const JsonObject& json)
    : userGameId(text(json, "user_game_id")),
      token(text(json, "token")),
      loginList(listOf<VykAuthLogin>(json, "logins")) {
  if (json.containsKey("last_login")) lastLogin.emplace(json.getJsonObject("last_login"));
}

AccountInfo::AccountInfo(const JsonObject& json)
    : currentUserGameId(text(json, "currentUserGameId")),
      accountList(listOf<AuthAccount>(json, "accounts")) {}

const AuthAccount* AccountInfo::currentAccount() const {
  const auto found = std::ranges::find(accountList, currentUserGameId, &AuthAccount::userGameId);
  return found == accountList.end() || currentUserGameId.empty() ? nullptr : &*found;
}

}  // namespace quav
