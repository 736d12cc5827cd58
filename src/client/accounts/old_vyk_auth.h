#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "client/accounts/login_method.h"
#include "model/json_keys.h"

namespace quav {

// The logins and accounts that versions before the login overlay used on this device. They are read at the
// start, so that the overlay can take them over, and kept. The file never holds a password or a token: those
// are in the secure store alone.
class OldVykAuth {
 public:
  // Each environment of the servers has its own.
  void initialize(const std::string& accountPrefix);
  std::string convertDataToAuthClientFormat() const;

  struct LoginMethodInfo {
    void jsonKeys(JsonKeys& json);
    std::int32_t id = 0;
    LoginTypeEnum type = LoginTypeEnum::UNKNOWN;
    std::string username, password;
  };
  struct DeviceInfo {
    void jsonKeys(JsonKeys& json);
    bool operator==(const DeviceInfo&) const = default;
    std::string deviceId, advertisingId, osVersion;
  };
  struct UserGameInfo {
    void jsonKeys(JsonKeys& json);
    void addLoginId(std::int32_t id);  // once
    std::string userGameId, token;
    std::vector<std::int32_t> loginIds;
    std::optional<DeviceInfo> deviceInfo;
  };

  // --- who plays; each gives the first that fits, or none
  const LoginMethodInfo* getSelectedLoginMethod() const;
  std::string getSelectedUserGameID() const;
  void setSelectedLoginMethod(const LoginMethodInfo* login);  // the overlay takes over that one; kept at once
  void setLastUsedEmail(const std::string& email);            // the same

  // --- logins
  const LoginMethodInfo* getLoginMethodInfo(const LoginMethod& method) const;
  std::vector<LoginMethodInfo> getLoginMethodInfos(const std::string& userGameId) const;
  const LoginMethodInfo* getAnonymousLogin() const;
  const LoginMethodInfo* getEmailLogin(const std::string& email) const;
  bool hasLoginMethod(LoginTypeEnum type) const;
  bool hasLogin() const { return !loginMethods.empty(); }
  std::optional<LoginMethod> GetLoginMethod(LoginTypeEnum type, const std::string& username = "",
                                            const std::string& password = "") const;
  std::optional<LoginMethod> GetLoginMethod(const LoginMethodInfo& login) const;

  // --- accounts
  std::vector<std::string> getUserGameIds() const;
  std::vector<UserGameInfo> getUserGameIds(const LoginMethod& method) const;
  const UserGameInfo* getUserGameInfo(const std::string& userGameId) const;
  const UserGameInfo* getUserGameInfo(const LoginMethod& method) const;
  const UserGameInfo* getUserGameInfo(const LoginMethodInfo& login) const;
  bool HasAccountInfo() const { return !userGameIds.empty(); }

  // --- the device, of which the accounts' service is told when it changes
  static DeviceInfo getCurrentDeviceInfo();
  bool needDeviceInfoUpdate(const std::string& username, LoginTypeEnum type) const;

  // --- who is signed in there now
  struct LastLoggedIn {
    LoginMethodInfo login;
    UserGameInfo user;
  };
  std::optional<LastLoggedIn> lastLoggedIn;
  bool IsLoggedIn() const { return lastLoggedIn && !lastLoggedIn->user.token.empty(); }
  bool isLoggedIn(const UserGameInfo& user) const;
  bool isLoggedIn(const LoginMethodInfo& login) const;

  // Hears of accounts that are not where they should be.
  using SendMetric = std::function<void(const std::string& name, const std::map<std::string, std::string>&)>;
  SendMetric SendMetricEvent;

  void jsonKeys(JsonKeys& json);
  std::vector<LoginMethodInfo> loginMethods;  // each at the place of its id
  std::vector<UserGameInfo> userGameIds;
  std::int32_t selectedLoginMethod = -1;  // its id; -1 for none
  std::string lastUsedEmail;

 private:
  const LoginMethodInfo* findLogin(const std::string& username, LoginTypeEnum type) const;
  std::vector<LoginMethodInfo> loginsOf(const UserGameInfo& user) const;
  void loadCredentials();
  void adoptOlderAccounts();
  void saveCrentials() const;

  std::string secureName_;
};

// None for what is no JSON object.
std::optional<JsonObject> StringToJsonObject(const std::optional<std::string>& text);

}  // namespace quav
