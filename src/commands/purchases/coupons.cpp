#include "commands/purchases/coupons.h"

#include "model/game/game_server_state_base.h"
#include "model/rules/coupons.h"

namespace quav {

void ResponseCouponView::ownKeys(JsonKeys& json) {
  json.key("coupons_id", couponsVersionId);
  if (json.writing()) json.writing()->add("coupons", Offer::dictToJsonArray(coupons));
  if (json.reading()) {
    coupons = Offer::jsonArrayToDict(GameServerStateBase::DATA_FORMAT_VERSION,
                                     json.reading()->getJsonArray("coupons"));
  }
}
void ResponseCouponView::internalProcess(PlayerState&, MetricsData&) {
  setCoupons(couponsVersionId, coupons);
}

void ResponseCouponAdd::ownKeys(JsonKeys& json) {
  if (json.writing() && coupon) json.writing()->add("data", coupon->toJson());
  if (json.reading()) {
    coupon = Offer::Create(GameServerStateBase::DATA_FORMAT_VERSION, json.reading()->getJsonObject("data"));
  }
  json.key("coupons_id", updatedCouponsVersionId);
}
void ResponseCouponAdd::internalProcess(PlayerState&, MetricsData&) {
  // They belong to the game, not to a player, so each answer meets its own work again in its replay.
  removeCoupon(coupon->getDatabaseID());
  addCoupon(coupon);
}

void ResponseCouponExpire::ownKeys(JsonKeys& json) {
  json.key("coupons_id", updatedCouponsVersionId);
  json.key("expired_coupon_id", expiredCouponId);
}
void ResponseCouponExpire::internalProcess(PlayerState&, MetricsData&) { removeCoupon(expiredCouponId); }

}  // namespace quav
