#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "json/json_builders.h"

namespace quav {

class Offer;
class TimeStampStatic;
class TokenStatic;

// The offers that the server granted to this player, with the tokens and time stamps that came along. All of
// them live on for as long as the process does, because references may have found them.
class CouponList {
 public:
  CouponList() = default;
  CouponList(int dataFormat, const JsonObject& json);
  ~CouponList();
  JsonObject toJson() const;

  void setCoupons(std::int32_t newVersionId, std::map<std::int32_t, std::shared_ptr<Offer>> newCoupons);
  // Adding throws when there is one with its id already.
  void addCoupon(std::shared_ptr<Offer> coupon);
  void addTimeStamp(std::shared_ptr<TimeStampStatic> timeStamp);
  void addToken(std::shared_ptr<TokenStatic> token);
  void removeCoupon(std::int32_t couponId);
  void removeTimeStamp(std::int32_t timeStampId);
  void removeToken(std::int32_t tokenId);

  std::vector<const Offer*> getValidToasts() const;  // those that may announce themselves, by id

  // --- those that the server has taken back. What the player did with them is done, and ends the same when
  // it runs again.
  const Offer* findFormer(std::int32_t couponId) const;
  void succeed(const CouponList& before);  // takes the place of that list
  void forgetFormer() { former.clear(); }  // once nothing can run again

  std::int32_t couponsVersionId = 0;
  std::map<std::int32_t, std::shared_ptr<Offer>> coupons;
  std::map<std::int32_t, std::shared_ptr<TimeStampStatic>> timeStamps;
  std::map<std::int32_t, std::shared_ptr<TokenStatic>> tokens;

 private:
  void retire(const std::shared_ptr<Offer>& coupon);

  std::map<std::int32_t, std::shared_ptr<Offer>> former;
};

}  // namespace quav
