#include "model/rules/coupons.h"

#include "base/numbers.h"
#include "client/game_server_state.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/coupon_list.h"
#include "model/player/inventory_entity.h"
#include "model/rules/roles.h"

namespace quav {

const Offer* getCoupon(std::int32_t couponId) {
  const auto& list = GameServerState::Instance().couponList;
  if (!list) return nullptr;
  auto found = list->coupons.find(couponId);
  if (found == list->coupons.end()) found = list->coupons.find(tuning().getDefaultOfferId());
  return found == list->coupons.end() ? nullptr : found->second.get();
}

const Offer* defaultOffer() { return tuning().getDefaultOffer(); }

std::int32_t getCouponsVersionId() {
  const auto& list = GameServerState::Instance().couponList;
  return list ? list->couponsVersionId : 0;
}

// --- choosing

std::vector<const Offer*> findOffers(const ServerCommand& command) {
  std::vector<const Offer*> found;
  const auto& list = GameServerState::Instance().couponList;
  if (!list) return found;
  for (const auto& [id, offer] : list->coupons) {
    if (!offer->disabled && offer->applies(command)) found.push_back(offer.get());
  }
  return found;
}

namespace {

bool isPaidByToken(const Offer* offer) { return offer && offer->getRepresentativeEntity(); }

}  // namespace

const Offer* findBestOffer(const ServerCommand& command, bool preferTokens) {
  const Offer* best = defaultOffer();
  ServerTime bestEnd;
  for (const Offer* offer : findOffers(command)) {
    if (offer->manual || offer->isDefaultOffer()) continue;
    const ServerTime end = offer->PersonalValidTime().endTime();
    const bool isFirstToken = preferTokens && isPaidByToken(offer) && !isPaidByToken(best);
    if (!isFirstToken) {
      const bool endsSooner = end.isValid() && end.elapsedSeconds(bestEnd) >= 1;
      if (bestEnd.isValid() && !endsSooner) continue;
      if (preferTokens && !isPaidByToken(offer) && isPaidByToken(best)) continue;
    }
    best = offer;
    bestEnd = end;
  }
  return best;
}

const Offer* findStrongestOffer(const ServerCommand& command, CouponType type, bool preferTokens) {
  const auto strengthOf = [type](const Offer& offer) -> std::int64_t {
    switch (type) {
      case CouponType::GOLD_MULTIPLIER:
        return offer.applyModGoldUp(100);
      case CouponType::DIAMOND_MULTIPLIER:
        return offer.applyModDiamondUp(100);
      case CouponType::XP_MULTIPLIER:
        return offer.applyModXpUp(100);
      case CouponType::TIME_MULTIPLIER:
        return offer.applyModTimeUp(100);
      default:
        return 0;
    }
  };
  const Offer* best = defaultOffer();
  std::int64_t bestStrength = 100;
  ServerTime bestEnd;
  for (const Offer* offer : findOffers(command)) {
    if (offer->isDefaultOffer()) continue;
    const std::int64_t strength = strengthOf(*offer);
    const bool isFirstToken = preferTokens && isPaidByToken(offer) && !isPaidByToken(best);
    if (!isFirstToken) {
      // One without an end gives way to whatever comes next, weaker or not. The server does the same.
      if (strength <= bestStrength && bestEnd.isValid()) continue;
      if (preferTokens && !isPaidByToken(offer) && isPaidByToken(best)) continue;
    }
    best = offer;
    bestStrength = strength;
    bestEnd = offer->PersonalValidTime().endTime();
  }
  return best;
}

InventoryEntityList rewardApplyCoupon(const InventoryEntityList& rewards, const Offer* coupon) {
  if (!coupon) return rewards;
  InventoryEntityList raised;
  for (const InventoryEntityPtr& reward : rewards) {
    const std::int32_t count = cut32(reward->getCount());
    const auto add = [&](std::int64_t newCount) {
      raised.push_back(std::make_shared<InventoryEntity>(reward->getDatabaseID(), newCount));
    };
    if (isDiamonds(*reward)) {
      add(coupon->applyModDiamondUp(count));
    } else if (isCoins(*reward)) {
      add(coupon->applyModGoldUp(count));
    } else if (isXP(*reward)) {
      add(coupon->applyModXpUp(count));
    } else {
      raised.push_back(reward);
    }
  }
  return raised;
}

}  // namespace quav
