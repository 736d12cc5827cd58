#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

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
    std::string type = "UNKNOWN";  // "ANONYMOUS", "GAME_CENTER", "GOOGLE_PLAY", "AMAZON" or "EMAIL"
    std::string username, password;
  };
  struct DeviceInfo {
    void jsonKeys(JsonKeys& json);
    std::string deviceId, advertisingId, osVersion;
  };
  struct UserGameInfo {
    void jsonKeys(JsonKeys& json);
    std::string userGameId, token;
    std::vector<std::int32_t> loginIds;
    std::optional<DeviceInfo> deviceInfo;
  };

  // --- who plays; none when there is no such login or account
  const LoginMethodInfo* getSelectedLoginMethod() const;
  void setSelectedLoginMethod(std::int32_t id);  // the overlay takes over that one; kept at once
  const UserGameInfo* getUserGameInfo(const LoginMethodInfo& login) const;

  void jsonKeys(JsonKeys& json);
  std::vector<LoginMethodInfo> loginMethods;  // each at the place of its id
  std::vector<UserGameInfo> userGameIds;
  std::int32_t selectedLoginMethod = -1;  // its id; -1 for none
  std::string lastUsedEmail;

 private:
  void loadCredentials();
  void adoptOlderAccounts();
  void saveCrentials() const;

  std::string secureName_;
};

}  // namespace quav
