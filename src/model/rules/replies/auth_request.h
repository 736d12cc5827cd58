#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "model/json_keys.h"
#include "model/rules/replies/auth_device.h"

namespace quav {

// What a client asks before it may send commands, and what it says of itself.
struct AuthRequest {
  enum Id : std::int32_t {
    DELETE_ACCOUNT = 5,
    LOGOUT = 6,
    CREATE_ACCOUNT_FROM_PRESET = 7,
    CHECK_DLC = 8,  // which content is current?
    AUTH_LOGIN = 10,
    AUTH_BIND_ACCOUNT = 12,
    AUTH_LOGOUT = 13,
    AUTH_CREATE_ACCOUNT_FROM_PRESET = 14,
    ADMIN_LOGIN = 100,
    ADMIN_ADD_NOTE = 102,
    ADMIN_SAVE_PRESET = 103,
    ADMIN_LOAD_PRESET = 104,
    ADMIN_GET_NOTES = 105,
  };

  AuthRequest() = default;
  explicit AuthRequest(const JsonObject& json) { readRecord(*this, 0, json); }
  JsonObject toJson() const { return recordBuilder(*this).build(); }
  void jsonKeys(JsonKeys& json);

  std::int32_t requestId = 0;
  std::string userId;
  std::optional<AuthDevice> device;
  std::int32_t clientVersion = 0, staticDataVersion = 0;
  std::string clientHash;
  std::string language = "en";
  std::int32_t kick = -1;  // 0: not while the account plays on another device; -1: signs that one out

  // What the client holds, by age; 0 when it holds nothing.
  std::int32_t couponVersionId = 0;
  std::int32_t mtfTimestamp = 0;
  std::int64_t lastScheduleUpdatedTimestamp = 0, scheduleRefreshTimestamp = 0;

  // Under which versions the save was made, when those were others.
  std::int32_t previousClientVersion = 0, previousStaticDataVersion = 0;
  std::string previousClientHash;

  // The last batch that the client knows to be confirmed, and whether another one is on its way.
  std::int32_t previousSession = -1, previousSequence = -1;
  std::int32_t previousSessionAttemptedQueues = 0;
};

// Why the server refuses a request.
enum class AuthError : std::int32_t {
  UNKNOWN_ERROR = 1,
  INVALID_INSTALL_KEY = 2,
  INVALID_ACCOUNT = 3,
  INVALID_FRIEND_CODE = 5,
  MISSING_REQUIRED_DATA = 7,
  ACCOUNT_NOT_FOUND = 8,
  ACCOUNT_TEMP_LOCK = 10,
  TOKEN_EXPIRED = 11,
  INVALID_TOKEN = 12,
  INVALID_CLIENT_VERSION = 13,
  ACCOUNT_BANNED = 14,
  ACCOUNT_CREATED_BUT_AVAILABLE_YET = 15,
  ACCOUNT_LOGGED_ON_OTHER_DEVICE = 16,
  DISPLAY_ERROR_MESSAGE = 17,
  ACCOUNT_DELETE = 18,
  MISSING_PERMISSIONS = 19,
  INVALID_DLC_VERSION = 101,
  INCOMPATIBLE_VERSION = 102,
};

}  // namespace quav
