#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/ordered_map.h"
#include "engine/http/http.h"
#include "json/json_object.h"

namespace quav {

// How versions before the login overlay talked to the service that knows accounts.
struct OldAuthRequests {
  enum class RequestType : std::int32_t {
    CREATE_ANON = 0,
    TOKEN = 1,
    CREATE_GAMECENTER = 2,
    BIND_LOGIN = 3,
    EXISTING_ACCOUNTS = 5,
    CREATE_GOOGLEPLAY = 6,
    CREATE_AMAZON = 7,
    CREATE_EMAIL = 8,
    REQUEST_EMAIL = 9,
    NUM_TYPES = 10,
  };

  enum class AuthError : std::int32_t {
    AUTH_ERROR_USERNAME = 1,
    AUTH_ERROR_PASSWORD = 2,
    AUTH_ERROR_INVALID_TYPE = 3,
    AUTH_ERROR_MISSING_DATA = 4,
    AUTH_ERROR_LOGIN_FAILED = 5,
    ERROR_BAD_USERNAME_MATCH = 6,
    ERROR_BAD_PASSWORD_MATCH = 7,
    ERROR_LOGIN_ALREADY_EXISTS = 8,
    ERROR_BAD_EMAIL_ADDRESS = 9,
    AUTH_ACCOUNT_UNVERIFIED = 10,
    ERROR_GAME_SERVER_NOT_FOUND = 11,
    EMAIL_ADDRESS_NOT_FOUND = 12,
    CONNECTION_ERROR = 13,
    SERVER_MESSAGE = 14,
    BIND_ERROR_LOGIN_ALREADY_BOUND = 15,
    BIND_ERROR_TYPE_ALREADY_BOUND = 16,
    AUTH_ERROR_FACEBOOK_AUTH_FAILED = 17,
    FRIEND_ALREADY_EXISTS = 18,
    FRIEND_ACCOUNT_NOT_FOUND = 19,
    GENERAL_ERROR = 20,
    CLIENT_MIN_VERSION_ERROR = 21,
    ERROR_EMAIL_BOUNCE = 22,
    ERROR_EMAIL_MAX_FAILS = 23,
    AUTH_ERROR_GAMECENTER_AUTH_FAILED = 24,
    BIND_ERROR_GAME_CONFLICT = 25,
    AUTH_ERROR_GOOGLEPLAY_AUTH_FAILED = 26,
    AUTH_ERROR_AMAZON_AUTH_FAILED = 27,
    AUTH_HTTP_ERROR = 500,
    UNKNOWN_ERROR = 999,
    OK = 2000,
    LOGIN_METHOD_DISABLED = 2001,
    LOGIN_METHOD_DOESNT_EXIST = 2002,
    LOGIN_METHOD_NOT_AUTHENTICATED = 2003,
    LOGIN_METHOD_NO_ACCOUNTS = 2004,
  };

  struct AuthResponse {
    void addError(const std::optional<JsonObject>& from);  // UNKNOWN_ERROR for a code that nobody knows

    RequestType requestType{};
    HttpAnswer answer{};
    std::optional<JsonObject> data{};  // none unless the answer was a JSON object
    AuthError error{};
    std::string errorMessage{};
  };

  // An address with what the service wants to know; the parameters replace facts of the device.
  static std::string GenerateURLWithParams(std::string url, bool includeDeviceInfo,
                                           const OrderedMap<std::string, std::string>& parameters);
  // What a good answer says. Of any other one, which gives none, it tells `additionalAction`.
  static std::optional<JsonObject> handleError(
      RequestType requestType, const HttpAnswer& answer,
      const std::function<void(const AuthResponse&)>& additionalAction = {});

  // --- with which players of another platform prove who they are
  struct GameCenterSignature {
    std::string salt, signature, publicKeyUrl;  // the first two in Base64
    std::uint64_t timestamp = 0;
  };
  static std::string GetGameCenterPassword(const std::string& bundleId, const GameCenterSignature& signature);
  // What that platform has signed.
  static std::vector<std::byte> ConcatSignature(std::string_view playerId, std::string_view bundleId,
                                                std::uint64_t timestamp, std::string_view salt);
  static std::array<std::byte, 8> ToBigEndian(std::uint64_t value);
};

}  // namespace quav
