#pragma once

#include "model/catalogue/offer.h"
#include "model/game/server_command.h"

namespace quav {

// The offers that the server grants to this player.

struct GameCouponView : Command<330, "coupon_view", ServerRequestCommand> {
  void ownKeys(JsonKeys& json) override { json.key("coupons_id", couponsVersionId); }

  std::int32_t couponsVersionId = 0;
};

// All of them.
struct ResponseCouponView : Command<331, "coupon_view_response", ServerCommandResponse> {
  void ownKeys(JsonKeys& json) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t couponsVersionId = 0;
  Offer::Map coupons;
};

struct ResponseCouponAdd : Command<333, "coupon_add_response", ServerCommandResponse> {
  void ownKeys(JsonKeys& json) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::shared_ptr<Offer> coupon;
  std::int32_t updatedCouponsVersionId = 0;
};

struct ResponseCouponExpire : Command<335, "coupon_expire_response", ServerCommandResponse> {
  void ownKeys(JsonKeys& json) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t updatedCouponsVersionId = 0;
  std::int32_t expiredCouponId = 0;
};

}  // namespace quav
