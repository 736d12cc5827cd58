#include "client/accounts/login_method.h"

#include <algorithm>

#include "client/accounts/gc_manager.h"

namespace quav {
namespace {

constexpr std::array codes{"Unknown", "anon", "gc", "gp", "amazon", "email"};  // by type

}  // namespace

LoginTypeEnum ConvertToLoginTypeEnum(std::string_view code) {
  const auto found = std::find(codes.begin() + 1, codes.end(), code);
  return found == codes.end() ? LoginTypeEnum::UNKNOWN : static_cast<LoginTypeEnum>(found - codes.begin());
}

const char* ConvertLoginTypeEnumToLoginType(LoginTypeEnum type) {
  const auto index = static_cast<std::size_t>(type);
  return codes[index < codes.size() ? index : 0];
}

AnonymousLoginMethod::AnonymousLoginMethod(std::string username, std::string password)
    : LoginMethod{.loginType = LoginTypeEnum::ANONYMOUS,
                  .playerId = std::move(username),
                  .password = std::move(password),
                  .isEnabled = true,
                  .isVerified = true,
                  .hasRecievedAuthResponse = true,
                  .hasAuthCredentials = true} {}

GameCenterLoginMethod::GameCenterLoginMethod()
    : LoginMethod{.loginType = LoginTypeEnum::GAME_CENTER,
                  .playerId = GCManager::playerIdentifier(),
                  .authFailedString = "VYK_AUTH_ERROR_GAMECENTER",
                  .hasRecievedAuthResponse = true} {}

GooglePlayLoginMethod::GooglePlayLoginMethod()
    : LoginMethod{.loginType = LoginTypeEnum::GOOGLE_PLAY,
                  .authFailedString = "VYK_AUTH_ERROR_GOOGLEPLAY",
                  .isEnabled = true} {}

AmazonLoginMethod::AmazonLoginMethod()
    : LoginMethod{.loginType = LoginTypeEnum::AMAZON, .authFailedString = "VYK_AUTH_ERROR_AMAZON"} {}

EmailLoginMethod::EmailLoginMethod(std::string email, std::string password)
    : LoginMethod{.loginType = LoginTypeEnum::EMAIL,
                  .playerId = std::move(email),
                  .password = std::move(password),
                  .isVerified = true,
                  .hasRecievedAuthResponse = true,
                  .hasAuthCredentials = true} {}

}  // namespace quav
