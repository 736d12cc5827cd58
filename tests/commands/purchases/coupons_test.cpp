#include "commands/purchases/coupons.h"

#include "commands/command_test.h"
#include "commands/purchases/advertisements.h"
#include "model/player/coupon_list.h"
#include "model/rules/coupons.h"

namespace quav {
namespace {

// Coupons stay with the game, which meets each answer a second time in its replay.
TEST_F(CommandTest, TheServerGrantsCouponsAndTakesThemBack) {
  game().couponList = nullptr;
  const auto coupon = [](std::int32_t id, std::int32_t goldMultiplier) {
    const auto made = std::make_shared<Offer>();
    made->databaseId = id;
    made->goldMultiplier = goldMultiplier;
    return made;
  };
  const auto add = [=](std::int32_t id, std::int32_t goldMultiplier) {
    return [=] {
      const auto made = game().command<ResponseCouponAdd>();
      made->coupon = coupon(id, goldMultiplier);
      made->updatedCouponsVersionId = 9;
      return made;
    };
  };
  const auto expire = [](std::int32_t id) {
    return [=] {
      const auto made = game().command<ResponseCouponExpire>();
      made->expiredCouponId = id;
      return made;
    };
  };
  const auto view = [=] {
    const auto made = game().command<ResponseCouponView>();
    made->couponsVersionId = 5;
    made->coupons = {{1, coupon(1, 100)}, {2, coupon(2, 200)}};
    return made;
  };
  const auto coupons = [] {
    std::string all;
    for (const auto& [id, one] : game().couponList->coupons)
      all += fmt::format("{}: {}; ", id, one->goldMultiplier);
    return all;
  };
  run({{"all", {}, view, ""}});
  EXPECT_EQ(coupons(), "1: 100; 2: 200; ");
  EXPECT_EQ(getCouponsVersionId(), 5);
  const Offer* second = findCoupon(2);
  run({{"a new one", {}, add(3, 300), ""},
       {"one in a new form", {}, add(2, 250), ""},
       {"gone", {}, expire(1), ""},
       {"never there", {}, expire(7), ""}});
  EXPECT_EQ(coupons(), "2: 250; 3: 300; ");
  EXPECT_EQ(getCouponsVersionId(), 5);
  EXPECT_EQ(second->goldMultiplier, 200);  // somebody may still look at it
}

TEST_F(CommandTest, AdvertisersLearnWhatTheServerSays) {
  int news = 0;
  Tracked listener;
  game().AdSegmentDataUpdated.subscribe(&listener, [&] { ++news; });
  AdSegmentData data;
  data.currentData["spent"] = "10";
  run({
      {"the question", {}, command<GameAdSegmentData>(), ""},
      {"the answer",
       {},
       command<ResponseAdSegmentData>(data),
       "ad_segment_data segment_data spent: none -> \"10\""},
      {"one has been seen",
       {},
       command<GameCheckForRewards>(std::string("p"), std::string("n"), std::string("e")),
       ""},
  });
  EXPECT_EQ(news, 1);
}

}  // namespace
}  // namespace quav
