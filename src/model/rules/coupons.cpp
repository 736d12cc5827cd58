#include "model/player/coupon_list.h"
#include "model/rules/game_server_state_base.h"

namespace quav {

const std::map<std::int32_t, std::shared_ptr<TokenStatic>>* GameServerStateBase::getTokens() const {
  return couponList ? &couponList->tokens : nullptr;
}

const std::map<std::int32_t, std::shared_ptr<TimeStampStatic>>* GameServerStateBase::getTimeStamps() const {
  return couponList ? &couponList->timeStamps : nullptr;
}

}  // namespace quav
