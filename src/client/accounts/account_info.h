#pragma once

#include <optional>
#include <string>
#include <vector>

#include "json/json_object.h"

namespace quav {

// The accounts that have played on this device, as versions before the login overlay kept them. They are only
// read, so that the overlay can take them over; whatever is missing stays empty.

constexpr const char* accountInfoFile = "accountInfo.txt";  // beside the folders of the saves
constexpr const char* accountInfoSet = "accountInfo";       // in the secure store, where that file is missing

struct VykAuthLogin {
  VykAuthLogin() = default;
  explicit VykAuthLogin(const JsonObject& json);

  std::string username, password;
  std::string type;  // "anon", "gc", "gp", "amazon" or "email"
};

struct AuthAccount {
  explicit AuthAccount(const JsonObject& json);

  std::string userGameId, token;
  std::optional<VykAuthLogin> lastLogin;
  std::vector<VykAuthLogin> loginList;
};

struct AccountInfo {
  explicit AccountInfo(const JsonObject& json);
  const AuthAccount* currentAccount() const;  // who played last; none when that account is not in the list

  std::string currentUserGameId;
  std::vector<AuthAccount> accountList;
};

}  // namespace quav
