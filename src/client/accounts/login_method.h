#pragma once

#include <array>
#include <string>
#include <string_view>

namespace quav {

// --- how one signed in before the login overlay came

enum class LoginTypeEnum { UNKNOWN, ANONYMOUS, GAME_CENTER, GOOGLE_PLAY, AMAZON, EMAIL };
constexpr auto enumNames(LoginTypeEnum) {
  return std::array{"UNKNOWN", "ANONYMOUS", "GAME_CENTER", "GOOGLE_PLAY", "AMAZON", "EMAIL"};
}
// Files know a type by its name, and everybody else by a short code: "anon", "gc", "gp", "amazon", "email".
LoginTypeEnum ConvertToLoginTypeEnum(std::string_view code);
const char* ConvertLoginTypeEnumToLoginType(LoginTypeEnum type);  // "Unknown" for one without a code

// What a way to sign in says of itself, and as whom it signs in.
struct LoginMethod {
  const char* type() const { return ConvertLoginTypeEnumToLoginType(loginType); }

  LoginTypeEnum loginType = LoginTypeEnum::UNKNOWN;
  std::string playerId{}, password{};
  const char* authFailedString = "VYK_AUTH_ERROR";  // a localization key
  bool isEnabled = false, isVerified = false;
  bool hasRecievedAuthResponse = false, hasAuthCredentials = false, isWaitingForAuthCredentials = false;
};

struct AnonymousLoginMethod : LoginMethod {
  AnonymousLoginMethod(std::string username, std::string password);
};
struct GameCenterLoginMethod : LoginMethod {
  GameCenterLoginMethod();
};
struct GooglePlayLoginMethod : LoginMethod {
  GooglePlayLoginMethod();
};
struct AmazonLoginMethod : LoginMethod {
  AmazonLoginMethod();
};
struct EmailLoginMethod : LoginMethod {
  EmailLoginMethod(std::string email, std::string password);
};

inline LoginMethod defaultLoginMethod() { return GooglePlayLoginMethod(); }

}  // namespace quav
