#include "commands/account/redemption_codes.h"

#include "base/text.h"

namespace quav {

bool RedemptionCodeCommand::codeValidity(const std::string& code) {
  const std::size_t length = utf16Length(code);
  return length >= 4 && length <= 24;
}

ValidationCode RedemptionCodeCommand::checkValidity(PlayerState&) {
  return codeValidity(code) ? ValidationCode::SUCCESS : ValidationCode::UNKNOWN_FAILURE;
}

void ResponseRedemptionCodeCheck::ownKeys(JsonKeys& json) {
  json.key("redemption_code", code);
  json.key("dataFormat", dataFormat);
  json.key("gifts", rewardItems);
}

}  // namespace quav
