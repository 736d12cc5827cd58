#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "json/json_object.h"

namespace quav {

// The accounts that have played on this device, as versions before the login overlay kept them, so that the
// overlay can take them over. An empty text and a missing one are the same.

constexpr const char* accountInfoFile = "accountInfo.txt";  // beside the folders of the saves
constexpr const char* accountInfoSet = "accountInfo";       // in the secure store, where that file is missing

struct VykAuthLogin {
  VykAuthLogin() = default;
  VykAuthLogin(std::string username, std::string password, std::string type)
      : username(std::move(username)), password(std::move(password)), type(std::move(type)) {}
  explicit VykAuthLogin(const JsonObject& json);
  JsonObject toJson() const;  // never with the password
  bool operator==(const VykAuthLogin&) const = default;

  std::string username, password;
  std::string type;  // "anon", "gc", "gp", "amazon" or "email"
};

struct AuthAccount {
  explicit AuthAccount(std::string userGameId) : userGameId(std::move(userGameId)) {}
  explicit AuthAccount(const JsonObject& json);
  JsonObject toJson(bool saveToken) const;

  const VykAuthLogin* getLogin(std::string_view username, std::string_view type) const;  // the first, or none
  bool loginExists(std::string_view username, std::string_view type) const {
    return getLogin(username, type);
  }
  bool loginExists(const VykAuthLogin& login) const;
  void addLogin(const VykAuthLogin& login);  // once
  void useLogin(const VykAuthLogin& login) { lastLogin = login; }

  std::string userId;  // not kept
  std::string userGameId, token;
  std::optional<VykAuthLogin> lastLogin;
  std::optional<std::vector<VykAuthLogin>> loginList;
};
using AuthAccountPtr = std::shared_ptr<AuthAccount>;

class AccountInfo {
 public:
  explicit AccountInfo(const JsonObject& json);
  JsonObject toJson(bool saveToken) const;

  // --- each gives the first that fits, or none
  AuthAccountPtr findAccountByUserGameId(std::string_view id) const;
  AuthAccountPtr findAccountWithLogin(const VykAuthLogin& login) const;
  AuthAccountPtr findAccountWithLogin(std::string_view username, std::string_view type) const;
  AuthAccountPtr getUnboundAccount() const;  // that only this device can log in to

  std::vector<std::string> getUsernames(std::string_view type) const;
  std::vector<std::string> getGameIds() const;
  bool isCurrentAccount(const VykAuthLogin& login) const;
  bool hasAccount() const { return numAccounts() > 0; }
  std::int32_t numAccounts() const {
    return accountList ? static_cast<std::int32_t>(accountList->size()) : 0;
  }

  void addAccount(const AuthAccountPtr& account);  // unless one of its logins leads to another one
  void deleteAccount(AuthAccountPtr account);
  void useAccount(AuthAccountPtr account) { currentAccount = std::move(account); }
  void clear();

  AuthAccountPtr currentAccount;  // who played last
  std::optional<std::vector<AuthAccountPtr>> accountList;

 private:
  template <class Fits>
  AuthAccountPtr first(const Fits& fits) const;
};

}  // namespace quav
