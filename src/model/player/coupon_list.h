#pragma once

#include <cstdint>
#include <map>
#include <memory>

namespace quav {

class Offer;
class TimeStampStatic;
class TokenStatic;

// The offers that the server granted to this player, with the tokens and time stamps that came along. Give
// what leaves a list to keepForEver, because references may have found it.
class CouponList {
 public:
  std::int32_t couponsVersionId = 0;
  std::map<std::int32_t, std::shared_ptr<Offer>> coupons;
  std::map<std::int32_t, std::shared_ptr<TimeStampStatic>> timeStamps;
  std::map<std::int32_t, std::shared_ptr<TokenStatic>> tokens;
};

}  // namespace quav
